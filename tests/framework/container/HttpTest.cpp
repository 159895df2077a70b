#include <gtest/gtest.h>

#include "engine/device/Files.h"
#include "engine/device/Reachability.h"
#include "engine/scene/Scene.h"
#include "framework/container/GeoService.h"
#include "framework/container/http/DownloadingQueue.h"
#include "framework/container/http/HttpPolicies.h"
#include "framework/general/storage/StatisticsManager.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Modules::Halvex::Http;
using Engine::Reachability::Pretend;

namespace {

template <class T> T Finish(Task<T> task) {
    for (int i = 0; i < 8000 && !task.IsDone(); i++) {
        Engine::Scene::Step(0.001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(task.IsDone());
    return task.Result();
}

struct HttpTest : testing::Test {
    LocalServer server;
    int asked = 0;
    HttpTest() {
        server->Get("/api/echo", [this](const httplib::Request& request, httplib::Response& reply) {
            asked++;
            reply.set_header("ETag", "\"tag\"");
            reply.set_content(request.target + "|" + request.get_header_value("Authorization") + "|" +
                    request.get_header_value("If-None-Match"),
                "text/plain");
        });
        server->Get("/api/busy",
            [this](const httplib::Request&, httplib::Response& reply) { reply.status = ++asked < 3 ? 503 : 200; });
        server->Get("/api/file", [this](const httplib::Request& request, httplib::Response& reply) {
            asked++;
            reply.set_header("ETag", "W/\"5\"");
            if (request.get_header_value("If-None-Match") == "\"5\"")
                reply.status = 304;
            else
                reply.set_content("content", "text/plain");
        });
        server.Start();
    }
};

TEST_F(HttpTest, BuildsAddressesAndKeepsTheLoginAtHome) {
    EngineHttpClient client(server.Address("/api//"));
    client.SetBasicAuthorizationToken("secret");
    auto request = client.Get("/echo?x=1");
    request->SetParameter("a b", "1&2")
        .SetParameter("n", 3)
        .SetParameter("N", 1'767'000'000'000)
        .SetParameter("a b", std::string("4\0?", 3))
        .IfNonMatch({});
    HttpResponse response = Finish(request->SendAsync());
    EXPECT_EQ(response.body, "/api/echo?x=1&a%20b=4%00%3F&n=3&N=1767000000000|Basic secret|\"\"");
    EXPECT_EQ(response.ETag(), "tag");
    // The condition belonged to that request; the login doesn't leave its server.
    EXPECT_EQ(Finish(client.Get("/echo")->SendAsync()).body, "/api/echo|Basic secret|");
    EngineHttpClient elsewhere("http://127.0.0.1:1");
    elsewhere.SetBasicAuthorizationToken("secret");
    EXPECT_EQ(Finish(elsewhere.Get(server.Address("/api/echo"))->SendAsync()).body, "/api/echo||");
    auto trusting = elsewhere.Get(server.Address("/api/echo"));
    EXPECT_EQ(Finish(trusting->UseAuthorizationHeader().SendAsync()).body, "/api/echo|Basic secret|");
    EXPECT_EQ(Finish(elsewhere.Get(server.Address("/api/echo"))->SendAsync()).body, "/api/echo||");
    // A login for another server goes there, and only there.
    auto known = elsewhere.Get(server.Address("/api/echo"));
    EXPECT_EQ(Finish(known->SetHeader("authorization", "Basic theirs").SendAsync()).body, "/api/echo|Basic theirs|");
    EXPECT_EQ(elsewhere.GetHeader("Authorization"), "Basic secret");
    // What is set last counts.
    EXPECT_EQ(request->UseAuthorizationHeader().SetHeader("Authorization", "Basic new").GetHeader("Authorization"),
        "Basic new");
}

TEST_F(HttpTest, RetriesServerErrorsOnly) {
    EngineHttpClient client(server.Address("/api"));
    auto repeater = std::make_shared<IncrementalRepeater>(client.Get("/busy"));
    repeater->baseDelay = 20;
    EXPECT_EQ(Finish(repeater->SendAsync()).responseCode, 200);
    EXPECT_EQ(asked, 3);
    asked = 0;
    auto uniform = std::make_shared<UniformRepeater>(client.Get("/busy"));
    uniform->delay = 20;
    EXPECT_EQ(Finish(uniform->SendAsync()).responseCode, 503);
    EXPECT_EQ(asked, 2);
    EngineHttpClient nobody("http://127.0.0.1:1");
    EXPECT_LE(Finish(std::make_shared<UniformRepeater>(nobody.Get("/x"))->SendAsync()).responseCode, 0);
    Engine::CancellationSource cancelled;
    cancelled.Cancel();
    EXPECT_THROW(Finish(client.Get("/busy")->SendAsync(cancelled.Token())), Engine::CancelledError);
}

TEST_F(HttpTest, WaitsForTheNetwork) {
    Pretend(Engine::NetworkKind::None);
    EngineHttpClient client(server.Address("/api"));
    auto waiting = std::make_shared<InternetReachabilityWaiter>(client.Get("/echo"))->SendAsync();
    EXPECT_EQ(asked, 0);
    Pretend(Engine::NetworkKind::Carrier);
    EXPECT_EQ(Finish(waiting).responseCode, 200);
}

TEST_F(HttpTest, DownloadsInOrderAndRevalidates) {
    TemporaryFolder folder;
    DownloadingQueue queue(std::make_shared<EngineHttpClient>(server.Address("/api")));
    Engine::CancellationSource cancellation;
    auto fresh = std::make_shared<DownloadFileRequest>("/file", folder.Path() / "a");
    auto known = std::make_shared<DownloadFileRequest>("/file", folder.Path() / "b", "5");
    auto dropped =
        std::make_shared<DownloadFileRequest>("/file", folder.Path() / "c", std::nullopt, cancellation.Token());
    for (const auto& request : {fresh, known, dropped}) queue.Enqueue(request);
    cancellation.Cancel();
    EXPECT_TRUE(queue.InProgress());
    EXPECT_EQ(Finish(fresh->GetTask()).eTag, "5");
    EXPECT_EQ(Engine::Files::ReadText(folder.Path() / "a"), "content");
    DownloadFileResponse unchanged = Finish(known->GetTask());
    EXPECT_EQ(unchanged.responseCode, 304);
    EXPECT_FALSE(unchanged.path);
    EXPECT_FALSE(Engine::Files::Exists(folder.Path() / "b"));
    EXPECT_EQ(dropped->GetTask().Status(), Engine::TaskStatus::Cancelled);
    for (int i = 0; i < 8000 && queue.InProgress(); i++) {
        Engine::Scene::Step(0.001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_FALSE(queue.InProgress());
}

TEST_F(HttpTest, ACancelledDownloadLeavesNoFileHoweverFarItHasCome) {
    TemporaryFolder folder;
    EngineHttpClient client(server.Address("/api"));
    for (int pause : {0, 1, 3, 60}) {
        auto file = folder.Path() / std::to_string(pause);
        Engine::CancellationSource cancellation;
        Task<HttpResponse> download = client.DownloadFile("/file", file)->SendAsync(cancellation.Token());
        std::this_thread::sleep_for(std::chrono::milliseconds(pause));
        cancellation.Cancel();
        EXPECT_THROW(Finish(download), Engine::CancelledError);
        while (Engine::WebRequest::Running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_FALSE(Engine::Files::Exists(file)) << pause;
    }
    // What was there before isn't the download's, as long as the server has only been busy.
    asked = 0;
    Engine::Files::WriteSafely(folder.Path() / "old", "old");
    Engine::CancellationSource cancellation;
    auto request = client.DownloadFile("/busy", folder.Path() / "old");
    Task<HttpResponse> download = request->SendAsync(cancellation.Token());
    cancellation.Cancel();
    EXPECT_THROW(Finish(download), Engine::CancelledError);
    EXPECT_EQ(Engine::Files::ReadText(folder.Path() / "old"), "old");
}

TEST_F(HttpTest, WhatIsAskedForAtTheEndOfAQueueIsCancelledToo) {
    DownloadingQueue queue(std::make_shared<EngineHttpClient>(server.Address("/api")));
    Engine::CancellationSource cancellation;
    cancellation.Cancel();
    queue.SetExecutionCancellationToken(cancellation.Token());
    auto first = std::make_shared<DownloadFileRequest>("/file", "a"),
         second = std::make_shared<DownloadFileRequest>("/file", "b");
    first->GetTask().OnMain([&](const auto&) { queue.Enqueue(second); });
    queue.Enqueue(first);
    EXPECT_EQ(second->GetTask().Status(), Engine::TaskStatus::Cancelled);
    EXPECT_FALSE(queue.InProgress());
}

TEST(GeoServiceTest, KeepsTheCountryAndAnswersInTimeWhenNobodyDoes) {
    TemporaryFolder folder;
    LocalServer server;
    std::string login;
    server->Get("/api/geo", [&](const httplib::Request& request, httplib::Response& reply) {
        login = request.get_header_value("Authorization");
        reply.set_content(R"({"status":1,"place":{"address":{"country_code":"de"}}})", "application/json");
    });
    server->Get("/slow/geo",
        [&](const httplib::Request&, httplib::Response&) { std::this_thread::sleep_for(std::chrono::seconds(2)); });
    server->Get("/deep/geo", [&](const httplib::Request&, httplib::Response& reply) {
        reply.set_content(std::string(600, '['), "application/json");
    });
    server.Start();
    Pretend(Engine::NetworkKind::LocalNetwork);
    auto statistics = std::make_shared<Modules::General::StatisticsManager>();
    auto ask = [&](const std::string& endpoint, float step) {
        setenv("FACETS_GEO_ENDPOINT", endpoint.c_str(), 1);
        setenv("FACETS_GEO_KEY", "key", 1);
        Modules::Halvex::GeoService service;
        int answers = 0;
        bool isKnown = false;
        service.Initialize(statistics, [&](bool value) {
            answers++;
            isKnown = value;
        });
        for (int i = 0; i < 3000 && !answers; i++) {
            Engine::Scene::Step(step);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(answers, 1);
        return isKnown;
    };
    EXPECT_FALSE(ask("http://example.com/api", 0));
    EXPECT_FALSE(ask(server.Address("/slow"), 0.1f));
    EXPECT_TRUE(ask(server.Address("/deep"), 0.001f)); // heard, though it says nothing
    EXPECT_EQ(statistics->CountryCode(), "");
    EXPECT_TRUE(ask(server.Address("/api"), 0.001f));
    EXPECT_EQ(login, "Basic key");
    EXPECT_EQ(statistics->CountryCode(), "de");
}

}
