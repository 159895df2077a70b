#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Tables of texts, a row a line. Quotes around a cell don't protect its commas: a comma that belongs to a cell is
// written as "," with its quotes, and a quote as two of them.
namespace Modules::General::CSVReader {

// A row with this anywhere in it is no part of the table.
inline constexpr std::string_view COMMENT_KEY = "[@comment]";

std::vector<std::string> SplitCsvGridByRows(std::string_view csvText);
// A comma at the very end stays in the last cell.
std::vector<std::string> SplitCsvLine(std::string line);

// Cells by column, then row; absent where a row is shorter. The last column and the last row are always empty.
using Grid = std::vector<std::vector<std::optional<std::string>>>;
Grid SplitCsvGrid(std::string_view csvText);
void DebugOutputGrid(const Grid& grid);

// Makes JSON fit into one cell.
std::string GetJsonStringWithCsvFormat(std::string_view json);
// Writes a table of keys and values, which must fit into their cells as they are.
void SaveCSV(const std::vector<std::pair<std::string, std::string>>& keysData, const std::filesystem::path& path);
// Adds a row to a table of the game's texts. The name is a plain one, without folders and ending.
void SaveLineToCSV(const std::string& key, const std::string& value, const std::string& fileName);

}
