#pragma once

#include <httplib.h>
#include <string>
#include <thread>

// A web server on this machine for one test. Add its answers through `->`, then call Start.
class LocalServer {
public:
    ~LocalServer() {
        server.stop();
        if (thread.joinable()) thread.join();
    }
    httplib::Server* operator->() { return &server; }
    void Start() {
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    std::string Address(const std::string& path = "") const {
        return "http://127.0.0.1:" + std::to_string(port) + path;
    }

private:
    httplib::Server server;
    std::thread thread;
    int port = 0;
};
