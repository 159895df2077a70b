#pragma once

#include <optional>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/graphics/Texture.h"
#include "framework/general/settings/ScriptableSingleton.h"

// Notifications that the plug-in shows while the game isn't running.
namespace Modules::Notification::Obsolete {

struct NotificationData {
    std::string Key, Id, Title, Description; // those of one key are cancelled together
    Engine::DateTime FireDate;
    int DaysRepeat = 1;
    std::string CustomViewFactoryClassName; // the plug-in's class that draws it; empty for its own look
};

// How these notifications look.
class ZkNotificationSettings : public General::ScriptableSingleton<ZkNotificationSettings> {
public:
    Engine::Ref<Engine::Texture> NotificationIconTexture() const { return notificationIconTexture; }
    Engine::Ref<Engine::Texture> ViewIconTexture() const { return viewIconTexture; }
    Engine::Ref<Engine::Texture> ViewBackgroundTexture() const { return viewBackgroundTexture; }
    Engine::Color32 TitleColor() const { return titleColor; }
    Engine::Color32 DescriptionColor() const { return descriptionColor; }

private:
    Engine::Ref<Engine::Texture> notificationIconTexture, viewIconTexture, viewBackgroundTexture;
    Engine::Color32 titleColor{0, 0, 0, 255}, descriptionColor{0, 0, 0, 255};
    DESCRIBE(ZkNotificationSettings, General::ScriptableSingleton<ZkNotificationSettings>, notificationIconTexture,
        viewIconTexture, viewBackgroundTexture, titleColor, descriptionColor)
};

class ZkNotificationManager {
public:
    // Reads the settings; those of the last call count.
    static void Init();
    static void ScheduleLocalNotification(const NotificationData& data);
    static void CancelAllLocalNotification(const std::string& key);
};

// Makes records one after another from what is set. Each needs a key, an id and a title, which may be empty.
class NotificationDataBuilder {
public:
    NotificationDataBuilder& SetKey(std::string value) { return Set(key, std::move(value)); }
    NotificationDataBuilder& SetId(std::string value) { return Set(id, std::move(value)); }
    NotificationDataBuilder& SetTitle(std::string value) { return Set(title, std::move(value)); }
    NotificationDataBuilder& SetDescription(std::string value) { return Set(data.Description, std::move(value)); }
    NotificationDataBuilder& SetFireDate(Engine::DateTime value) { return Set(data.FireDate, value); }
    NotificationDataBuilder& SetDaysRepeat(int value) { return Set(data.DaysRepeat, value); }
    NotificationDataBuilder& SetCustomViewFactoryClassName(std::string value) {
        return Set(data.CustomViewFactoryClassName, std::move(value));
    }
    NotificationData Build() const;

private:
    template <class Member, class Value> NotificationDataBuilder& Set(Member& member, Value value) {
        member = std::move(value);
        return *this;
    }
    std::optional<std::string> key, id, title;
    NotificationData data;
};

}
