#pragma once

#include <string>

#include "engine/core/Event.h"

namespace Modules::Privacy {

class ZkPrivacyManager;

// Whether the player lets his data be used. Everybody who uses them is told before the game goes on starting, and again
// whenever the player has changed his mind.
inline Engine::EventOf<ZkPrivacyManager, bool> OnUserConsent;

// A number by which the player or his device is known, as others may be told it: none of a player who has refused.
// Whatever lasts and leaves the game comes through here.
std::string TellIdentifier(const std::string& identifier);

// Listens for the whole life of the program, so that nobody starts to use the data unasked:
//   static const ConsentReceiver receiver(&SetUserConsent);
struct ConsentReceiver {
    explicit ConsentReceiver(void (*hear)(bool isGiven)) { OnUserConsent += hear; }
};

// Where the preferences keep what the player has decided about his data.
namespace PrivacyKeys {
inline constexpr const char *WasPopupsShown = "was_privacy_popups_shown", *IsConsentGiven = "is_user_consent_available",
                            *IsLastPositionInEurope = "is_last_position_in_europe",
                            *WasPersonalDataDeleted = "was_personal_data_deleted",
                            *IsDeletionConfirmed = "is_personal_data_deletion_confirmed", *UserId = "user_id_gdpr",
                            *SavedAdvertisingId = "saved_idfa", *SavedDeviceId = "saved_device_id",
                            *SavedFirebaseId = "saved_firebase_id", *WasAdvertisingIdSaved = "was_idfa_saved_on_server",
                            *WasDeviceIdSaved = "was_device_id_saved_on_server";
}

}
