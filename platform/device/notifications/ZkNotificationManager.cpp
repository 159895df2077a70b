#include "platform/device/notifications/ZkNotificationManager.h"

#include "framework/general/helpers/ColorExtension.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

namespace Modules::Notification::Obsolete {

using Plugin = General::ZkAndroidJavaSingletone<ZkNotificationManager>;

DESCRIBED(ZkNotificationSettings)

// The settings as the plug-in takes them.
struct Look {
    std::string notificationIcon, viewIcon, viewBackground;
    int titleColor = 0, descriptionColor = 0;
};
static Look look;

void ZkNotificationManager::Init() {
    auto settings = ZkNotificationSettings::Instance();
    auto nameOf = [](Engine::Ref<Engine::Texture> texture) { return texture ? texture->Name() : ""; };
    look = {nameOf(settings->NotificationIconTexture()), nameOf(settings->ViewIconTexture()),
        nameOf(settings->ViewBackgroundTexture()), General::Color32Extension::ToInt(settings->TitleColor()),
        General::Color32Extension::ToInt(settings->DescriptionColor())};
    Plugin::CallStatic("ZkNotificationInit");
}

void ZkNotificationManager::ScheduleLocalNotification(const NotificationData& data) {
    Plugin::CallStatic("ZkNotificationScheduleLocalNotification", data.Key, data.Id, look.notificationIcon,
        look.viewIcon, look.viewBackground, data.Title, look.titleColor, data.Description, look.descriptionColor,
        data.FireDate.ToGeneralText(), data.DaysRepeat, data.CustomViewFactoryClassName);
}

void ZkNotificationManager::CancelAllLocalNotification(const std::string& key) {
    Plugin::CallStatic("ZkNotificationCancelAllLocalNotificationWithKey", key);
}

NotificationData NotificationDataBuilder::Build() const {
    const std::pair<const char*, const std::optional<std::string>*> needed[] = {
        {"Key", &key}, {"Id", &id}, {"Title", &title}};
    for (const auto& [name, text] : needed)
        if (!*text) throw Engine::ArgumentNullError(name);
    NotificationData built = data;
    built.Key = *key;
    built.Id = *id;
    built.Title = *title;
    return built;
}

}
