// The older toolkit's example: a shop of a small game, made of the templates in tests/legacy/shop and the component
// below, and played by a restless finger. Run with SHOTS=FOLDER to look at it.
#include <random>

#include "engine/assets/Resources.h"
#include "engine/scene/Instantiate.h"
#include "framework/general/assets/TextureManager.h"
#include "legacy/gui/ButtonAnimations.h"
#include "legacy/gui/GUIControl.h"
#include "legacy/gui/GUILayouter.h"
#include "legacy/gui/Grid.h"
#include "legacy/gui/brimUIScrollView.h"
#include "legacy/textures/tmSettings.h"
#include "legacy/toolkit/ScreenSizing.h"
#include "legacy/toolkit/brimProgressBar.h"
#include "tests/legacy/LegacyFixture.h"

// A game has a namespace of its own.
namespace ShopGame {

using namespace Modules::Legacy;

// All that the game adds to the toolkit: what is sold, and what a tap does.
class Shop : public Component, public ILayoutCellHandler {
public:
    struct Good {
        std::string name;
        int price;
        float left = 1;
    };
    std::vector<Good> goods[2]{
        {{"apple", 15000}, {"pear", 900}, {"apple", 1200000}, {"pear", 31}, {"apple", 2500}, {"pear", 64000},
            {"apple", 7}, {"pear", 88}, {"apple", 1500}, {"pear", 450000}, {"apple", 12}},
        {{"hammer", 3000}, {"saw", 18000}, {"hammer", 99}}};
    int money = 2000000, tab = 0;
    SceneObject& Screen() const { return screen->Owner(); }
    Ref<brimUIScrollView> List() const { return list; }
    const Grid& Cards() const { return *cards; }
    GUIControl& Offer() const { return *opened; }

    // Fills the list anew, also while somebody drags it.
    void Open(int newTab) {
        if (std::exchange(tab, newTab) != newTab) list->ResetContentPosition();
        for (SceneObject* old : cards->Owner().Children()) Destroy(old);
        for (int i = 0; i < int(goods[tab].size()); i++) {
            const Good& good = goods[tab][i];
            auto made = Instantiate(*card, &cards->Owner());
            made->Find("picture")->GetComponent<brimSprite>()->SetSprite(
                Resources::Load<brimSpriteCollectionData>(tab == 0 ? "Fruit" : "Tools"), good.name);
            made->Find("price")->GetComponent<brimTextMesh>()->SetText(PriceOf(good));
            made->Find("left")->GetComponent<brimProgressBar>()->SetFillAmount(good.left);
            Listen(made->GetComponent<brimUIItem>()->OnClick, [this, i](brimUIItem&) { Ask(i); });
        }
        Arrange();
    }

    void RepositionForCell(const LayoutCellInfo& info) override {
        // Layouters count from the screen's lower edge, and the camera looks at its middle.
        screen->SetLocalPosition({0, -ScreenDimensions::Height() / 2.0f, 0});
        cards->maxPerLine = std::max(1, int(info.cellRect.width / cards->cellWidth));
        height = info.cellRect.height;
        GetTransform().SetLocalPosition({cards->cellWidth * float(1 - cards->maxPerLine) / 2, -120, 0});
        Arrange();
    }

protected:
    void OnStart() override {
        opened = Instantiate(*offer)->GetComponent<GUIControl>();
        Listen(opened->Owner().Find("cover")->GetComponent<brimUIItem>()->OnClick,
            [this](brimUIItem&) { opened->Hide(); });
        Listen(opened->Owner().Find("buy")->GetComponent<brimUIItem>()->OnClick, [this](brimUIItem&) { Buy(); });
        int count = 0;
        for (const auto& each : tabs->GetComponentsBelow<brimUIItem>())
            Listen(each->OnClick, [this, number = count++](brimUIItem&) { Open(number); });
        coins->SetValue(money, true);
        Open(tab);
    }

private:
    static std::string PriceOf(const Good& good) {
        return "<color=rgb(208;32;96)>" + std::to_string(good.price) + "</color> c";
    }
    void Arrange() {
        cards->repositionNow = true;
        int lines = (int(goods[tab].size()) + cards->maxPerLine - 1) / std::max(cards->maxPerLine, 1);
        list->SetContentLength(std::max(1.0f, cards->cellHeight * float(lines) + 20 - height));
    }
    void Ask(int number) {
        asked = number;
        const Good& good = goods[tab][number];
        opened->Owner().Find("words")->GetComponent<brimTextMesh>()->SetText(
            "One " + good.name + " for " + PriceOf(good) + "?");
        opened->Show();
    }
    void Buy() {
        Good& good = goods[tab][asked];
        if (good.left > 0 && money >= good.price) {
            money -= good.price;
            good.left -= 0.25f;
            coins->SetValue(money);
        }
        opened->Hide();
        Open(tab);
    }

