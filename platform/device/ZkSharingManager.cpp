/*
 * Sends texts, links and pictures to the plug-in's sharing class and turns its three callbacks
 * into the manager's events. Both public ShareAll overloads end in the one Share template, which
 * builds new callbacks for each call.
 */
#include "platform/device/ZkSharingManager.h"

#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

namespace Modules::General {

using Sharing = ZkAndroidJavaSingletone<ZkSharingManager>;

template <class Text, class... Image>
void ZkSharingManager::Share(const Text& text, const std::string& link, const Image&... image) {
    // A time of 0 moves the two closing events to the main thread, while -1 leaves the opened
    // event on the plug-in's thread. The text that the plug-in sends with the closing ones is
    // dropped.
    auto complete = ZkAndroidJavaCallback::ProxyCallback([](const std::string&) { OnShareComplete(0); }, 0);
    auto opened = ZkAndroidJavaCallback::ProxyCallback([](bool isOpened) { OnSeriveOpened(isOpened); }, -1);
    auto dismiss = ZkAndroidJavaCallback::ProxyCallback([](const std::string&) { OnShareDismiss(0); }, 0);
    Sharing::CallStatic("ZkSharingManagerShare", complete, opened, dismiss, text, link, image...);
}

void ZkSharingManager::Initialize() { Sharing::CallStatic("ZkSharingManagerInit"); }
void ZkSharingManager::ShareAll(const std::string& text, const std::string& link) {
    // Without a picture the text travels as UTF-16 big-endian bytes; the overload with a picture
    // passes the string unchanged.
    Share(Engine::Encoding::ToUtf16BigEndian(text), link);
}
void ZkSharingManager::ShareAll(const std::string& text, const std::string& link, const Engine::Bytes& image) {
    Share(text, link, image);
}
void ZkSharingManager::OpenInstagramLink(const std::string& link) {
    Sharing::CallStatic("ZkSharingOpenInstagramLink", link);
}
bool ZkSharingManager::AvaliableService(const std::string& scheme) {
    return scheme.find("instagram") != std::string::npos;
}
bool ZkSharingManager::OpenService(const std::string& scheme) {
    if (AvaliableService(scheme)) OpenInstagramLink(scheme);
    return false;
}

}
