#include "framework/general/assets/GUIDMapper.h"

#include <fmt/format.h>
#include <map>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/WebRequest.h"
#include "framework/general/assets/PathUtils.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/serialization/JsonConvert.h"

namespace Modules::General::GUIDMapper {

static std::map<std::string, std::string> ReadMap() {
    std::string path = PathUtils::GetStreamingAssetsFile("guids", nullptr);
    float start = Engine::Time::Realtime();
    auto request = Engine::WebRequest::Get(path);
    request.Start();
    while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    if (request.IsNetworkError()) {
        Engine::Log::Error("GUIDMapper.Error can't find file : " + path);
        return {};
    }
    std::map<std::string, std::string> map;
    try {
        map = JsonConvert::DeserializeObject<std::map<std::string, std::string>>(request.Text());
    } catch (...) {
        Engine::Log::Error(
            "GUIDMapper.Error can't read file : " + path + ": " + Engine::DescribeError(std::current_exception()));
    }
    CustomDebug::Log("GUIDMapper.Parse by : " + fmt::format("{:.10f}", (Engine::Time::Realtime() - start) * 1000) +
        " milliseconds for " + std::to_string(map.size()));
    return map;
}

std::string GUIDToAssetPath(const std::string& guid) {
    static const std::map<std::string, std::string> guidMap = ReadMap();
    if (auto found = guidMap.find(guid); found != guidMap.end()) return found->second;
    CustomDebug::Log("GUIDMapper.Log can't find path for Guid : " + guid);
    return {};
}

}
