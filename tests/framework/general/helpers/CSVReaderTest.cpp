#include "framework/general/helpers/CSVReader.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/JsonNode.h"
#include "engine/device/Files.h"
#include "framework/general/settings/BuildInfo.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;

namespace {

TEST(CSVReaderTest, RowsBecomeCells) {
    const std::pair<const char*, Lines> rows[] = {
        {"", {}},
        {"a,b", {"a", "b"}},
        {"a,b,", {"a", "b,"}},
        {"a,,b", {"a", "", "b"}},
        {",b", {"", "b"}},
        {R"(a,"x,y",b)", {"a", "\"x", "y\",b"}},
        {R"(a,x","y,b)", {"a", "x,y", "b"}},
        {R"(say ""hi"",b)", {"say \"hi\",b"}},
    };
    for (const auto& [row, cells] : rows) EXPECT_EQ(CSVReader::SplitCsvLine(row), cells) << row;

    EXPECT_EQ(CSVReader::GetJsonStringWithCsvFormat(R"({"a":1,"b":2})"), R"({""a"":1","""b"":2})");
    for (std::string json : {R"({"a":[1,"b"],"c":"d,e"})", R"(["a","","b"])", R"(["","",""])", R"([",",",,","\",\""])"})
        EXPECT_EQ(CSVReader::SplitCsvLine("key," + CSVReader::GetJsonStringWithCsvFormat(json)), (Lines{"key", json}));
    // A line feed between two members would end the table's row.
    std::string indented = Engine::JsonNode::Parse(R"({"a":[1,"b"],"c":"d,e"})").Write(true);
    EXPECT_EQ(CSVReader::SplitCsvGridByRows("key," + CSVReader::GetJsonStringWithCsvFormat(indented)).size(), 1u);
}

TEST(CSVReaderTest, TablesBecomeGridsWithAnEmptyEdge) {
    LogLines log;
    CSVReader::Grid grid = CSVReader::SplitCsvGrid("a,b\nnow [@comment],x,y,z\nc\n");
    ASSERT_EQ(grid.size(), 3u);
    for (const auto& column : grid) EXPECT_EQ(column.size(), 4u);
    EXPECT_EQ(grid[1][0], "b");
    EXPECT_EQ(grid[0][1], "c");
    EXPECT_EQ(grid[1][1], std::nullopt);
    CSVReader::DebugOutputGrid(grid);
    EXPECT_EQ(log.Take(), (Lines{"i:a, b, ", "i:c, , "}));
}

TEST(CSVReaderTest, WritesTables) {
    TemporaryFolder folder;
    std::filesystem::current_path(folder.Path());
    CSVReader::SaveCSV({{"z", "1"}, {"a", "two, three"}}, "table.csv");
    EXPECT_EQ(Engine::Files::ReadText("table.csv"), "z,1\na,two, three\n");
    EXPECT_THROW(CSVReader::SaveLineToCSV("a", "b", "words"), Engine::FileNotFoundError);
    Engine::Files::CreateFolder("Assets/Resources/Texts");
    CSVReader::SaveLineToCSV("a", "b", "words");
    CSVReader::SaveLineToCSV("c", "d", "words");
    EXPECT_EQ(Engine::Files::ReadText("Assets/Resources/Texts/words.csv"), "a,b\nc,d\n");
    for (const char* name : {"../words", "/words", ""})
        EXPECT_THROW(CSVReader::SaveLineToCSV("a", "b", name), Engine::ArgumentError) << name;
}

TEST(BuildInfoTest, ReadsWhatTheBuildServerWrote) {
    TemporaryFolder folder;
    Engine::Files::CreateFolder(folder.Path() / "Resources");
    Engine::Files::WriteSafely(
        folder.Path() / "Resources/jenkins_build_info.txt", R"({"BuildNumber":"17","Mood":"good"})");
    Engine::Application::SetAssetsFolder(folder.Path());
    EXPECT_EQ(BuildInfo::GetInfoByKey(BuildInfo::BuildNumberKey), "17");
    EXPECT_EQ(BuildInfo::GetInfoByKey("Mood"), "good");
    EXPECT_EQ(BuildInfo::GetInfoByKey(BuildInfo::BranchKey), "");
}

}
