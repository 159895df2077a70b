#pragma once

#include <string>

#include "engine/core/Encoding.h"
#include "engine/core/Event.h"

namespace Modules::General {

// The phone's share sheet for texts, links and pictures.
class ZkSharingManager {
public:
    // Raised on the main thread, always with 0.
    static inline Engine::EventOf<ZkSharingManager, int> OnShareComplete, OnShareDismiss;
    // Raised on the phone's thread.
    static inline Engine::EventOf<ZkSharingManager, bool> OnSeriveOpened;

    static void Initialize();
    static void ShareAll(const std::string& text, const std::string& link);
    static void ShareAll(const std::string& text, const std::string& link, const Engine::Bytes& image);
    static void OpenInstagramLink(const std::string& link);
    static bool AvaliableService(const std::string& scheme);
    // Opens what AvaliableService knows; the answer is always false.
    static bool OpenService(const std::string& scheme);
    // These do something on other platforms only.
    static void ShareService(int, const std::string&, const std::string&) {}
    static void DismissSharingViewController() {}

private:
    // The picture, if any, is the last argument.
    template <class Text, class... Image>
    static void Share(const Text& text, const std::string& link, const Image&... image);
};

}
