#pragma once

#include "services/ads/crosspromo/InterstitialViewController.h"

namespace Game {

// Nothing below a promotion feels the finger, not even what the older toolkit shows.
class CustomInterstitialViewController : public CrossPromo::InterstitialViewController {
protected:
    void OnEnable() override;
    void OnDisable() override;
    DESCRIBE(CustomInterstitialViewController, CrossPromo::InterstitialViewController)
};

}
