// Starts the very programs of this build, as players do, with a stand-in for the publisher's servers.
#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include "engine/core/JsonNode.h"
#include "engine/device/Files.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/engine/media/VideoFile.h"

namespace {

using std::string;
namespace Files = Engine::Files;

struct ProgramTest : testing::Test {
    ProgramTest() {
        auto answer = [this](const httplib::Request& request, httplib::Response& reply) {
            std::unique_lock guard(lock);
            asked += request.method + " " + request.target + " " + request.body + "\n";
            if (misbehave) {
                guard.unlock();
                return misbehave(reply);
            }
            auto found = answers.find(request.path);
            if (found == answers.end())
                reply.status = 404;
            else
                reply.set_content(found->second, "application/json");
        };
        server->new_task_queue = [] { return new httplib::ThreadPool(32); }; // some never get an answer
        server->Get(".*", answer);
        server->Post(".*", answer);
        server.Start();
    }
    ~ProgramTest() override { isOver = true; }

    // The addresses of the README, all on the stand-in.
    void Deploy(std::initializer_list<const char*> names = {"server.api", "geo.endpoint", "abtest.endpoint",
                    "consent.server", "crosspromo.server", "appsflyer.impression", "appsflyer.click"}) {
        Engine::JsonNode settings{Engine::JsonNode::Members{{"geo.key", "k"}, {"consent.app", "com.maker.game"},
            {"consent.key", "k"}, {"crosspromo.app", "facets"}, {"crosspromo.secret", "s"}, {"appsflyer.key", "k"},
            {"device.salt", "salt"}}};
        for (const char* name : names) settings[name] = address.value_or(server.Address()) + "/" + name;
        Files::WriteSafely(folder.Path() / "deployment.json", settings.Write());
    }
    void SetAnswer(const string& path, string answer) {
        std::lock_guard guard(lock);
        answers[path] = std::move(answer);
    }
    void SetRemoteValues(const string& values) {
        SetAnswer("/abtest.endpoint/android/razurodarorod.json", R"({"config":{"Version":"1","Data":)" + values + "}}");
    }

    pid_t Start(const string& program, std::vector<string> arguments = {}) {
        string path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / program,
               home = folder.Path().string();
        arguments.insert(arguments.begin(), path);
        std::vector<string> environment{"HOME=" + home, "XDG_DATA_HOME=" + home + "/data",
            "XDG_CONFIG_HOME=" + home + "/config", "XDG_CACHE_HOME=" + home + "/cache",
            "FACETS_DEPLOYMENT=" + home + "/deployment.json", "SDL_VIDEODRIVER=offscreen", "ALSOFT_DRIVERS=null",
            "TZ=America/New_York"}; // where nobody is asked for consent
        auto pointers = [](std::vector<string>& texts) {
            std::vector<char*> result;
            for (string& text : texts) result.push_back(text.data());
            result.push_back(nullptr);
            return result;
        };
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addopen(
            &actions, 1, (home + "/log").c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND, 0600);
        posix_spawn_file_actions_adddup2(&actions, 1, 2);
        pid_t process = 0;
        EXPECT_EQ(posix_spawn(&process, path.c_str(), &actions, nullptr, pointers(arguments).data(),
                      pointers(environment).data()),
            0);
        posix_spawn_file_actions_destroy(&actions);
        return process;
    }
    // What it has written. It must end well.
    string WaitForEnd(pid_t process) {
        int status = 0;
        waitpid(process, &status, 0);
        string log = Files::ReadText(folder.Path() / "log");
        EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << status << "\n" << log;
        return log;
    }
    string Play(const string& orders, std::vector<string> arguments = {"--speed", "2"}) {
        Files::WriteSafely(folder.Path() / "orders", orders);
        arguments.insert(arguments.end(), {"--scale", "0.25", (folder.Path() / "orders").string()});
        return WaitForEnd(Start("driver", arguments));
    }
    string Asked() {
        std::lock_guard guard(lock);
        return std::exchange(asked, {});
    }
    static bool Has(const string& text, const string& part) { return text.find(part) != string::npos; }

