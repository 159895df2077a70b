#include "framework/general/start/RemoteAvailabilityService.h"

#include <gtest/gtest.h>

#include "framework/general/device/ISystemPopupService.h"
#include "framework/general/start/Services.h"
#include "tests/framework/general/LogLines.h"
#include "tests/framework/general/RemoteValues.h"

using namespace Modules::General;
using namespace Modules::General::Abstraction;

namespace Border {

struct Rules : RemoteValues<RemoteAvailabilityAbTestData> {
    bool isReady = true;
    std::shared_ptr<IAbTestData> GetTestData(const Engine::Type& type) override {
        if (!isReady) throw Engine::InvalidOperationError("The service is not ready.");
        return RemoteValues::GetTestData(type);
    }
    bool IsReady() const override { return isReady; }
    DESCRIBE(Rules, (IAbTestService))
};
DESCRIBED(Rules)

struct Board : ISystemPopupService {
    std::string shown;
    void ShowPopupWithoutButtons(const std::string& title, const std::string& message) override {
        shown += title + ": " + message;
    }
    void HidePopupWithoutButtons() override {}
    void ShowPopUp(const std::string&, const std::string&, const std::string&, std::function<void()>) override {}
    void ShowPopUpWithTwoButtons(const std::string&, const std::string&, const std::string&, const std::string&,
        std::function<void()>, std::function<void()>, bool) override {}
    DESCRIBE(Board, (ISystemPopupService))
};
DESCRIBED(Board)

TEST(RemoteAvailabilityServiceTest, StopsTheStartOnlyWhereItIsForbidden) {
    LogLines log;
    std::string reported;
    auto check = [&] {
        reported.clear();
        RemoteAvailabilityService().InitializeService(
            Services::Container(), [&] { reported = "complete"; },
            [&](InitializationStatus status) { reported = ToText(status); });
        return reported;
    };
    EXPECT_EQ(check(), "complete");
    auto rules = std::make_shared<Rules>();
    Services::CreateServiceSingleton<IAbTestService, Rules>(rules);
    EXPECT_EQ(check(), "complete");
    rules->isReady = false;
    EXPECT_EQ(check(), "Warning");
    log.Take();

    rules->isReady = true;
    rules->data->IsApplicationEnabled = false;
    EXPECT_EQ(check(), "Failed");
    auto board = std::make_shared<Board>();
    Services::CreateServiceSingleton<ISystemPopupService, Board>(board);
    EXPECT_EQ(check(), "Failed");
    EXPECT_EQ(board->shown, "Error: Sorry, this game is unavailable in your country");
    EXPECT_EQ(log.Take(), (Lines{"e:Application is not allowed to run", "e:Application is not allowed to run"}));
}

TEST(RequiredAbDataStorageTest, ListsEachKnownClassOnce) {
    auto storage = Engine::Make<RequiredAbDataStorage>();
    const Engine::Type &first = Engine::TypeOf<RemoteAvailabilityAbTestData>(),
                       &second = Engine::TypeOf<SamplingAbTestData>();
    storage->RemoveTestData(first);
    for (const Engine::Type* type : {&first, &second, &first, &Engine::TypeOf<Engine::Object>()})
        storage->AddTestData(*type);
    EXPECT_EQ(storage->GetAllTestDataTypes(), (std::vector{&first, &second}));
    storage->RemoveTestData(first);
    EXPECT_EQ(storage->GetAllTestDataTypes(), std::vector{&second});
}

}
