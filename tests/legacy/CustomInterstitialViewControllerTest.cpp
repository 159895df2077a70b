#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "legacy/gui/brimUIManager.h"

using namespace Engine;
using Modules::Legacy::brimUIManager;

TEST(CustomInterstitialViewControllerTest, APromotionTakesTheTouchesOfTheOlderToolkit) {
    auto view = Instantiate(*Resources::Load<SceneObject>("InterstitialPromo/InterstitialView"));
    EXPECT_FALSE(brimUIManager::Instance()->InputEnabled());
    view->SetActive(false);
    EXPECT_TRUE(brimUIManager::Instance()->InputEnabled());
}
