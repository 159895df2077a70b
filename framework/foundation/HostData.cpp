#include "framework/foundation/HostData.h"

#include "engine/core/Log.h"

namespace Halvex {

DESCRIBED(HalvexHostDataSegment)
DESCRIBED(HalvexHostData)

Engine::JsonConverter HalvexHostData::SegmentsConverter() {
    auto read = [](const Engine::Type& type, void* value, const Engine::JsonNode& node) {
        if (type != Engine::TypeOf<Segments>()) return false;
        auto& segments = *static_cast<Segments*>(value);
        segments.clear();
        if (!node.IsList()) return true;
        for (const Engine::JsonNode& item : node.Items()) {
            const Engine::JsonNode* name = item.Find("$type");
            // A module's name may follow the class's, after a comma.
            std::string typeName = name && name->IsText() ? name->Text() : "";
            const Engine::Type* segmentType = Engine::Type::Find(typeName.substr(0, typeName.find(',')));
            if (!segmentType) continue;
            if (!segmentType->IsAssignableTo(Engine::TypeOf<HalvexHostDataSegment>()) || segmentType->IsAbstract()) {
                Engine::Log::Error("'" + segmentType->FullName() + "' is no segment of the host data.");
                continue;
            }
            std::shared_ptr<void> segment = segmentType->Make();
            // What could be read of it counts, and the other modules keep theirs.
            Engine::Log::Guard(
                [&] { Engine::Json::Fill(*segmentType, segment.get(), item); }, "Host data, " + typeName);
            segments.emplace_back(segment,
                static_cast<HalvexHostDataSegment*>(
                    *segmentType->Upcast(segment.get(), Engine::TypeOf<HalvexHostDataSegment>())));
        }
        return true;
    };
    return {[](const Engine::Type&, const void*, Engine::JsonNode&) { return false; }, read};
}

}
