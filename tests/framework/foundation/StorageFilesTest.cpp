#include "framework/foundation/StorageFiles.h"

#include <gtest/gtest.h>

#include "engine/core/Bson.h"
#include "engine/device/Files.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/HalvexHostBuilder.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/container/storage/MemoryDisk.h"
#include "tests/framework/general/LogLines.h"

using namespace Halvex;

namespace {

struct Album : IStorageFileData {
    int pages = 0;
    Engine::Color cover = Engine::Color::White;
    void ResetToDefault() override { pages = 10; }
    DESCRIBE(Album, IStorageFileData, pages, cover)
};
DESCRIBED(Album)

struct Notebook : StorageFileSingleton<Notebook> {
    std::string text;
    void ResetToDefault() override { text = "empty"; }
    DESCRIBE(Notebook, StorageFileSingleton<Notebook>, text)
};
DESCRIBED(Notebook)

class StorageFilesTest : public testing::Test {
protected:
    StorageFilesTest() { HalvexFoundation::CreateHost()->BuildAndRun(); }
    ~StorageFilesTest() override { Engine::Scene::Clear(); }
    int PagesIn(FileReplicaType replica) {
        auto album = std::dynamic_pointer_cast<Album>(storage.Load(definition, replica));
        return album ? album->pages : -1;
    }
    bool Save(int pages) {
        Album album;
        album.pages = pages;
        return storage.Save(definition, album);
    }