    TemporaryFolder folder;
    std::atomic<bool> isOver = false;
    std::function<void(httplib::Response&)> misbehave;
    std::map<string, string> answers{{"/geo.endpoint/geo", R"({"status":1,"place":{"address":{"country_code":"DE"}}})"},
        {"/server.api/v1/info/time", R"("2026-12-24T10:00:00.000Z")"}, {"/consent.server/api/user", R"({"id":"u7"})"},
        {"/crosspromo.server/api/promotions/v2/grouped", "{}"}};
    std::optional<string> address; // instead of the server's
    std::mutex lock;
    string asked;
    LocalServer server;
};

TEST_F(ProgramTest, EveryServiceStarts) {
    Deploy();
    SetRemoteValues("{}");
    string log = Play("until Gameplay 480\nwait 60\nlog\n"), all = Asked();
    EXPECT_FALSE(Has(log, "error:") || Has(log, "warning:") || Has(log, " is off")) << log;
    for (const char* address : {"GET /abtest.endpoint/android/razurodarorod.json", "GET /geo.endpoint/geo",
             "GET /server.api/v1/info/time?build=puzzle.pictures", "GET /crosspromo.server/api/promotions/v2/grouped?"})
        EXPECT_TRUE(Has(all, address)) << address << "\n" << all;
    EXPECT_FALSE(Has(all, "idValue=&")) << all;
    EXPECT_LT(log.find("event ab_test_join"), log.find("event session_start")) << log;

    // The device keeps its name.
    auto name = [](const string& text) {
        auto start = text.find("DeviceId=");
        return text.substr(start, text.find(' ', start) - start);
    };
    Play("until Gameplay 480\nwait 60\n");
    EXPECT_EQ(name(Asked()), name(all));
}

TEST_F(ProgramTest, StartsWithoutAnyAddress) {
    Files::WriteSafely(folder.Path() / "deployment.json", "{}");
    string log = Play("until Gameplay 480\n");
    EXPECT_FALSE(Has(log, "error:")) << log;
    EXPECT_TRUE(Has(log, "The service of remote values is off: its address isn't set.")) << log;
}

TEST_F(ProgramTest, SaysThatItIsBlocked) {
    Deploy();
    SetRemoteValues(R"({"IsApplicationEnabled":false})");
    string log = Play("until Popup 480\nwait 120\nlog\ntree\n");
    EXPECT_TRUE(Has(log, "\"Sorry, this game is unavailable in your country\"")) << log;
    EXPECT_FALSE(Has(log, "Gameplay:") || Has(log, "Gallery:")) << log;
}

struct ConsentTest : ProgramTest, testing::WithParamInterface<bool> {};

TEST_P(ConsentTest, ReachesEverybody) {
    Deploy();
    SetRemoteValues("{}");
    auto told = [](const string& log, bool isGiven) {
        string flag = isGiven ? "(true)" : "(false)";
        return Has(log, "ZkAppsFlyerSetUserConsent" + flag) && Has(log, "ZkMoPubSetUserConsent" + flag) &&
            Has(log, isGiven ? "Firebase collection on" : "Firebase collection off");
    };
    bool isGiven = GetParam();
    string log = Play(string("until Popup 480\npress ACCEPT\nuntil Popup 120\npress ") + (isGiven ? "ACCEPT" : "Deny") +
            "\nuntil Gameplay 480\nwait 120\nlog\n",
        {"--speed", "2", "--europe", "on"});
    EXPECT_TRUE(told(log, isGiven)) << log;
    EXPECT_FALSE(told(log, !isGiven)) << log;
    EXPECT_EQ(Has(log, "Firebase event"), isGiven) << log;
    string all = Asked();
    EXPECT_TRUE(Has(all, isGiven ? "\"targeting\":true" : "\"targeting\":false"));
    // Nothing that lasts leaves the game after a refusal.
    for (string name : {"idValue=", "DeviceId=", "\"idfa\":\"", "\"idfv\":\"", "\"deviceId\":\""})
        EXPECT_EQ(Has(all, name + "00000000-0000-0000-0000-000000000000"), !isGiven) << name << "\n" << all;
    if (!isGiven) return;

    // Withdrawn elsewhere, with the server's own page.
    SetAnswer("/consent.server/api/user/u7", R"({"targeting":false,"userStatus":"ACTIVE"})");
    log = Play("until Gameplay 480\nwait 60\nlog\n", {"--speed", "2", "--europe", "on"});
    EXPECT_TRUE(told(log, false)) << log;
}
INSTANTIATE_TEST_SUITE_P(Answers, ConsentTest, testing::Bool());

TEST_F(ProgramTest, WhoeverHasHadHisDataDeletedBeginsAnew) {
    Deploy({"consent.server"});
    const std::vector<string> europe{"--speed", "2", "--europe", "on"};
    const string consent = "until Popup 480\npress ACCEPT\nuntil Popup 120\npress ACCEPT\nuntil Gameplay 480\n";
    Play(consent, europe);
    // Later starts open in the gallery, for whoever has finished the first picture.
    Play("until Gameplay 480\nplace 100 8\nwait 900\n", {"--europe", "on"});
    SetAnswer("/consent.server/api/user/u7", R"({"userStatus":"DELETED"})");
    EXPECT_TRUE(Has(Play("until Popup 4800\nlog\n", europe), "Your data is being deleted."));
    EXPECT_TRUE(Has(Play("until Popup 4800\nlog\n", europe), "Your data has been deleted."));
    Asked();
    Play(consent, europe);
    EXPECT_FALSE(Has(Asked(), "u7"));
}

TEST_F(ProgramTest, APromotionIsSeenTappedAndCredited) {
    Deploy({"crosspromo.server", "appsflyer.impression", "appsflyer.click"});
    WriteVideo(folder.Path() / "film", std::vector<int>(20, 90), 320, 576);
    SetAnswer("/film", Files::ReadText(folder.Path() / "film"));
    SetAnswer("/crosspromo.server/api/promotions/v2/grouped",
        R"({"xPromo_Window":[{"AppName":"Fox","StoreId":"com.maker.fox","PromotionId":"1","Arts":[{"ContentType":"VIDEO","PortraitUrl":")" +
            server.Address("/film") + R"("}]}]})");
    // The first picture is soon complete, and then the gallery opens.
    string log = Play("until Gameplay 480\nplace 100 8\nwait 900\nback\nuntil PromotionCard 600\nwait 60\n"
                      "drag 900 1700 200 1700 10\nwait 90\ndrag 900 1700 200 1700 10\nwait 90\ntap Video\n"
                      "wait 120\nlog\n",
        {});
    string all = Asked();
    for (const char* link : {"GET /appsflyer.impression/com.maker.fox?", "GET /appsflyer.click/com.maker.fox?"})
        EXPECT_TRUE(Has(all, link)) << all << log;
    EXPECT_FALSE(Has(all, "advertising_id= ") || Has(all, "advertising_id=&")) << all;
    EXPECT_TRUE(Has(log, "event game_banner_click banner_name=CrossPromoIngame")) << log;

    // A start that opens in the gallery has the card too, and counts nothing while another one is looked at.
    Play("until PromotionCard 900\nwait 60\n", {});
    EXPECT_FALSE(Has(Asked(), "appsflyer.impression"));
}