    Ref<Transform> screen;
    Ref<GUIDynamicCounter> coins;
    Ref<SceneObject> tabs, card, offer;
    Ref<brimUIScrollView> list;
    Ref<Grid> cards;
    Ref<GUIControl> opened;
    float height = 0;
    int asked = 0;
    DESCRIBE(Shop, Component, screen, coins, tabs, card, offer, list, cards)
};
DESCRIBED(Shop)

}

namespace Modules::Legacy {

namespace {

using ShopGame::Shop;

// With batches and without.
struct ShopTest : AssetsTest, testing::WithParamInterface<bool> {
    ShopTest() {
        tmSettings::Instance()->batching = GetParam();
        std::filesystem::copy("tests/legacy/shop", folder / "Resources");
        auto paint = [&](const char* path, int width, int height, auto colorAt) {
            std::vector<Color32> pixels;
            for (int i = 0; i < width * height; i++) pixels.push_back(colorAt(i % width, i / width));
            Texture picture(width, height);
            picture.SetPixels(pixels);
            Files::WriteSafely(folder / path, picture.EncodePng());
        };
        auto disc = [](int x, int y, float radius, Color32 color) {
            float away = std::hypot(float(x) - radius + 0.5f, float(y) - radius + 0.5f);
            color.a = std::uint8_t(Clamp01(radius - away) * 255);
            return color;
        };
        paint("Resources/Disc.png", 128, 64, [&](int x, int y) {
            return disc(x % 64, y, 32, x < 64 ? Color32{255, 255, 255} : Color32{200, 200, 200});
        });
        Files::CreateFolder(folder / "StreamingAssets");
        paint("StreamingAssets/fruit.png", 64, 32, [&](int x, int y) {
            return disc(x % 32, y, 16, x < 32 ? Color32{220, 40, 50} : Color32{150, 200, 40});
        });
        paint("StreamingAssets/tools.png", 64, 32, [&](int x, int y) {
            bool isThere = x < 32 ? y > 20 || std::abs(x - 16) < 4 : (x + y) % 8 < 5;
            return Color32{90, 100, 120, std::uint8_t(isThere ? 255 : 0)};
        });
        Resources::Refresh();
        GUIOrientationManager::Instance();
        camera->SetClearColor({0.09f, 0.11f, 0.27f, 1});
        shop = Build();
        Step(20);
    }
    static Ref<Shop> Build() {
        return Instantiate(*Resources::Load<SceneObject>("Shop"))->GetComponentsBelow<Shop>()[0];
    }

