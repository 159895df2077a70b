#include "legacy/CustomInterstitialViewController.h"

#include "legacy/gui/brimUIManager.h"

namespace Game {

using Modules::Legacy::brimUIManager;

DESCRIBED(CustomInterstitialViewController)

void CustomInterstitialViewController::OnEnable() { brimUIManager::Instance()->SetInputEnabled(false); }
void CustomInterstitialViewController::OnDisable() {
    if (auto manager = brimUIManager::InstanceIfExist()) manager->SetInputEnabled(true);
}

}