TEST_F(ProgramTest, OneWindowHasAFolderAndACrashLeavesItFree) {
    Files::WriteSafely(folder.Path() / "deployment.json", "{}");
    auto isClaimed = [this] {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder.Path()))
            if (file.path().filename() == "log.txt") return true;
        return false;
    };
    pid_t first = Start("game");
    for (int i = 0; i < 500 && !isClaimed(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_EQ(WaitForEnd(Start("game")), "The game is open already.\n");
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    EXPECT_FALSE(Has(Play("wait 1\n"), "Another game"));
}

TEST_F(ProgramTest, EndsWellWhereverItIsLeft) {
    Deploy();
    SetRemoteValues("{}");
    for (const char* last : {"/abtest.endpoint", "/geo.endpoint", "/crosspromo.server"}) {
        Asked();
        pid_t process = Start("game");
        auto isAsked = [&] {
            std::lock_guard guard(lock);
            return Has(asked, last);
        };
        for (int i = 0; i < 3000 && !isAsked(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_TRUE(isAsked()) << last;
        kill(process, SIGTERM);
        EXPECT_FALSE(Has(WaitForEnd(process), "error:")) << last;
    }
}

TEST_F(ProgramTest, StartsWithoutTheManyLibrariesForFilms) {
    Deploy({"server.api"});
    pid_t process = Start("game");
    for (int i = 0; i < 3000 && Asked().empty(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    std::ifstream maps("/proc/" + std::to_string(process) + "/maps");
    string opened(std::istreambuf_iterator<char>(maps), {});
    EXPECT_TRUE(Has(opened, "libSDL2"));
    EXPECT_FALSE(Has(opened, "libavcodec"));
    kill(process, SIGTERM);
    WaitForEnd(process);
}

// Servers that do everything but answer.
struct BadServer {
    const char* name;
    std::function<void(httplib::Response&, const std::atomic<bool>& isOver)> answer;
};
void PrintTo(const BadServer& server, std::ostream* out) { *out << server.name; }

struct BadServerTest : ProgramTest, testing::WithParamInterface<BadServer> {};

// Three seconds for the remote values, one for the country, and a moment for everything else.
TEST_P(BadServerTest, TheGameIsThereWhenItsPatienceIsOver) {
    if (GetParam().answer)
        misbehave = [this](httplib::Response& reply) { GetParam().answer(reply, isOver); };
    else
        address = "http://127.0.0.1:9"; // nobody listens there
    Deploy();
    Play("until Gameplay 300\n");
}

void Wait(const std::atomic<bool>& isOver, int milliseconds) {
    for (int i = 0; i < milliseconds && !isOver; i += 10) std::this_thread::sleep_for(std::chrono::milliseconds(10));
}
// Pieces without end, each after a pause.
auto Pieces(std::size_t size, int pause) {
    return [=](httplib::Response& reply, const std::atomic<bool>& isOver) {
        reply.set_chunked_content_provider(
            "application/json", [=, &isOver, piece = string(size, ' ')](std::size_t, httplib::DataSink& sink) {
                Wait(isOver, pause);
                return !isOver && sink.write(piece.data(), piece.size());
            });
    };
}

INSTANTIATE_TEST_SUITE_P(Servers, BadServerTest,
    testing::Values(BadServer{"Unreachable", {}},
        BadServer{"Silent", [](httplib::Response&, const std::atomic<bool>& isOver) { Wait(isOver, 60000); }},
        BadServer{"Dripping", Pieces(1, 100)}, BadServer{"Endless", Pieces(1 << 20, 0)},
        BadServer{"Rubbish",
            [](httplib::Response& reply, const auto&) { reply.set_content("<html>\0{[", 9, "application/json"); }},
        BadServer{"Broken", [](httplib::Response& reply, const auto&) { reply.status = 500; }},
        BadServer{"Circular", [](httplib::Response& reply, const auto&) { reply.set_redirect("/again"); }}),
    [](const auto& info) { return string(info.param.name); });

}
