// One number or switch of what the makers set is turned, and a new player begins: he gets through his first picture and
// into the next one, or sees why not. SETTINGS=COUNT turns so many of them, evenly spread; more than there are, all.
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <iostream>
#include <sstream>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Type.h"
#include "engine/scene/SceneObject.h"
#include "framework/general/start/InitializationQueue.h"
#include "framework/general/storage/StatisticsManager.h"
#include "game/app/ApplicationManager.h"
#include "game/app/Driver.h"
#include "game/app/Program.h"
#include "game/board/GameplayWaveGenerator.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

struct Setting {
    std::string name;
    bool isNeeded;                     // without it there may be nothing to play
    std::function<std::string()> turn; // answers how
};

// Every object that can be switched off, and every number and switch of the game's own classes.
class Settings {
public:
    std::vector<Setting> all;

    Settings() {
        for (const auto& path : Resources::List()) {
            if (path.starts_with("Pictures/") || path.starts_with("Collections/") || path.starts_with("Sounds/") ||
                path.starts_with("Textures/") || path.starts_with("Fonts/"))
                continue;
            Object* asset = Resources::Load(path, TypeOf<Object>());
            if (auto object = dynamic_cast<SceneObject*>(asset))
                Add(path, *object);
            else if (auto loaded = dynamic_cast<Asset*>(asset)) {
                held.emplace_back(loaded);
                if (const Type* type = Type::Of(*asset)) Add(path, *type, dynamic_cast<void*>(asset));
            }
        }
    }

private:
    void Add(const std::string& path, SceneObject& object) {
        all.push_back({path, true, [&object] {
                           object.SetActive(!object.IsActive());
                           return object.IsActive() ? "is there" : "isn't there";
                       }});
        for (const auto& component : object.Components())
            if (const Type* type = Type::Of(*component); type && type->Namespace() != "Engine")
                Add(path + "." + type->Name(), *type, dynamic_cast<void*>(component.get()));
        for (SceneObject* child : object.Children()) Add(path + "/" + child->Name(), *child);
    }
    void Add(const std::string& path, const Type& type, void* value) {
        switch (type.Kind()) {
        case TypeKind::Bool:
            all.push_back({path, path.ends_with(".isEnabled"), [=] {
                               bool& is = *static_cast<bool*>(value);
                               return (is = !is) ? "true" : "false";
                           }});
            break;
        case TypeKind::Float: AddNumber(path, static_cast<float*>(value)); break;
        case TypeKind::Integer:
            if (type == TypeOf<int>()) AddNumber(path, static_cast<int*>(value));
            break;
        case TypeKind::List:
            for (std::size_t i = 0; i < type.Access().size(value); i++)
                Add(path + "[" + std::to_string(i) + "]", type.Access().element(), type.Access().at(value, i));
            break;
        case TypeKind::Record:
            if (type.Namespace() != "Engine")
                for (const Field& field : type.AllFields()) Add(path + "." + field.name, field.type(), field.In(value));
            break;
        default: break;
        }
    }
    template <class Number> void AddNumber(const std::string& path, Number* value) {
        auto add = [&](Number to) {
            all.push_back(
                {path, false, [=] { return fmt::format("{} instead of {}", to, std::exchange(*value, to)); }});
        };
        add(*value == 0 ? 1 : 0);
        if (*value != 0) add(*value * 2);
    }
    std::vector<Ref<Asset>> held;
};

int Count() {
    const char* wanted = std::getenv("SETTINGS");
    return wanted ? std::max(std::atoi(wanted), 1) : 40;
}

// Whoever plays so gets through his first picture, and into the next one.
const std::string Lesson = "until Gameplay 600\nwait 300\nplace 11 8\nuntil Result 900\nwait 300\nback\n",
                  NextPicture = "until Gallery 600\nwait 120\nback\nwait 60\ntap 300 1000\nuntil Gameplay 600\n"
                                "wait 180\npinch 540 1100 160 400 20\nwait 60\nplace 5 8\n",
                  Pages = "tap Main/Screens/Gallery/Footer/Daily\nwait 60\ntap Main/Screens/Gallery/Footer/MyWorks\n"
                          "wait 60\ntap Main/Screens/Gallery/Footer/News\nwait 60\n",
                  WayBack = "tap Main/Screens/Gameplay/Back\nuntil Gallery 300\nwait 60\n";

bool Play(const std::function<void()>& turn, const std::string& played) {
    TemporaryFolder folder;
    Game::Driver driver{std::cout};
    turn();
    std::istringstream orders(played);
    return Game::Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.25f}) &&
        driver.Run(orders);
}

struct TurnedSettingTest : testing::TestWithParam<int> {};

struct Promise {
    const char* name;
    std::function<void()> turn;
    std::string played;
};
struct PromiseTest : testing::TestWithParam<Promise> {};

template <class T> T& In(const char* path) {
    return *Resources::Load<SceneObject>(path)->GetComponentsBelow<T>(true).at(0);
}
template <class T> void Set(T& object, const char* values) { Json::Fill(object, JsonNode::Parse(values)); }
void SwitchOff(const char* sound) {
    Resources::Load<SceneObject>("Prefabs/Managers/SoundManager")->Find(sound)->SetActive(false);
}

