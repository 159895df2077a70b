#include "framework/foundation/Callbacks.h"

#include <gtest/gtest.h>

#include "engine/core/MainThread.h"
#include "engine/scene/Scene.h"
#include "framework/foundation/Dialogs.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/HalvexHostBuilder.h"
#include "phone/Activity.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Halvex;

namespace {

TEST(AndroidCallbackProxyTest, TakesItsValuesFromThePhone) {
    std::string heard;
    auto proxy = Android::AndroidCallbackProxy(std::function<void(int, std::string)>(
        [&](int number, std::string text) { heard += std::to_string(number) + text; }));
    EXPECT_EQ(proxy->InterfaceName(), "org.halvex.foundation.callbacks.AndroidCallbackProxy2");
    proxy->Call("onComplete", {5, std::string("a")});
    proxy->Call("onComplete", {5});
    Android::JsonCallback<std::vector<int>>([&](std::vector<int> numbers) {
        heard += std::to_string(numbers.size());
    })->Call("onComplete", {std::string("[1,2,3]")});
    Android::JsonCallback<int>({})->Call("onComplete", {std::string("no JSON")});
    EXPECT_EQ(heard, "5a3");
    using Proxy = Android::AndroidHandlerProxy<std::string, int, bool>;
    Proxy handler(
        [&](const Proxy& self, int number, bool) { heard = self.Attachment + std::to_string(number); }, "carried ");
    EXPECT_EQ(handler.InterfaceName(), proxy->InterfaceName());
    handler.Call("onComplete", {7, true});
    EXPECT_EQ(heard, "carried 7");
}

TEST(NativeCallbackWrapperTest, ATransientOneIsCalledOnce) {
    int once = 0, often = 0;
    Native::CallbackWrapper<int> transient([&](int value) { once += value; });
    auto record = transient.GetCallback();
    record.callback(record.ptr, 1);
    record.callback(record.ptr, 1);
    record.callback(nullptr, 1);
    EXPECT_EQ(once, 1);
    {
        Native::CallbackWrapper<> lasting([&] { often++; }, false);
        auto kept = lasting.GetCallback();
        kept.callback(kept.ptr);
        kept.callback(kept.ptr);
        EXPECT_EQ(lasting.GetCallback().ptr, kept.ptr);
    }
    EXPECT_EQ(often, 2);
    Native::JsonCallbackWrapper<int> json([&](int value) { once = value; });
    auto text = json.GetCallback();
    text.callback(text.ptr, "42");
    EXPECT_EQ(once, 42);
}

TEST(NativeCallbackWrapperTest, WhatDoesntFitIsNoAnswer) {
    std::string heard;
    Native::CallbackWrapper<const char*> words([&](const char* text) { heard += text; });
    Native::CallbackWrapper<int> number([&](int value) { heard += std::to_string(value); });
    auto record = number.GetCallback();
    record.callback(words.GetCallback().ptr, 1); // the handle of another one
    record.callback(record.ptr, 2);
    // Native code that has no text to give hears the error of reading it, as the phone does.
    Native::JsonCallbackWrapper<int> json([&](int value) { heard += std::to_string(value); });
    auto text = json.GetCallback();
    EXPECT_THROW(text.callback(text.ptr, nullptr), Engine::FormatError);
    EXPECT_EQ(heard, "2");
}

TEST(AlertDialogTest, AnswersWhatThePlayerPresses) {
    TemporaryFolder folder;
    EXPECT_THROW(AlertDialog::Supported(), Engine::InvalidOperationError);
    HalvexFoundation::CreateHost()->BuildAndRun();
    auto answer = AlertDialogResult::None;
    auto ask = [&](AlertDialogButtons buttons, const char* button) {
        answer = AlertDialogResult::None;
        AlertDialog::Show("Go on?", buttons, [&](AlertDialogResult result) { answer = result; });
        Phone::Plugin::Flush();
        Engine::MainThread::RunPosted();
        EXPECT_EQ(answer, AlertDialogResult::None);
        EXPECT_TRUE(Phone::Activity::PressButton(button));
        Phone::Plugin::Flush();
        Engine::MainThread::RunPosted();
        return answer;
    };
    EXPECT_EQ(ask(AlertDialogButtons::Ok, "OK"), AlertDialogResult::Ok);
    EXPECT_EQ(ask(AlertDialogButtons::OkCancal, "Cancel"), AlertDialogResult::Cancel);
    EXPECT_EQ(ask(AlertDialogButtons::YesNo, "Yes"), AlertDialogResult::Yes);
    EXPECT_EQ(ask(AlertDialogButtons::YesNoCancel, "No"), AlertDialogResult::No);
    EXPECT_FALSE(RateDialog::Supported());

    AlertDialog::SetInstance(std::make_shared<AlertDialog_Dummy>());
    EXPECT_FALSE(AlertDialog::Supported());
    AlertDialog::Show("Go on?", AlertDialogButtons::YesNo, [&](AlertDialogResult result) { answer = result; });
    EXPECT_EQ(answer, AlertDialogResult::None);
    AlertDialog::SetInstance({});
    EXPECT_TRUE(AlertDialog::Supported());
    Engine::Scene::Clear();
}

}
