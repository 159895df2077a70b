#include "framework/general/scheduling/ThreadDispatcher.h"

#include <optional>

#include "engine/core/MainThread.h"
#include "phone/Java.h"

namespace Modules::General::ThreadDispatcher {

void CheckThreadAttach(const std::function<void()>& callback) {
    struct Attachment {
        Attachment() { Phone::Java::AttachThread(); }
        ~Attachment() { Phone::Java::DetachThread(); }
    };
    std::optional<Attachment> attachment;
    if (!Engine::MainThread::IsCurrent() && !Phone::Java::IsAttached()) attachment.emplace();
    callback();
}

}
