#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Modules::Halvex::Http {

// Names with values, in the order in which they were first set. Headers are found whatever their case, parameters
// aren't.
class HttpTable {
public:
    explicit HttpTable(bool ignoresCase = true) : ignoresCase(ignoresCase) {}
    const std::string* Find(std::string_view name) const;
    void Set(std::string name, std::string value);
    void Remove(std::string_view name);
    bool IsEmpty() const { return entries.empty(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    bool IsSame(std::string_view a, std::string_view b) const;
    std::vector<std::pair<std::string, std::string>> entries;
    bool ignoresCase;
};

}
