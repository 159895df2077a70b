#include "platform/device/CheckServerTimeService.h"

#include "engine/device/Application.h"
#include "engine/device/Reachability.h"
#include "engine/scene/Lifecycle.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/framework/general/LogLines.h"
#include "tests/platform/device/Frames.h"
#include "tests/platform/device/Phone.h"

using namespace Modules::General;
using Engine::DateTime;
using Engine::TimeSpan;

namespace {

class CheckServerTimeServiceTest : public PhoneTest {
protected:
    CheckServerTimeServiceTest() {
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        DateTime::SetClock([this] { return clock; });
        server->Get("/v1/info/time", [this](const httplib::Request& request, httplib::Response& reply) {
            build = request.get_param_value("build");
            reply.set_content(answer, "application/json");
            asked++;
        });
        server.Start();
        setenv("FACETS_SERVER_API", server.Address().c_str(), 1);
    }
    ~CheckServerTimeServiceTest() override { DateTime::SetClock({}); }

    // Until the server has been asked so often and its answer has been read.
    void WaitForCheck(int number) {
        Frames::PlayUntil([&] { return asked >= number; });
        for (int i = 0; i < 30; i++) Frames::Play();
        EXPECT_EQ(asked, number);
    }

    std::string answer = "\"2021-03-04T05:06:07.089Z\"", build;
    std::atomic<int> asked = 0;
    DateTime clock{2021, 3, 5, 5, 6, 7, 89, Engine::DateTimeKind::Utc},
        real{2021, 3, 4, 5, 6, 7, 89, Engine::DateTimeKind::Utc};
    LocalServer server; // ends first, before what its answers use
};

TEST_F(CheckServerTimeServiceTest, TheServerPutsTheClockRight) {
    LogLines log;
    CheckServerTimeService service;
    bool isComplete = false;
    service.InitializeService(Services::Container(), [&] { isComplete = true; }, {});
    EXPECT_TRUE(isComplete);
    EXPECT_EQ(service.RealUtcTime(), clock);
    WaitForCheck(1);
    EXPECT_EQ(build, "puzzle.pictures1.0.0");
    EXPECT_EQ(service.RealUtcTime(), real);
    EXPECT_EQ(CustomPreferences::GetDateTime("last_real_utc_time"), real);

    // The player turns the clock back and restarts without a network.
    clock = clock - TimeSpan::FromDays(9);
    EXPECT_EQ(service.CheckedDate(), real);
    EXPECT_EQ(CheckServerTimeService().CheckedDate(), real);

    // Coming back to the foreground asks again; so does the network, but not its loss.
    answer = "";
    Engine::Lifecycle::GoToBackground();
    Engine::Lifecycle::Return();
    WaitForCheck(2);
    EXPECT_EQ(log.Take(), (Lines{"e:Check time: Data cannot be handled"}));
    answer = "\"yesterday\"";
    Engine::Reachability::Pretend(Engine::NetworkKind::None);
    for (int i = 0; i < 3; i++) Frames::Play();
    Engine::Reachability::Pretend(Engine::NetworkKind::Carrier);
    Phone::Plugin::Flush();
    WaitForCheck(3);
    EXPECT_EQ(log.Take(), (Lines{"e:Check time: 'yesterday' is no server time."}));
    EXPECT_EQ(service.RealUtcTime(), real - TimeSpan::FromDays(9));
    answer = "\"2021-03-04T05:06:08.089Z\"";
    Engine::Lifecycle::GoToBackground();
    Engine::Lifecycle::Return();
    WaitForCheck(4);
    EXPECT_EQ(service.RealUtcTime(), real + TimeSpan::FromSeconds(1));
}

}