    // At any moment, also in the frame in which the list is filled anew.
    void ExpectCardsInPlace(const std::string& when) {
        const Grid& grid = shop->Cards();
        const auto& cards = grid.Owner().Children();
        ASSERT_EQ(cards.size(), shop->goods[shop->tab].size()) << when;
        for (int i = 0; i < int(cards.size()); i++)
            EXPECT_EQ(cards[i]->GetTransform().LocalPosition(),
                Vector3(float(i % grid.maxPerLine) * grid.cellWidth, -float(i / grid.maxPerLine) * grid.cellHeight, 0))
                << when;
    }
    // Whenever nobody touches the shop it looks as if it had just been opened.
    void ExpectOrder(const std::string& when) {
        for (int finger = 0; finger < 3; finger++) Input::Release(finger, {0, 0});
        Step(30);
        shop->Offer().Hide();
        Step(120);
        EXPECT_EQ(complaints, "") << when;
        for (const auto& item : Scene::FindAll<brimUIItem>(true)) EXPECT_FALSE(item->IsPressed()) << when;
        EXPECT_GE(shop->List()->ContentOffsetValue(), 0) << when;
        EXPECT_LE(shop->List()->ContentOffsetValue(), shop->List()->ContentLength()) << when;
        ExpectCardsInPlace(when);

        auto seen = Look();
        Ref<Shop> old = std::exchange(shop, Build());
        for (int i : {0, 1}) shop->goods[i] = old->goods[i];
        shop->money = old->money;
        shop->tab = old->tab;
        shop->List()->SetContentOffsetValue(old->List()->ContentOffsetValue());
        DestroyNow(&old->Offer().Owner());
        DestroyNow(&old->Screen());
        Step();
        auto fresh = Look();
        int others = 0;
        for (int y = 0; y < seen->Height(); y++)
            for (int x = 0; x < seen->Width(); x++) {
                // Edges between pixels may be rounded another way.
                Color32 a = seen->Pixel(x, y), b = fresh->Pixel(x, y);
                others += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
            }
        EXPECT_EQ(others, 0) << when;
    }
    void Tap(Vector2 place) {
        Press(place);
        Step(3);
        Release(place);
    }
    void TapOn(const SceneObject& object) { Tap(Vector2(object.GetTransform().Position())); }

    Ref<Shop> shop;
};

TEST_P(ShopTest, SellsWhatIsTapped) {
    Shoot("shop");
    ExpectOrder("at first");
    for (int round = 0; round < 3; round++) {
        TapOn(*shop->Cards().Owner().Children()[0]);
        // It grows from nothing, every time.
        EXPECT_LT(shop->Offer().GetTransform().LocalScale().x, 0.1f);
        Step(8);
        if (round == 0) Shoot("shop-growing");
        Step(60);
        Shoot("shop-offer");
        ASSERT_TRUE(shop->Offer().IsShown());
        // What lies behind it isn't touched.
        int before = shop->money;
        TapOn(*shop->Offer().Owner().Find("buy"));
        ExpectOrder("bought");
        EXPECT_EQ(shop->money, before - 15000);
        EXPECT_FALSE(shop->Offer().Owner().IsActive());
    }
    EXPECT_FLOAT_EQ(
        shop->Cards().Owner().Children()[0]->Find("left")->GetComponent<brimProgressBar>()->FillAmount(), 0.25f);
    Shoot("shop-sold");
}

TEST_P(ShopTest, BearsARestlessFinger) {
    std::mt19937 chance(7);
    auto any = [&](int count) { return int(chance() % unsigned(count)); };
    Vector2 size(640, 1136);
    for (int round = 0; round < 4; round++) {
        Vector2 place;
        for (int i = 0; i < 60; i++) {
            int finger = any(2);
            Vector2 target(any(int(size.x)), any(int(size.y)));
            switch (any(8)) {
            case 0: Input::Press(finger, place = target); break;
            case 1: Input::Release(finger, place); break;
            case 2: shop->Open(any(2)); break;
            case 3:
                if (any(6) == 0) std::swap(size.x, size.y);
                Application::SetScreenSize(size);
                Step(); // it is laid out when this frame has ended
                break;
            default: Input::Move(finger, place = glm::mix(place, target, 0.2f)); break;
            }
            Step(1 + any(6));
            ExpectCardsInPlace("step " + std::to_string(i));
        }
        ExpectOrder("round " + std::to_string(round));
    }
}

INSTANTIATE_TEST_SUITE_P(Batches, ShopTest, testing::Bool());

}

}
