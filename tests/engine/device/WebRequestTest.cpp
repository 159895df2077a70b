#include "engine/device/WebRequest.h"

#include <gtest/gtest.h>

#include "engine/device/Files.h"
#include "engine/device/Reachability.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

WebRequest Finish(WebRequest request) {
    request.Start();
    for (int i = 0; i < 5000 && !request.IsDone(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(request.IsDone());
    return request;
}

TEST(WebRequestTest, SendsAndReceives) {
    LocalServer server;
    server->Post("/echo", [](const httplib::Request& request, httplib::Response& reply) {
        reply.set_header("ETag", "\"5\"");
        reply.set_content(
            request.body + request.get_header_value("X-Mark") + request.get_header_value("Content-Type"), "text/plain");
        EXPECT_FALSE(request.has_header("Expect"));
        reply.status = 503;
    });
    server.Start();
    WebRequest request = WebRequest::Post(server.Address("/echo"), {'a', 0, 'b'}, "application/x");
    request.SetHeader("x-mark", "old");
    request.SetHeader("X-Mark", "m");
    EXPECT_ANY_THROW(request.SetHeader("X-Bad", "a\r\nHost: b"));
    request = Finish(request);
    EXPECT_EQ(request.Status(), 503);
    EXPECT_FALSE(request.IsNetworkError());
    EXPECT_EQ(request.Text(), std::string("a\0bmapplication/x", 17));
    std::pair<std::string, std::string> tag{"ETag", "\"5\""};
    EXPECT_EQ(std::count(request.Headers().begin(), request.Headers().end(), tag), 1);
}

TEST(WebRequestTest, DownloadsOnlyGoodAnswers) {
    TemporaryFolder folder;
    LocalServer server;
    server->Get(
        "/good", [](const httplib::Request&, httplib::Response& reply) { reply.set_content("new", "text/plain"); });
    server.Start();
    auto file = folder.Path() / "file";
    Finish(WebRequest::Download(server.Address("/good"), file));
    EXPECT_EQ(Finish(WebRequest::Download(server.Address("/missing"), file)).Status(), 404);
    EXPECT_EQ(Files::ReadText(file), "new");
    EXPECT_EQ(Finish(WebRequest::Get(file)).Text(), "new");
    EXPECT_EQ(Finish(WebRequest::Get("file://" + file.string())).Status(), 200);
}

TEST(WebRequestTest, UnreachableServersAndMissingFilesAreNetworkErrors) {
    Reachability::Pretend(NetworkKind::None);
    for (const char* address :
        {"http://127.0.0.1:1/", "https://example.invalid/", "/no/such/file", "ftp://host/file"}) {
        WebRequest request = Finish(WebRequest::Get(address));
        EXPECT_LE(request.Status(), 0) << address;
        EXPECT_TRUE(request.IsNetworkError()) << address;
        EXPECT_FALSE(request.Error().empty()) << address;
    }
}

TEST(WebRequestTest, ServersThatMisbehaveEndAsNetworkErrors) {
    TemporaryFolder folder;
    LocalServer server;
    auto sendFor = [](std::chrono::milliseconds pause, std::size_t length) {
        return [=](const httplib::Request&, httplib::Response& reply) {
            reply.set_chunked_content_provider("text/plain", [=](std::size_t offset, httplib::DataSink& sink) {
                std::this_thread::sleep_for(pause);
                if (offset > 100 << 20) {
                    sink.done();
                    return true;
                }
                return sink.write(std::string(length, 'x').data(), length);
            });
        };
    };
    server->Get("/endless", sendFor(std::chrono::milliseconds(0), 1 << 16));
    server->Get("/dripping", sendFor(std::chrono::milliseconds(100), 1));
    server->Get("/circle", [](const httplib::Request&, httplib::Response& reply) { reply.set_redirect("/circle"); });
    server.Start();
    WebRequest::limits = {.secondsToConnect = 1, .secondsStill = 1, .bytesInMemory = 1 << 20, .bytesInFile = 1 << 20};
    for (const char* path : {"/endless", "/dripping", "/circle"})
        for (bool isDownload : {false, true}) {
            SCOPED_TRACE(path);
            auto file = folder.Path() / "file";
            WebRequest request = Finish(
                isDownload ? WebRequest::Download(server.Address(path), file) : WebRequest::Get(server.Address(path)));
            EXPECT_TRUE(request.IsNetworkError());
            EXPECT_TRUE(request.Body().empty());
            EXPECT_TRUE(Files::List(folder.Path()).empty());
        }
    EXPECT_TRUE(Finish(WebRequest::Get(server.Address("/a") + std::string("\0b", 2))).IsNetworkError());
    WebRequest::limits = {};
}

TEST(WebRequestTest, DownloadsToOnePathDontMeet) {
    TemporaryFolder folder;
    LocalServer server;
    server->Get("/.*", [](const httplib::Request& request, httplib::Response& reply) {
        reply.set_chunked_content_provider(
            "text/plain", [path = request.path](std::size_t offset, httplib::DataSink& sink) {
                std::this_thread::sleep_for(std::chrono::milliseconds(path == "/slow" ? 100 : 20));
                if (offset >= 4 * path.size()) {
                    sink.done();
                    return true;
                }
                return sink.write(path.data(), path.size());
            });
    });
    server.Start();
    auto file = folder.Path() / "file";
    WebRequest slow = WebRequest::Download(server.Address("/slow"), file),
               quick = WebRequest::Download(server.Address("/quick"), file);
    slow.Start();
    EXPECT_EQ(Finish(quick).Status(), 200);
    EXPECT_EQ(Files::ReadText(file), "/quick/quick/quick/quick");
    EXPECT_EQ(Finish(slow).Status(), 200);
    EXPECT_EQ(Files::ReadText(file), "/slow/slow/slow/slow");
    EXPECT_EQ(Files::List(folder.Path()).size(), 1u);
}

}