    TemporaryFolder folder;
    PlatformFileSystemStorage storage;
    PlatformFileSystemStorageFileDefinition definition{
        "album.dat", Engine::TypeOf<Album>(), FileSystemStorageScope::Internal, BackupMode::KeepPreviousCopy};
};

TEST_F(StorageFilesTest, APreviousCopyIsKeptUnlessItIsDamaged) {
    EXPECT_FALSE(storage.Load(definition));
    for (int pages : {1, 2, 3}) EXPECT_TRUE(Save(pages));
    EXPECT_EQ(PagesIn(FileReplicaType::Current), 3);
    EXPECT_EQ(PagesIn(FileReplicaType::Backup), 2);
    EXPECT_FALSE(Engine::Files::Exists(folder.Path() / "album_tmp.bson"));

    Engine::Files::WriteSafely(folder.Path() / "album.bson", "half a fi");
    EXPECT_EQ(std::dynamic_pointer_cast<Album>(storage.Load(definition))->pages, 2);
    EXPECT_TRUE(Save(4));
    EXPECT_EQ(PagesIn(FileReplicaType::Current), 4);
    EXPECT_EQ(PagesIn(FileReplicaType::Backup), 2);

    Engine::Files::Delete(folder.Path() / "album.bson");
    EXPECT_TRUE(storage.Exists(definition));
    EXPECT_TRUE(storage.Delete(definition));
    EXPECT_FALSE(storage.Exists(definition));
    definition.Path = "missing/album";
    EXPECT_FALSE(Save(5));
}

TEST_F(StorageFilesTest, AnotherFileSystemCanBePutBelow) {
    auto disk = std::make_shared<MemoryDisk>();
    storage = PlatformFileSystemStorage(disk);
    for (int pages : {1, 2}) EXPECT_TRUE(Save(pages));
    EXPECT_EQ(PagesIn(FileReplicaType::Current), 2);
    EXPECT_EQ(PagesIn(FileReplicaType::Backup), 1);
    EXPECT_FALSE(Engine::Files::Exists(folder.Path() / "album.bson"));
    disk->files.at(folder.Path() / "album.bson")->str("half a fi");
    EXPECT_EQ(std::dynamic_pointer_cast<Album>(storage.Load(definition))->pages, 1);
    EXPECT_TRUE(storage.Delete(definition));
    EXPECT_FALSE(storage.Exists(definition));
    storage = PlatformFileSystemStorage(nullptr); // as on a device without its card
    EXPECT_FALSE(Save(3) || storage.Load(definition) || storage.Exists(definition) || storage.Delete(definition));
}

TEST_F(StorageFilesTest, ARefusedSaveDoesntComeLater) {
    EXPECT_TRUE(Save(7));
    auto saved = storage.GetPath(definition);
    definition.Path = "albums/summer";
    EXPECT_FALSE(Save(1)); // its folder is missing
    CommonFileSystemDataProvider files;
    files.CreateDirectory(folder.Path() / "albums");
    files.CopyFile(saved, storage.GetPath(definition));
    EXPECT_EQ(PagesIn(FileReplicaType::Current), 7);
    EXPECT_EQ(std::dynamic_pointer_cast<Album>(storage.Load(definition))->pages, 7);
}

TEST_F(StorageFilesTest, ObjectsAreWrittenAsWhatTheyAre) {
    Notebook notebook;
    notebook.text = "fox";
    EXPECT_TRUE(storage.Save(definition, notebook));
    EXPECT_EQ(Engine::Bson::Read(Engine::Files::Read(folder.Path() / "album.bson")).Write(),
        R"({"storageFileVersion":"default","text":"fox"})");
    struct : Notebook {
    } unknown;
    EXPECT_FALSE(storage.Save(definition, unknown));
}

TEST_F(StorageFilesTest, ObjectsUnderKeysComeBackWhole) {
    auto& storages = StoragesManager::Instance();
    Album album;
    album.pages = 7;
    album.cover = {0.25f, 0.5f, 1, 0.75f};
    PreferencesStorageFileDefinition inPreferences("album", Engine::TypeOf<Album>());
    InMemoryKeyValueStorageFileDefinition inMemory("album", Engine::TypeOf<Album>());
    for (const IStorageFileDefinition* place :
        {static_cast<IStorageFileDefinition*>(&inPreferences), static_cast<IStorageFileDefinition*>(&inMemory)}) {
        EXPECT_FALSE(storages.FileExists(*place));
        EXPECT_TRUE(storages.SaveFile(*place, album));
        auto loaded = storages.LoadFile<Album>(*place);
        EXPECT_THROW(storages.LoadFile<Notebook>(*place), Engine::InvalidCastError);
        ASSERT_TRUE(loaded);
        EXPECT_EQ(loaded->pages, 7);
        EXPECT_EQ(loaded->cover, album.cover);
        EXPECT_TRUE(storages.DeleteFile(*place));
        LogLines log;
        EXPECT_FALSE(storages.LoadFile(*place));
        EXPECT_EQ(log.Take(), place == &inMemory ? Lines{"e:Failed to get data by key album"} : Lines());
    }
    EXPECT_EQ(Engine::Preferences::GetText("album"), "");
}

struct Labelled {
    virtual ~Labelled() = default;
    std::string label;
    DESCRIBE(Labelled, (), label)
};
DESCRIBED(Labelled)
template <class T> struct Crate : Labelled, IStorageFileData {
    T content{};
    void ResetToDefault() override {}
    DESCRIBE_GENERIC(Crate, (Labelled, IStorageFileData), content)
};

// The storage's interface isn't where the object begins.
TEST_F(StorageFilesTest, AGenericRecordMayHaveOtherBasesToo) {
    Crate<int> apples;
    apples.label = "apples";
    apples.content = 7;
    PlatformFileSystemStorageFileDefinition inFile(
        "crate", Engine::TypeOf<Crate<int>>(), FileSystemStorageScope::Internal, BackupMode::Disabled);
    InMemoryKeyValueStorageFileDefinition inMemory("crate", Engine::TypeOf<Crate<int>>());
    for (const IStorageFileDefinition* place :
        {static_cast<IStorageFileDefinition*>(&inFile), static_cast<IStorageFileDefinition*>(&inMemory)}) {
        EXPECT_TRUE(StoragesManager::Instance().SaveFile(*place, apples));
        auto loaded = StoragesManager::Instance().LoadFile<Crate<int>>(*place);
        ASSERT_TRUE(loaded);
        EXPECT_EQ(loaded->label + std::to_string(loaded->content), "apples7");
    }
}

TEST_F(StorageFilesTest, AStoreThatCantBeReadIsLoggedAndAnswersNothing) {
    struct LockedVault : Modules::Halvex::InMemoryKeyValueStorage {
        std::optional<std::string> TryGetValue(const std::string&) const override {
            throw Engine::InputOutputError("The vault is locked.");
        }
    };
    struct VaultStorage : CommonKeyValueStorage {
        VaultStorage() : CommonKeyValueStorage(std::make_unique<LockedVault>()) {}
        std::string Id() const override { return "InMemoryKeyValue_StorageId"; }
    };
    LogLines log;
    InMemoryKeyValueStorageFileDefinition place("album", Engine::TypeOf<Album>());
    EXPECT_NO_THROW(EXPECT_FALSE(VaultStorage().Load(place)));
    EXPECT_FALSE(log.Take().empty());
}

TEST_F(StorageFilesTest, LoadedObjectsAreSavedWhenTheProgramLeaves) {
    Notebook().Save(); // belongs to no file
    EXPECT_EQ(Notebook::Instance().text, "empty");
    auto file = folder.Path() / "Notebook_FileId.bson";
    EXPECT_FALSE(Engine::Files::Exists(file));
    Notebook::Instance().text = "fox";
    Engine::Lifecycle::GoToBackground();
    EXPECT_TRUE(Engine::Files::Exists(file));

    // As the next run would find it.
    auto& manager = StorageFilesDataManager::Instance();
    EXPECT_TRUE(manager.UnloadData("Notebook_FileId"));
    StorageFileWrapper<Notebook> wrapper;
    EXPECT_EQ(wrapper.Data->text, "fox");
    EXPECT_NE(wrapper.Data.get(), &Notebook::Instance());
    EXPECT_EQ(StorageFileWrapper<Notebook>().Data, wrapper.Data);
    // Whoever still holds the object of before saves that, also when all files are deleted.
    for (bool isDeleted : {false, true}) {
        if (isDeleted) manager.UnloadAndDeleteAllFiles();
        Notebook::Instance().text = isDeleted ? "owl" : "wolf";
        Notebook::Instance().Save();
        EXPECT_NE(Engine::Files::ReadText(file).find(Notebook::Instance().text), std::string::npos);
    }
    wrapper.Data->text = "bear";
    wrapper.Save();
    EXPECT_NE(Engine::Files::ReadText(file).find("bear"), std::string::npos);
    EXPECT_THROW(StorageFileWrapper<Notebook>("../escape"), Engine::ArgumentError);
    LogLines log;
    manager.Save("nothing");
    EXPECT_EQ(log.Take(), Lines{"e:Error! StorageFilesDataManager.Save() - file not loaded : fileId = 'nothing'"});
}

// Who names a file that holds another kind of object gets nothing, and takes nothing away by saving.
TEST_F(StorageFilesTest, AFileOfAnotherKindStaysItsOwners) {
    StorageFileWrapper<Album> album("shared");
    album.Data->pages = 7;
    StorageFileWrapper<Notebook> notebook("shared");
    EXPECT_FALSE(notebook.Data);
    notebook.Save();
    StorageFilesDataManager::Instance().Save(nullptr, album.Data); // for no file
    Engine::Lifecycle::GoToBackground();
    StorageFilesDataManager::Instance().UnloadData("shared");
    EXPECT_EQ(StorageFileWrapper<Album>("shared").Data->pages, 7);
}

struct Catalogue : StorageFileSingleton<Catalogue> {
    static inline bool isLibraryOpen = false;
    int shelves = 0;
    void ResetToDefault() override {}
    void OnAfterLoad() override {
        if (!isLibraryOpen) throw Engine::InvalidOperationError("The library is closed.");
        shelves = 5;
    }
    DESCRIBE(Catalogue, StorageFileSingleton<Catalogue>)
};
DESCRIBED(Catalogue)

TEST_F(StorageFilesTest, AnObjectThatCouldntBePreparedIsLoadedByTheNextWhoAsks) {
    EXPECT_THROW(Catalogue::Instance(), Engine::InvalidOperationError);
    Catalogue::isLibraryOpen = true;
    EXPECT_EQ(Catalogue::Instance().shelves, 5);
}

}
