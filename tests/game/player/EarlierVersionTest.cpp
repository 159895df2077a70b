#include <gtest/gtest.h>

#include "engine/device/Files.h"
#include "framework/container/storage/DataSource.h"
#include "framework/foundation/Storages.h"
#include "game/pictures/Artwork.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace Harbour {

struct Logbook : ::Halvex::IStorageFileData, Modules::Halvex::DataModel {
    std::string text;
    int pages = 0;
    std::vector<float> tides;
    void ResetToDefault() override {}
    DESCRIBE(Logbook, (::Halvex::IStorageFileData, Modules::Halvex::DataModel), text, pages, tides)
};
DESCRIBED(Logbook)

// The files in tests/samples/1.0 were written by version 1.0: the first picture was finished, three pieces of the fox
// lay in their places.
TEST(EarlierVersionTest, WhatItKeptIsRead) {
    TemporaryFolder folder;
    for (const auto& file : Files::List("tests/samples/1.0")) Files::Copy(file, folder.Path() / file.filename());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("hints_count"), 3);
    EXPECT_EQ(Preferences::GetFloat("minutes_in_game"), 50.166073f);
    EXPECT_EQ(Preferences::GetText("SetPuzzleArtOfTheWeek"), "Camper");

    auto& store = GameFramework::Core::StorageManager::Instance();
    store.Load();
    auto fox = Game::Artwork("Fox").GetValue<Game::SerializedStateData>();
    ASSERT_TRUE(fox);
    EXPECT_EQ(std::count(fox->Progress.begin(), fox->Progress.end(), 1), 3);
    EXPECT_TRUE(store.Save());
    store.Load();
    EXPECT_EQ(Game::Artwork("Fox").GetValue<Game::SerializedStateData>()->Progress, fox->Progress);

    ::Halvex::PlatformFileSystemStorageFileDefinition diary((folder.Path() / "diary").string(), TypeOf<Logbook>(),
        ::Halvex::FileSystemStorageScope::None, ::Halvex::BackupMode::KeepPreviousCopy);
    auto low = std::dynamic_pointer_cast<Logbook>(::Halvex::PlatformFileSystemStorage().Load(diary));
    ASSERT_TRUE(low);
    EXPECT_EQ(low->text + std::to_string(low->pages), "Low tide4");
    EXPECT_EQ(low->tides, (std::vector{1.5f, -2.0f}));

    using namespace Modules::Halvex;
    auto source = std::make_shared<FileSystemDataSource>(TypeOf<Logbook>(), "", folder.Path() / "Diary.dat",
        std::make_shared<CommonFileSystemStorage>(), std::make_shared<Serialization::LibraryBsonSerializer>(),
        StorageScope::Undefined, DataSourceBackupMode::KeepPreviousCopy);
    source->Load();
    EXPECT_EQ(source->Model<Logbook>()->text, "High tide");
}

}