// What a template may leave out.
const std::pair<const char*, const char*> OptionalParts[] = {
    {"AnnouncerItem", "fullHeader"},
    {"AnnouncerItem", "descriptionText"},
    {"AnnouncerItem", "button"},
    {"GalleryManager", "calendarSettings"},
    {"GuiPopup", "touchBlocker"},
    {"HelpButton", "textLabel"},
    {"HelpButton", "videoMark"},
    {"LoaderScreen", "backLayoutElement"},
    {"LoaderScreen", "loaderLayoutElement"},
    {"LoaderScreen", "rehearsal"},
    {"MenuButton", "effectRoot"},
    {"MenuButton", "notification"},
    {"OfferButton", "shineEffect"},
    {"Polygon", "polygonFadeSettings"},
    {"Polygon", "polygonShadowSettings"},
    {"Puzzle", "polygonsShuffleSettings"},
    {"Puzzle", "puzzleShiftSettings"},
    {"TagButton", "notification"},
    {"TagsScroll", "fade"},
    {"Trail", "mainSystem"},
    {"Trail", "particleEffectTransform"},
    {"Trail", "trailRenderer"},
    {"WireframeView", "markedNumber"},
};
void LeaveOut(SceneObject& object) {
    for (const auto& component : object.Components())
        for (auto [owner, name] : OptionalParts)
            if (const Type* type = Type::Of(*component); type && type->IsAssignableTo(*Type::Find(owner))) {
                const Field& part = *type->FindField(name);
                part.type().Access().clear(part.In(dynamic_cast<void*>(component.get())));
            }
    for (SceneObject* child : object.Children()) LeaveOut(*child);
}

// What would let everybody else down if it were taken for granted.
const Promise Promises[] = {
    {"WhoNeedsNoLessonsBeginsInTheGallery",
        [] { MainThread::Post([] { Set(*Game::ApplicationManager::Instance(), R"({"skipTutorial": true})"); }); },
        NextPicture + WayBack},
    {"MusicMayBeMissing", [] { SwitchOff("Music"); }, Lesson + NextPicture + WayBack},
    {"SoundsMayBeMissing", [] { SwitchOff("Sounds"); }, Lesson + NextPicture + WayBack},
    {"TheWaveMayBeMissing", [] { In<Game::GameplayWaveGenerator>("Prefabs/Board").SetEnabled(false); },
        Lesson + NextPicture + WayBack},
    {"TheBoardMayShiftAtOnce",
        [] {
            static auto shift = Resources::Load<Game::PuzzleShiftSettings>("Settings/PuzzleShift");
            Set(*shift, R"({"shiftAccelerationTime": 0})");
        },
        Lesson + NextPicture + "down 540 230\nmove 540 600 6\nmove 5 1500 20\nwait 60\nup\nwait 60\nplace 3 8\n"},
    {"ThePageOfNewsMayBeMissing",
        [] {
            auto& gallery = In<Game::VelloraGalleryScreen>("Prefabs/Screens/Gallery");
            const Field& pages = *TypeOf<Game::VelloraGalleryScreen>().FindField("velloraGalleries");
            pages.type().Access().resize(pages.In(&gallery), 3);
        },
        Lesson + NextPicture + WayBack},
    {"PartsMayBeMissing",
        [] {
            for (const auto& path : Resources::List())
                if (auto object = Resources::Load<SceneObject>(path)) LeaveOut(*object);
        },
        Lesson + NextPicture + WayBack + Pages},
    {"WithoutAServiceThePlayerHearsThatItCantStart",
        [] {
            using namespace Modules::General;
            InitializationQueueConfiguration::Instance()->RemoveBinding(TypeOf<StatisticsManager>());
        },
        "wait 200\npress Close\n"},
};

}

TEST_P(TurnedSettingTest, LetsThePlayerFinishHisPictures) {
    std::optional<Settings> settings;
    const Setting* setting = nullptr;
    std::string how;
    auto turn = [&] {
        settings.emplace();
        setting = &settings->all[settings->all.size() * GetParam() / Count()];
        how = setting->turn();
    };
    EXPECT_TRUE(Play(turn, Lesson + NextPicture + WayBack) || setting->isNeeded) << setting->name << ": " << how;
}
INSTANTIATE_TEST_SUITE_P(OfTheMakers, TurnedSettingTest, testing::Range(0, Count()));

TEST_P(PromiseTest, IsKept) {
    std::string errors;
    Listening log;
    log.To(Log::OnWritten, [&](Log::Level, std::string_view line) {
        if (line.find("missing object") != line.npos) errors += std::string(line) + "\n";
    });
    EXPECT_TRUE(Play(GetParam().turn, GetParam().played)) << GetParam().name;
    EXPECT_EQ(errors, "");
}
INSTANTIATE_TEST_SUITE_P(OfASetting, PromiseTest, testing::ValuesIn(Promises),
    [](const auto& test) { return std::string(test.param.name); });
