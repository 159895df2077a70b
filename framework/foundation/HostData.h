#pragma once

#include <vector>

#include "framework/foundation/StorageFiles.h"

namespace Halvex {

// A little that a module keeps from run to run, in the file that all of them share.
class HalvexHostDataSegment : public IStorageFileData {
    DESCRIBE(HalvexHostDataSegment, IStorageFileData)
};

class HalvexHostData : public StorageFileSingleton<HalvexHostData> {
public:
    using Segments = std::vector<std::shared_ptr<HalvexHostDataSegment>>;

    // Those that there are now; walking over them may make others.
    Segments GetDataSegments() const { return dataSegments; }
    void RegisterDataSegment(std::shared_ptr<HalvexHostDataSegment> segment) {
        dataSegments.push_back(std::move(segment));
    }
    // The first segment of this class or of one derived from it; empty when there is none.
    template <class TSegment> std::shared_ptr<TSegment> FindDataSegment() const {
        for (const auto& segment : dataSegments)
            if (auto found = std::dynamic_pointer_cast<TSegment>(segment)) return found;
        return {};
    }
    template <class TSegment> std::shared_ptr<TSegment> GetOrCreateDataSegment() {
        if (auto found = FindDataSegment<TSegment>()) return found;
        auto made = std::make_shared<TSegment>();
        made->ResetToDefault();
        RegisterDataSegment(made);
        return made;
    }
    void ResetToDefault() override {
        for (const auto& segment : GetDataSegments()) segment->ResetToDefault();
    }

    // For the storage: segments whose class is gone are left out, and the others stay readable.
    static Engine::JsonConverter SegmentsConverter();

protected:
    FileDefinition GetFileDefinition() override {
        return StorageFileUtils::GenerateDefaultFileDefinition<HalvexHostData>("halvex_data");
    }

private:
    Segments dataSegments;
    DESCRIBE(HalvexHostData, StorageFileSingleton<HalvexHostData>, Engine::Named(dataSegments, "$dataSegments"))
};

// A segment that exists once: class Hints : public HalvexHostDataSegmentSingleton<Hints>.
template <class T> class HalvexHostDataSegmentSingleton : public HalvexHostDataSegment {
public:
    static T& Instance() {
        static const std::shared_ptr<T> instance = HalvexHostData::Instance().GetOrCreateDataSegment<T>();
        return *instance;
    }
    DESCRIBE_GENERIC(HalvexHostDataSegmentSingleton, HalvexHostDataSegment)
};

// For a module that holds its segment instead of being one.
template <class T> class HalvexHostDataSegmentWrapper {
public:
    virtual ~HalvexHostDataSegmentWrapper() = default;
    virtual void ResetToDefault() = 0;
    T& Data() {
        if (!segment) segment = HalvexHostData::Instance().GetOrCreateDataSegment<T>();
        return *segment;
    }

private:
    std::shared_ptr<T> segment;
};

}
