#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Type.h"
#include "framework/container/EventAggregator.h"

// Consent and what belongs to it.
namespace Modules::General::Abstraction {

ENUMERATION(UserAuthorizationStatus, NotDetermined, Restricted, Denied, Authorized)

class IPrivacyManager : public Engine::Interface {
public:
    virtual bool IsPrivacyButtonAvailable() const = 0;
    virtual bool WasPersonalDataDeleted() const = 0;
    virtual void SetWasPersonalDataDeleted(bool value) = 0;
    // Calls back with whether there is an address, and the address.
    virtual void GetTermsAndPolicyURI(std::function<void(bool, const std::string&)> callback) = 0;
};

class IAtTrackingManager : public Engine::Interface {
public:
    virtual UserAuthorizationStatus AuthorizationStatus() const = 0;
    virtual void Initialize(std::function<void()> onCompleteCallback) = 0;
};

// The words of one system popup; the changing calls answer the record itself.
struct PopupContentTexts {
    std::string Header, Message, FirstButtonText, SecondButtonText;
    void UpdateAll(std::string header, std::string message, std::string first, std::string second) {
        Header = std::move(header);
        Message = std::move(message);
        FirstButtonText = std::move(first);
        SecondButtonText = std::move(second);
    }
    PopupContentTexts& WithHeader(std::string value) { return Set(Header, std::move(value)); }
    PopupContentTexts& WithMessage(std::string value) { return Set(Message, std::move(value)); }
    PopupContentTexts& WithFirstButtonText(std::string value) { return Set(FirstButtonText, std::move(value)); }
    PopupContentTexts& WithSecondButtonText(std::string value) { return Set(SecondButtonText, std::move(value)); }

private:
    PopupContentTexts& Set(std::string& text, std::string value) {
        text = std::move(value);
        return *this;
    }
};

enum class SystemPopupType { None, First, Second };

class PrivacyPopupContentTexts : public Engine::EventOwner<PrivacyPopupContentTexts> {
public:
    virtual PopupContentTexts* OfType(SystemPopupType systemPopupType);
    Engine::EventOf<PrivacyPopupContentTexts> OnSystemPopupsContentTextsChanged;
    virtual PopupContentTexts& FirstSystemPopupContentTexts() = 0;
    virtual PopupContentTexts& SecondSystemPopupContentTexts() = 0;
};

// What the search for consent tells on the event bus.
struct PrivacyFirstGdprPopupReadyToShow : Halvex::IEvent {};
struct PrivacyPersonalDataDeletingDetected : Halvex::IEvent {};

}
