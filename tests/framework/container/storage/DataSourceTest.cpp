#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/device/Files.h"
#include "framework/container/storage/DataSourceHub.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/container/storage/MemoryDisk.h"

using namespace Modules::Halvex;
using Engine::TypeOf;

namespace Archive {

struct Card : DataModel {
    std::string title = "new";
    int saves = 0, loads = 0;
    void OnBeforeSave() override { saves++; }
    void OnAfterLoad() override { loads++; }
    DESCRIBE(Card, (DataModel), title, saves)
};
DESCRIBED(Card)

struct Stubborn : DataSource {
    explicit Stubborn(std::string name) : DataSource(TypeOf<Card>(), std::move(name)) {}
    bool IsExists() const override { return false; }
    void Delete() override { throw std::runtime_error(Identifier()); }
    std::shared_ptr<DataModel> LoadDataModel() override { return {}; }
    bool SaveDataModel(const DataModel&) override { return false; }
};

struct DataSourceTest : testing::Test {
    TemporaryFolder folder;
    std::shared_ptr<IFileSystemStorage> disk = std::make_shared<CommonFileSystemStorage>();
    std::filesystem::path file = folder.Path() / "deep/Card.dat", backup = folder.Path() / "deep/Card_bak.dat";
    std::shared_ptr<FileSystemDataSource> Open(DataSourceBackupMode mode = DataSourceBackupMode::KeepPreviousCopy) {
        auto source = std::make_shared<FileSystemDataSource>(TypeOf<Card>(), "", file, disk,
            std::make_shared<Serialization::LibraryBsonSerializer>(), StorageScope::Undefined, mode);
        source->Load();
        return source;
    }
};

TEST_F(DataSourceTest, KeepsThePreviousCopyAndFallsBackToIt) {
    auto source = Open();
    EXPECT_EQ(source->Identifier(), "Card");
    EXPECT_FALSE(source->IsExists());
    auto card = source->Model<Card>();
    EXPECT_EQ(card->loads, 1);
    card->title = "first";
    EXPECT_TRUE(card->Save());
    EXPECT_FALSE(Engine::Files::Exists(backup));
    card->title = "second";
    EXPECT_TRUE(card->Save());
    EXPECT_FALSE(Engine::Files::Exists(source->GetAbsolutePath(DataSourceFileKind::Temp)));
    EXPECT_EQ(std::static_pointer_cast<Card>(source->Peek(DataSourceFileKind::Backup))->title, "first");

    // A damaged file doesn't take the good copy's place at the next save.
    Engine::Files::WriteSafely(file, "damaged");
    EXPECT_EQ(Open()->Model<Card>()->title, "first");
    card->title = "third";
    EXPECT_TRUE(card->Save());
    EXPECT_EQ(std::static_pointer_cast<Card>(source->Peek(DataSourceFileKind::Backup))->title, "first");
    EXPECT_EQ(Open()->Model<Card>()->title, "third");
    Engine::Files::Delete(file);
    EXPECT_TRUE(source->IsExists());
    source->Delete();
    EXPECT_FALSE(source->IsExists());
    source->Close(false);
    EXPECT_FALSE(card->Save());
    EXPECT_THROW(FileSystemDataSource(TypeOf<Card>(), "", " ", disk, nullptr, StorageScope::Local, {}),
        Engine::ArgumentNullError);
    EXPECT_THROW(FileSystemDataSource(TypeOf<Card>(), "", "../Card.dat", disk,
                     std::make_shared<Serialization::LibraryBsonSerializer>(), StorageScope::Local, {}),
        Engine::ArgumentError);
}

// Has its last word when it is saved for the first time.
struct Farewell : DataModel {
    std::string word = "none";
    int told = 0;
    void OnBeforeSave() override {
        told++;
        word = "bye";
        EXPECT_TRUE(Save());
        Close();
    }
    DESCRIBE(Farewell, (DataModel), word)
};
DESCRIBED(Farewell)

TEST_F(DataSourceTest, AModelMaySaveAndCloseItselfWhileItIsSaved) {
    auto source = std::make_shared<FileSystemDataSource>(TypeOf<Farewell>(), "", file, disk,
        std::make_shared<Serialization::LibraryBsonSerializer>(), StorageScope::Roaming,
        DataSourceBackupMode::Disabled);
    source->Load();
    auto model = source->Model<Farewell>();
    EXPECT_TRUE(source->Save());
    EXPECT_EQ(model->told, 1);
    EXPECT_FALSE(source->IsLoaded());
    source->Load();
    EXPECT_EQ(source->Model<Farewell>()->word, "bye");
}

TEST_F(DataSourceTest, AFileNeedsNoFolderInItsName) {
    std::filesystem::current_path(folder.Path());
    file = "Card.dat";
    auto card = Open()->Model<Card>();
    card->title = "here";
    EXPECT_TRUE(card->Save());
    EXPECT_TRUE(card->Save());
    EXPECT_TRUE(Engine::Files::Exists(folder.Path() / "Card_bak.dat"));
}

TEST_F(DataSourceTest, AModelKeepsItsSource) {
    auto card = Open()->Model<Card>();
    card->title = "alone";
    EXPECT_TRUE(card->Save());
    EXPECT_EQ(Open()->Model<Card>()->title, "alone");
    // "Start over" is an assignment, and a copy is nobody's yet.
    EXPECT_FALSE(Card(*card).Save());
    *card = Card();
    EXPECT_TRUE(card->Save());
    EXPECT_EQ(Open()->Model<Card>()->title, "new");
}

TEST(FileSystemStorageTest, AFailedSaveLeavesTheFileAsItWas) {
    MemoryDisk disk;
    auto write = [&](std::string text) { return disk.WriteKept("Card.dat", {}, {text.begin(), text.end()}); };
    EXPECT_TRUE(write("first"));
    disk.refusesToMove = "Card_tmp.dat";
    EXPECT_FALSE(write("second"));
    EXPECT_EQ(disk.files.at("Card.dat")->str(), "first");
    disk.refusesToMove.clear();
    EXPECT_TRUE(write("third"));
    EXPECT_EQ(disk.files.at("Card.dat")->str(), "third");
    EXPECT_EQ(disk.files.size(), 1u);
}

TEST(FileSystemStorageTest, AnotherFileSystemKeepsThePreviousCopyToo) {
    auto disk = std::make_shared<MemoryDisk>();
    auto open = [&] {
        auto source = std::make_shared<FileSystemDataSource>(TypeOf<Card>(), "", "Card.dat", disk,
            std::make_shared<Serialization::LibraryJsonSerializer>(), StorageScope::Local,
            DataSourceBackupMode::KeepPreviousCopy);
        source->Load();
        return source;
    };
    auto source = open();
    for (const char* title : {"first", "second"}) {
        source->Model<Card>()->title = title;
        EXPECT_TRUE(source->Save());
    }
    EXPECT_EQ(disk->files.size(), 2u);
    EXPECT_EQ(disk->files.at("local/Card_bak.dat")->str(), R"({"title":"first","saves":1})");
    disk->isFull = true;
    EXPECT_FALSE(source->Save());
    EXPECT_EQ(open()->Model<Card>()->title, "second");

    disk->isFull = false;
    disk->files.at("local/Card.dat")->str("{\"title\":\"sec");
    EXPECT_EQ(open()->Model<Card>()->title, "first");
    EXPECT_TRUE(source->Save());
    EXPECT_EQ(disk->files.at("local/Card_bak.dat")->str(), R"({"title":"first","saves":1})");
    source->Delete();
    EXPECT_FALSE(source->IsExists());
}

TEST_F(DataSourceTest, TextsUnderKeysReachTheDiskAtOnce) {
    auto source = IDataSourceFactory().CreateDefaultKeyValueDataSource(TypeOf<Card>(), "card");
    source->Load();
    source->Model<Card>()->title = "kept";
    EXPECT_TRUE(source->Save());
    Engine::Preferences::Reload();
    EXPECT_EQ(Engine::Preferences::GetText("card"), R"({"title":"kept","saves":1})");
    auto obstacle = folder.Path() / "preferences.json.new"; // a folder where the file is to be written
    Engine::Files::CreateFolder(obstacle);
    source->Model<Card>()->title = "lost";
    EXPECT_FALSE(source->Save());
    Engine::Files::DeleteFolder(obstacle);
    EXPECT_TRUE(source->Save());
}

TEST(KeyValueDataSourceTest, AStorageThatCantBeReadGivesAFreshModel) {
    struct TornBook : InMemoryKeyValueStorage {
        std::optional<std::string> TryGetValue(const std::string&) const override {
            throw Engine::InputOutputError("torn");
        }
    };
    auto source = std::make_shared<KeyValueDataSource>(TypeOf<Card>(), "", "card", std::make_shared<TornBook>(),
        std::make_shared<Serialization::LibraryJsonSerializer>());
    EXPECT_NO_THROW(source->Load());
    EXPECT_EQ(source->Model<Card>()->title, "new");
}

TEST(DataSourceHubTest, ASourceOfOneClassRefusesAnObjectOfAnother) {
    struct Misfiled : Stubborn {
        using Stubborn::Stubborn;
        std::shared_ptr<DataModel> LoadDataModel() override { return std::make_shared<Farewell>(); }
    };
    EXPECT_THROW(std::make_shared<Misfiled>("a")->Load(), Engine::InvalidCastError);
}

TEST(DataSourceHubTest, OneFailureDoesntStopTheOthers) {
    DataSourceHub hub;
    for (const char* name : {"a", "b"}) hub.Add(std::make_shared<Stubborn>(name));
    EXPECT_THROW(hub.Add(std::make_shared<Stubborn>("a")), Engine::DuplicateKeyError);
    try {
        hub.DeleteAll();
        ADD_FAILURE();
    } catch (const Engine::AggregateError& error) {
        EXPECT_EQ(error.Message(), "One or more exceptions occurred in method 'DeleteAll'.");
        EXPECT_EQ(error.Errors().size(), 2u);
    }
    EXPECT_THROW(hub.GetDataSource(TypeOf<DataModel>(), "a"), Engine::InvalidCastError);
    EXPECT_FALSE(hub.GetDataSource(TypeOf<Card>()));
}

}
