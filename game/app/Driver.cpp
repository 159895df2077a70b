#include "game/app/Driver.h"

#include <chrono>
#include <csignal>
#include <sstream>
#include <thread>

#include "engine/audio/AudioSource.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/Reachability.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Pointers.h"
#include "engine/ui/RectTransform.h"
#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/play/pieces/GameplayInputDefault.h"
#include "phone/Activity.h"
#include "phone/Advertising.h"
#include "phone/Calls.h"
#include "phone/Plugin.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using namespace Engine;

static void NoteSound(AudioSource&, AudioClip& clip) { Phone::Calls::Note("sound " + clip.Name()); }

Driver::Driver(std::ostream& out) : out(out), start(2026, 12, 24, 10, 0, 0, 0, DateTimeKind::Utc) {
    Random::Seed(1);
    Time::DriveRealtimeByFrames(true);
    DateTime::SetClock([this] { return start + passed; });
    Application::SetOpensAddresses(false);
    Graphics::SetDrawsFrames(false); // only for screenshots
    listening.To(AudioSource::OnPlayed, &NoteSound);
}

Driver::~Driver() {
    Graphics::SetDrawsFrames(true);
    DateTime::SetClock(nullptr);
    Time::DriveRealtimeByFrames(false);
}

void Driver::SetDay(DateTime day) {
    start = start + (day.Date() - start.Date());
    Random::Seed(static_cast<std::uint64_t>(day.Ticks()));
}

