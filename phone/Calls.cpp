#include "phone/Calls.h"

#include <algorithm>
#include <mutex>

#include "engine/core/JsonNode.h"
#include "engine/core/Text.h"

namespace Phone::Calls {

namespace {

std::mutex lock;
std::vector<std::string> lines;

std::string ToText(const JavaValue& value) {
    struct Writer {
        std::string operator()(std::monostate) const { return "none"; }
        std::string operator()(bool flag) const { return flag ? "true" : "false"; }
        std::string operator()(std::int32_t number) const { return std::to_string(number); }
        std::string operator()(std::int64_t number) const { return std::to_string(number); }
        std::string operator()(float number) const { return Engine::Text::From(number); }
        std::string operator()(const std::string& text) const { return Engine::JsonNode(text).Write(); }
        std::string operator()(const Engine::Bytes& bytes) const { return std::to_string(bytes.size()) + " bytes"; }
        std::string operator()(const std::vector<std::int32_t>& numbers) const {
            std::string text = "[";
            for (auto number : numbers) text += (text.size() > 1 ? "," : "") + std::to_string(number);
            return text + "]";
        }
        std::string operator()(const std::vector<std::string>& texts) const {
            std::string text = "[";
            for (const auto& each : texts) text += (text.size() > 1 ? "," : "") + (*this)(each);
            return text + "]";
        }
        std::string operator()(const std::shared_ptr<JavaProxy>& proxy) const { return proxy ? "callback" : "none"; }
    };
    return std::visit(Writer(), value);
}

}

void Note(std::string line) {
    std::lock_guard guard(lock);
    lines.push_back(std::move(line));
    // A long game mustn't fill the memory with its own history.
    if (lines.size() > 20000) lines.erase(lines.begin(), lines.begin() + 10000);
}

void Note(const std::string&, const std::string& method, const JavaValues& arguments) {
    // Which argument of a method holds a key, and isn't written down.
    static const std::map<std::string, std::size_t> secrets{{"ZkAppsFlyerInit", 0}, {"ZkMoPubManagerInit", 3}};
    auto secret = secrets.find(method);
    std::string line = method + "(";
    for (std::size_t i = 0; i < arguments.size(); i++)
        line += (i ? ", " : "") + (secret != secrets.end() && secret->second == i ? "key" : ToText(arguments[i]));
    Note(line + ")");
}

std::vector<std::string> All() {
    std::lock_guard guard(lock);
    return lines;
}
std::vector<std::string> Take() {
    std::lock_guard guard(lock);
    return std::exchange(lines, {});
}
int Count(const std::string& start) {
    auto all = All();
    return static_cast<int>(
        std::count_if(all.begin(), all.end(), [&](const std::string& line) { return line.starts_with(start); }));
}

}
