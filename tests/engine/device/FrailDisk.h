#pragma once

#include <map>
#include <memory>
#include <random>

#include "engine/device/Files.h"

// While it lives, it sees every call by which this process changes the files of one folder. It can make such calls
// fail, and knows what is left of the files when the power goes: whatever hasn't reached the disk may be there, or half
// of it, or nothing.
class FrailDisk {
public:
    FrailDisk(Engine::Files::Path folder, std::mt19937_64& random);
    ~FrailDisk();
    // After so many more calls, as many as this fail.
    void FailAfter(int calls, int failures = 1) {
        callsLeft = calls;
        failuresLeft = failures;
    }
    void CutPowerAfter(int calls) { FailAfter(calls, 1 << 30); }
    bool HasFailed() const { return callsLeft < 0; }
    // Leaves the folder as the next program finds it.
    void ReturnPower();

    // Called in place of the system's.
    bool Fails();
    void HearOpen(const std::string& path, int descriptor, int flags);
    void HearWrite(int descriptor, const void* data, std::size_t size);
    void HearSync(int descriptor);
    void HearClose(int descriptor) { open.erase(descriptor); }
    void HearRename(const std::string& from, const std::string& to, bool keepsOld);
    void HearUnlink(const std::string& path) { Change({path, ""}); }
    bool Has(const std::string& path) const { return path.starts_with(folder.string()); }
    bool Has(int descriptor) const { return open.contains(descriptor); }

private:
    struct File {
        Engine::Bytes now, safe;
    };
    using Names = std::map<std::string, std::shared_ptr<File>>;
    struct Step {
        std::string from, to; // gone when it is empty
        bool keepsOld = false;
        std::shared_ptr<File> made;
        void ApplyTo(Names& names) const;
    };
    void Change(Step step);

    Engine::Files::Path folder;
    std::mt19937_64& random;
    int callsLeft = 1 << 30, failuresLeft = 0;
    Names names, safeNames;
    std::vector<Step> steps;                   // that the folder has still to bring to the disk
    std::map<int, std::shared_ptr<File>> open; // null for the folder
};
