#include "framework/general/helpers/CSVReader.h"

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/device/Files.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::General::CSVReader {

using Engine::Text::Replace;

std::vector<std::string> SplitCsvGridByRows(std::string_view csvText) {
    std::vector<std::string> rows = Engine::Text::Split(csvText, '\n');
    std::erase_if(rows, [](const std::string& row) { return row.find(COMMENT_KEY) != std::string::npos; });
    return rows;
}

std::vector<std::string> SplitCsvLine(std::string line) {
    line = Replace(std::move(line), "\"\"", "\"");
    std::vector<std::string> cells;
    std::size_t start = 0;
    for (std::size_t i = 0; i + 1 < line.size(); i++) {
        if (line[i] != ',' || (i > 0 && line[i - 1] == '"')) continue;
        cells.push_back(line.substr(start, i - start));
        start = i + 1;
    }
    if (start < line.size()) cells.push_back(line.substr(start));
    for (std::string& cell : cells) cell = Replace(std::move(cell), "\",\"", ",");
    return cells;
}

Grid SplitCsvGrid(std::string_view csvText) {
    std::vector<std::string> rows = SplitCsvGridByRows(csvText);
    Grid grid(1, std::vector<std::optional<std::string>>(rows.size() + 1));
    for (std::size_t row = 0; row < rows.size(); row++) {
        std::vector<std::string> cells = SplitCsvLine(std::move(rows[row]));
        if (grid.size() <= cells.size())
            grid.resize(cells.size() + 1, std::vector<std::optional<std::string>>(rows.size() + 1));
        for (std::size_t column = 0; column < cells.size(); column++) grid[column][row] = std::move(cells[column]);
    }
    return grid;
}

void DebugOutputGrid(const Grid& grid) {
    if (grid.empty() || !CustomDebug::Enable()) return;
    for (std::size_t row = 0; row + 1 < grid[0].size(); row++) {
        if (grid[0][row].value_or("").empty()) continue;
        std::string line;
        for (std::size_t column = 0; column + 1 < grid.size(); column++) line += grid[column][row].value_or("") + ", ";
        CustomDebug::Log(line);
    }
}

std::string GetJsonStringWithCsvFormat(std::string_view text) {
    std::string json = Replace(std::string(text), "\n", " "); // JSON has them between its parts only
    std::string cell = Replace(Replace(json, "\"", "\"\""), ",", "\",\"");
    // An empty text between two commas would lose a quote, unless theirs are doubled too.
    return SplitCsvLine(cell) == std::vector{json} ? cell : Replace(Replace(json, ",", "\",\""), "\"", "\"\"");
}

void SaveCSV(const std::vector<std::pair<std::string, std::string>>& keysData, const std::filesystem::path& path) {
    std::string text;
    for (const auto& [key, value] : keysData) text += key + "," + value + "\n";
    Engine::Files::WriteSafely(path, text);
}

void SaveLineToCSV(const std::string& key, const std::string& value, const std::string& fileName) {
    if (fileName.empty() || fileName.find_first_of("/\\") != std::string::npos)
        throw Engine::ArgumentError("'" + fileName + "' is no plain file name.", "fileName");
    Engine::Files::Append("Assets/Resources/Texts/" + fileName + ".csv", key + "," + value + "\n");
}

}
