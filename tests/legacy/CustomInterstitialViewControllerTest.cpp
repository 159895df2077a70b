#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/Instantiate.h"
#include "legacy/gui/brimUIManager.h"

using namespace Engine;
using Modules::Legacy::brimUIManager;

// As the template of a game that shows the older toolkit names it.
TEST(CustomInterstitialViewControllerTest, APromotionTakesTheTouchesOfTheOlderToolkit) {
    std::string text =
        Files::ReadText(Application::AssetsFolder() / "Resources/InterstitialPromo/InterstitialView.json");
    text = Text::Replace(text, "\"InterstitialViewController\"", "\"CustomInterstitialViewController\"");
    auto view = Instantiate(*Template::Read(JsonNode::Parse(text), "View"));
    EXPECT_FALSE(brimUIManager::Instance()->InputEnabled());
    view->SetActive(false);
    EXPECT_TRUE(brimUIManager::Instance()->InputEnabled());
}