void Driver::Wait(int frames) {
    for (int i = 0; i < frames && !hasQuit; i++) {
        passed = passed + TimeSpan::FromSeconds(1 / 60.0);
        if (isSteady) {
            Phone::Plugin::Flush();
            Workers::PassTime(std::chrono::nanoseconds(1'000'000'000 / 60));
        }
        Scene::Step(1 / 60.0f);
        if (speed > 0) std::this_thread::sleep_for(std::chrono::duration<float>(1 / 60.0f / speed));
        if (!Application::IsQuitting()) continue;
        Lifecycle::Leave();
        hasQuit = true;
    }
}

void Driver::Press(Vector2 place) {
    Input::Press(hand, finger = place);
    Wait(1);
}

void Driver::Release() {
    Input::Release(hand, finger);
    Wait(1);
}

void Driver::MoveTo(Vector2 place, int frames) {
    Vector2 from = finger;
    for (int i = 1; i <= std::max(frames, 1); i++) {
        finger = from + (place - from) * (float(i) / std::max(frames, 1));
        Input::Move(hand, finger);
        Wait(1);
    }
}

void Driver::Tap(Vector2 place) {
    Input::Press(hand, finger = place);
    Wait(2);
    Input::Release(hand, place);
    Wait(1);
}

void Driver::Drag(Vector2 from, Vector2 to, int frames) {
    Input::Press(hand, finger = from);
    if (frames > 0) {
        Wait(1);
        MoveTo(to, frames);
    } else {
        Input::Move(hand, finger = to);
    }
    Input::Release(hand, to);
    Wait(frames > 0 ? 1 : 3);
}

static Ref<Gameplay> PlayScreen() {
    auto screens = GuiScreenManager::Instance();
    return screens ? screens->ActiveScreen().As<Gameplay>() : Ref<Gameplay>();
}

void Driver::DragPiece(int frames) {
    auto screen = PlayScreen();
    auto piece = screen ? screen->PolygonsScrollView().SelectedPolygon() : Ref<Polygon>();
    if (!piece) throw Error("there is no piece to take");
    auto onScreen = [&](Vector2 world) {
        return GuiScreenManager::Instance()->WorldCamera()->WorldToScreen({world, 0});
    };
    // Out of the tray first.
    Vector2 from = onScreen(screen->PolygonsScrollView().CurrentItemPosition()),
            to = onScreen(GameController::Instance()->Puzzle().GetWorldIncenter(piece->PolygonId()) -
                Vector2(0, GameplayInputDefault::HeightAbove(hand)));
    Input::Press(hand, finger = from);
    Wait(1);
    MoveTo(from + Vector2(0, 100), 4);
    MoveTo(to, frames);
    Wait(2);
    Input::Release(hand, to);
    Wait(1);
}

bool Driver::PlaceNextPiece(int frames) {
    if (!PlayScreen()) throw Error("no picture is played");
    const Puzzle& puzzle = GameController::Instance()->Puzzle();
    // Between two layers the board shows something first, and the tray is empty or can't be touched yet.
    for (int attempt = 0; attempt < 10; attempt++) {
        if (puzzle.IsFullyPainted()) return false;
        if (auto screen = PlayScreen(); screen && screen->PolygonsScrollView().SelectedPolygon()) {
            int placed = puzzle.FilledPolygonsCount();
            DragPiece(frames);
            for (int i = 0; i < 30 && puzzle.FilledPolygonsCount() == placed; i++) Wait(1);
            if (puzzle.FilledPolygonsCount() > placed) return true;
        }
        // Whoever places pieces declines what is offered meanwhile.
        if (auto popups = GuiPopupManager::Instance(); popups->IsAnyPopupShowing()) popups->PressBack();
        Wait(30);
    }
    throw Error("something keeps the next piece from its place");
}

Ref<SceneObject> Driver::Find(const std::string& name) const {
    auto found = Scene::Find(name);
    if (!found) throw Error("there is no object '" + name + "'");
    return found;
}

SceneObject& Driver::FindShown(const std::string& name) const {
    Find(name);
    std::vector<SceneObject*> found;
    for (const auto& transform : Scene::FindAll<Transform>())
        if (SceneObject& object = transform->Owner(); object.Name() == name || object.Path() == name)
            found.push_back(&object);
    if (found.empty()) throw Error("'" + name + "' isn't shown");
    if (found.size() > 1)
        throw Error("several are called '" + name + "', such as " + found[0]->Path() + " and " + found[1]->Path());
    return *found[0];
}

Vector2 Driver::PlaceToTap(const std::string& name) const {
    SceneObject& object = FindShown(name);
    auto camera = Camera::Main();
    if (!camera) throw Error("there is no camera");
    auto* rect = dynamic_cast<RectTransform*>(&object.GetTransform());
    Vector3 middle = object.GetTransform().Position();
    if (rect) middle = (rect->WorldCorners()[0] + rect->WorldCorners()[2]) * 0.5f;
    Vector2 place = camera->WorldToScreen(middle), size = Application::ScreenSize();
    if (!Rect{0, 0, size.x, size.y}.Contains(place)) throw Error("'" + name + "' lies outside the window");
    // A tap on a button's icon is one on the button. What isn't of the interface is touched through it.
    auto touched = Pointers::ObjectAt(place);
    if (rect && touched && touched != &object && !touched->IsBelow(object) && !object.IsBelow(*touched))
        throw Error("'" + name + "' is covered by " + touched->Path());
    return place;
}

JsonNode Driver::Look(const std::string& path) const {
    // The object's own path may hold full stops, so the longest one that exists counts.
    auto parts = Text::Split(path, '.');
    if (parts.size() < 2) throw Error("'" + path + "' names no component");
    auto object = Find(parts[0]);
    JsonOptions options;
    options.nameObject = [](const Object& referred) -> JsonNode {
        if (auto* found = dynamic_cast<const SceneObject*>(&referred)) return found->Path();
        if (auto* component = dynamic_cast<const Component*>(&referred)) return component->Owner().Path();
        return referred.Name();
    };
    for (const auto& component : object->Components()) {
        Described described(component.get());
        if (described.type->Name() != parts[1] && described.type->FullName() != parts[1]) continue;
        JsonNode node = Json::ToNode(described, options);
        for (std::size_t i = 2; i < parts.size(); i++) {
            const JsonNode* inner = node.Find(parts[i]);
            if (auto index = Text::ToInt(parts[i]);
                !inner && index && node.IsList() && *index >= 0 && *index < int(node.Items().size()))
                inner = &node.Items()[*index];
            if (!inner) throw Error("'" + parts[i - 1] + "' has no '" + parts[i] + "'");
            node = JsonNode(*inner);
        }
        return node;
    }
    throw Error("'" + parts[0] + "' has no component '" + parts[1] + "'");
}

void Driver::WriteTree(const SceneObject& object, int depth) const {
    out << std::string(depth * 2, ' ') << object.Name() << (object.IsActive() ? "" : " (off)") << ":";
    for (const auto& component : object.Components()) {
        const Type* type = Type::Of(*component);
        out << " " << (type ? type->Name() : "?") << (component->IsEnabled() ? "" : "(off)");
    }
    out << "\n";
    for (const SceneObject* child : object.Children()) WriteTree(*child, depth + 1);
}

void Driver::WaitUntilShown(const std::string& name, int frames) {
    auto isShown = [&] {
        auto found = Scene::Find(name);
        return found && found->IsActiveInHierarchy();
    };
    for (int left = frames; left > 0 && !isShown(); left--) Wait(1);
    if (!isShown()) throw Error("'" + name + "' hasn't been shown");
}

void Driver::PlacePieces(int count, int frames) {
    for (int left = count; left > 0 && PlaceNextPiece(frames); left--)
        if (left > 1) Wait(30);
}

void Driver::Pinch(Vector2 middle, float from, float to, int frames) {
    auto apart = [&](float distance) { return Vector2(distance / 2, 0); };
    Input::Press(0, middle - apart(from));
    Input::Press(1, middle + apart(from));
    Wait(1);
    for (int i = 1; i <= std::max(frames, 1); i++) {
        float distance = LerpUnclamped(from, to, float(i) / std::max(frames, 1));
        Input::Move(0, middle - apart(distance));
        Input::Move(1, middle + apart(distance));
        Wait(1);
    }
    Input::Release(0, middle - apart(to));
    Input::Release(1, middle + apart(to));
    Wait(1);
}

void Driver::StayInBackground(float seconds) {
    Lifecycle::GoToBackground();
    passed = passed + TimeSpan::FromSeconds(seconds);
    Lifecycle::Return();
    Wait(1);
}

void Driver::TurnWheel(Vector2 place, float notches) {
    Input::PointMouse(place);
    Input::TurnWheel({0, notches});
    Wait(1);
}

void Driver::PressButton(const std::string& label) {
    if (!Phone::Activity::PressButton(label)) throw Error("there is no popup with the button '" + label + "'");
    Wait(1);
}

void Driver::WriteTrees(const std::string& name) const {
    if (!name.empty()) return WriteTree(*Find(name), 0);
    for (const SceneObject* root : Scene::Roots()) WriteTree(*root, 0);
}

void Driver::WriteLog() const {
    for (const auto& entry : Phone::Calls::Take()) out << entry << "\n";
}

void Driver::Expect(const std::string& expectation) const {
    auto space = expectation.find_first_of(" \t");
    if (space == std::string::npos) throw Error("'expect' needs a value and what it should be");
    std::string path = expectation.substr(0, space), wanted = Text::Trim(expectation.substr(space));
    JsonNode found = Look(path);
    bool isEqual = found.IsText()                    ? found.Text() == wanted || found.Write() == wanted
        : found.IsNumber() && Text::ToDouble(wanted) ? std::abs(found.Number() - *Text::ToDouble(wanted)) < 1e-4
                                                     : found.Write() == wanted;
    if (!isEqual) throw Error(path + " is " + found.Write() + ", not " + wanted);
}

void Driver::GoBack() {
    Input::PressKey(Key::Back);
    Wait(1);
}

void Driver::Quit() {
    Application::AskToQuit();
    Wait(1);
}

void Driver::Kill() {
    out.flush();
    std::raise(SIGKILL);
}

void Driver::TakeScreenshot(const std::string& file) const {
    Graphics::DrawFrame();
    Files::WriteSafely(file, Graphics::Screenshot()->EncodePng());
}

void Driver::Order(const std::string& line) {
    std::istringstream stream(line);
    Words words;
    for (std::string word; stream >> word;) words.push_back(word);
    if (words.empty() || words[0].starts_with('#')) return;
    const std::string& order = words[0];
    if (hasQuit && order != "log") throw Error("the game has ended already");
    std::string rest = Text::Trim(line.substr(line.find(order) + order.size()));
    auto number = [&](std::size_t index) {
        auto value = Text::ToFloat(words[index]);
        if (!value) throw Error("'" + words[index] + "' is no number");
        return *value;
    };
    auto whole = [&](std::size_t index) { return int(number(index)); };
    auto place = [&](std::size_t index) { return Vector2(number(index), number(index + 1)); };
    auto isFirst = [&](const char* first, const char* second) {
        if (words[1] != first && words[1] != second) throw Error("'" + order + "' is " + first + " or " + second);
        return words[1] == first;
    };

    constexpr int Any = -1;
    struct Known {
        int words; // after the order's own
        std::function<void()> follow;
    };
    const std::map<std::string_view, Known> orders{
        {"wait", {1, [&] { Wait(whole(1)); }}},
        {"until", {2, [&] { WaitUntilShown(words[1], whole(2)); }}},
        {"down", {2, [&] { Press(place(1)); }}},
        {"move", {3, [&] { MoveTo(place(1), whole(3)); }}},
        {"up", {0, [&] { Release(); }}},
        {"tap", {Any, [&] { Tap(words.size() == 3 && Text::ToFloat(words[1]) ? place(1) : PlaceToTap(rest)); }}},
        {"drag", {5, [&] { Drag(place(1), place(3), whole(5)); }}},
        {"wheel", {3, [&] { TurnWheel(place(1), number(3)); }}},
        {"hand", {1, [&] { SetHand(isFirst("mouse", "finger") ? Input::MouseFinger : Input::FirstFinger); }}},
        {"place", {2, [&] { PlacePieces(whole(1), whole(2)); }}},
        {"pinch", {5, [&] { Pinch(place(1), number(3), number(4), whole(5)); }}},
        {"back", {0, [&] { GoBack(); }}},
        {"background", {1, [&] { StayInBackground(number(1)); }}},
        {"focus", {1, [&] { Scene::SendFocus(isFirst("on", "off")); }}},
        {"quit", {0, [&] { Quit(); }}},
        {"kill", {0, [&] { Kill(); }}},
        {"screenshot", {1, [&] { TakeScreenshot(words[1]); }}},
        {"tree", {Any, [&] { WriteTrees(rest); }}},
        {"show", {Any, [&] { out << Look(rest).Write(true) << "\n"; }}},
        {"log", {Any, [&] { WriteLog(); }}},
        {"expect", {Any, [&] { Expect(rest); }}},
        {"press", {Any, [&] { PressButton(rest); }}},
        {"network",
            {1, [&] { Reachability::Pretend(isFirst("on", "off") ? NetworkKind::LocalNetwork : NetworkKind::None); }}},
        {"answer", {1, [&] { Phone::Advertising::SetClosesByItself(isFirst("ads", "none")); }}},
    };
    auto known = orders.find(order);
    if (known == orders.end()) throw Error("'" + order + "' is no order");
    int count = known->second.words;
    if (count != Any && int(words.size()) != count + 1)
        throw Error("'" + order + "' needs " + std::to_string(count) + " words after it");
    known->second.follow();
}

bool Driver::Run(std::istream& orders) {
    int number = 0;
    for (std::string line; std::getline(orders, line);) {
        number++;
        try {
            Order(line);
        } catch (const std::exception& error) {
            out.flush();
            out << "line " << number << ", \"" << line << "\": " << error.what() << "\n";
            return false;
        }
        out.flush();
    }
    return true;
}

}
