#pragma once

// Where the preferences keep what the player has decided about his data.
namespace Modules::Privacy::PrivacyKeys {

inline constexpr const char *WasPopupsShown = "was_privacy_popups_shown", *IsConsentGiven = "is_user_consent_available",
                            *IsLastPositionInEurope = "is_last_position_in_europe",
                            *WasPersonalDataDeleted = "was_personal_data_deleted",
                            *IsDeletionConfirmed = "is_personal_data_deletion_confirmed", *UserId = "user_id_gdpr",
                            *SavedAdvertisingId = "saved_idfa", *SavedDeviceId = "saved_device_id",
                            *SavedFirebaseId = "saved_firebase_id", *WasAdvertisingIdSaved = "was_idfa_saved_on_server",
                            *WasDeviceIdSaved = "was_device_id_saved_on_server";

}
