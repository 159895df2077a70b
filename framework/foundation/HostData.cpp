#include "framework/foundation/HostData.h"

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
            auto base = segmentType->Upcast(nullptr, Engine::TypeOf<HalvexHostDataSegment>());
            if (!base || segmentType->IsAbstract())
                throw Engine::InvalidCastError("'" + segmentType->FullName() + "' is no segment of the host data.");
            std::shared_ptr<void> segment = segmentType->Make();
            Engine::Json::Fill(*segmentType, segment.get(), item);
            segments.emplace_back(segment,
                static_cast<HalvexHostDataSegment*>(
                    *segmentType->Upcast(segment.get(), Engine::TypeOf<HalvexHostDataSegment>())));
        }
        return true;
    };
    return {[](const Engine::Type&, const void*, Engine::JsonNode&) { return false; }, read};
}

}
