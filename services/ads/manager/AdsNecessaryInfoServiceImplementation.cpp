/*
 * Answers from the framework's managers, each looked up when first needed and again on later calls
 * until it is there; the call that finds one also subscribes to its changes, so that happens once.
 */
#include "services/ads/manager/AdsNecessaryInfoServiceImplementation.h"

#include "framework/general/start/Services.h"
#include "framework/general/storage/IStatisticsManager.h"

namespace Modules::Advertising {

using General::Abstraction::PrivacyPersonalDataDeletingDetected;

bool AdsNecessaryInfoServiceImplementation::IsPersonalDataDeleted() const {
    if (!privacyManager && (privacyManager = General::Services::PrivacyManager()))
        Halvex::EventDispatcher::Subscribe<PrivacyPersonalDataDeletingDetected>(
            [self = Engine::Ref(this)](const auto&) {
                if (self) Raise(self->OnPersonalDataDeletingDetect);
            });
    return privacyManager && privacyManager->WasPersonalDataDeleted();
}

int AdsNecessaryInfoServiceImplementation::CurrentPlayerLevel() const {
    // The number in the event is not passed on: listeners get what CurrentPlayerLevel returns, as
    // if they had asked themselves.
    if (!statisticsManager && (statisticsManager = General::Services::StatisticsManager()))
        statisticsManager->OnCurrentLevelChanged +=
            Engine::Callback<void(int)>([this](int) { Raise(OnPlayerLevelUpdate, CurrentPlayerLevel()); }).While(*this);
    return statisticsManager ? statisticsManager->CurrentLevelNumber() : -1;
}

}
