#include "engine/device/KeptFile.h"

#include <csignal>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;
using Found = KeptFile::Found;
using Trouble = KeptFile::Trouble;

namespace {

// Fails the program's calls as a busy or full machine does.
class Limit {
public:
    Limit(int resource, rlim_t most) : resource(resource) {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(resource, &before);
        rlimit lowered{most, before.rlim_max};
        setrlimit(resource, &lowered);
    }
    ~Limit() { setrlimit(resource, &before); }

private:
    int resource;
    rlimit before;
};
rlim_t HandlesInUse() {
    int next = open("/dev/null", O_RDONLY);
    close(next);
    return static_cast<rlim_t>(next);
}

class KeptFileTest : public testing::Test {
protected:
    KeptFile Open() {
        Files::CreateFolder(path.parent_path());
        return KeptFile(path, previous);
    }
    std::string Read() {
        text.clear();
        found = file.Read([&](const Bytes& content) {
            if (content.empty() || content[0] != '{') throw FormatError("This is something else.");
            text.assign(content.begin(), content.end());
        });
        return text;
    }
    bool Write(std::string_view content) {
        file.Write({content.begin(), content.end()});
        return file.Finish();
    }

    TemporaryFolder folder;
    Files::Path path = folder.Path() / "deep/kept", previous = folder.Path() / "deep/kept.previous";
    KeptFile file = Open();
    std::string text;
    Found found = Found::Nothing;
};

TEST_F(KeptFileTest, ThePreviousCopyIsKeptWhoeverNamedTheFileFirst) {
    path = folder.Path() / "plain";
    KeptFile plain(path);
    file = KeptFile(path, previous = folder.Path() / "plain.previous");
    EXPECT_TRUE(Write("{first}") && Write("{second}"));
    EXPECT_EQ(KeptFile::ContentOf(previous), (Bytes{'{', 'f', 'i', 'r', 's', 't', '}'}));
}

TEST_F(KeptFileTest, NoDamagedByteCostsMoreThanTheLastWrite) {
    EXPECT_EQ(Read(), "");
    EXPECT_EQ(found, Found::Nothing);
    EXPECT_TRUE(Write("{first}"));
    EXPECT_TRUE(Write("{second}"));
    EXPECT_EQ(Read(), "{second}");
    Bytes whole = Files::Read(path);
    for (std::size_t place = 0; place < whole.size(); place++) {
        Bytes damaged = whole;
        damaged[place] ^= 1;
        Files::WriteSafely(path, damaged);
        std::string read = Read();
        // A damaged checksum may pass for the end of a file that never had one.
        EXPECT_TRUE(read.starts_with("{second}") || read == "{first}") << place << " " << read;
        EXPECT_EQ(found, place < 8 || found == Found::Previous ? Found::Previous : Found::Latest) << place;
    }
    // The good copy isn't replaced by what was damaged.
    Files::WriteSafely(path, "{seco");
    file.Read([](const Bytes&) { throw FormatError("half a file"); });
    EXPECT_TRUE(Write("{third}"));
    Files::Delete(path);
    EXPECT_EQ(Read(), "{first}");
    file.Delete();
    EXPECT_EQ(Read(), "");
}

TEST_F(KeptFileTest, AdditionsFollowTheContentAndDamageCostsNoOther) {
    auto bytes = [](std::string_view text) { return Bytes(text.begin(), text.end()); };
    EXPECT_FALSE(file.Add(bytes("1"))); // to what?
    std::string before = "{before" + std::string(300, '.'), now = "{now" + std::string(300, '.');
    EXPECT_TRUE(Write(before));
    EXPECT_TRUE(Write(now));
    for (auto digit : {"1", "2", "3"}) {
        EXPECT_TRUE(file.Add(bytes(digit)));
        EXPECT_TRUE(file.Finish());
    }
    EXPECT_FALSE(file.Add(Bytes(2000))); // that would be no small change
    auto readAll = [&] {
        std::string all;
        file.Read([&](const Bytes& part) { all.append(part.begin(), part.end()); });
        return all;
    };
    EXPECT_EQ(readAll(), now + "123");
    EXPECT_FALSE(file.Add(bytes("4"))); // the file may be its own previous copy after a kill
    Bytes whole = Files::Read(path);
    for (std::size_t place = 0; place < whole.size(); place++) {
        Bytes damaged = whole;
        damaged[place] ^= 1;
        Files::WriteSafely(path, damaged);
        std::string read = readAll();
        EXPECT_TRUE(read.starts_with(place < now.size() + 74 ? before : now)) << place;
        // What ends a part no more may take the next one with it.
        EXPECT_GE(read.size(), now.size() + 1) << place;
    }
    // A write that was broken off.
    Files::WriteSafely(path, std::span(whole).first(whole.size() - 10));
    EXPECT_EQ(readAll(), now + "12");
}

TEST_F(KeptFileTest, WhatCantBeReadNowIsNeverOverwritten) {
    EXPECT_TRUE(Write("{all that was done}"));
    {
        Limit limit(RLIMIT_NOFILE, HandlesInUse());
        EXPECT_EQ(Read(), "");
        EXPECT_EQ(found, Found::Unreadable);
    }
    EXPECT_EQ(file.CurrentTrouble(), Trouble::CantRead);
    EXPECT_FALSE(Write("{nothing}"));
    EXPECT_EQ(Read(), "{all that was done}");
    EXPECT_EQ(file.CurrentTrouble(), Trouble::None);
    EXPECT_TRUE(Write("{more}"));
}

TEST_F(KeptFileTest, WhatTheDiskRefusesIsWrittenAsSoonAsItTakesIt) {
    Workers::PassTime(std::chrono::seconds(0));
    EXPECT_TRUE(Write("{before}"));
    std::string large = "{" + std::string(1000, 'x') + "}";
    {
        Limit limit(RLIMIT_FSIZE, 100);
        EXPECT_FALSE(Write(large));
        EXPECT_EQ(file.CurrentTrouble(), Trouble::CantWrite);
        Workers::PassTime(std::chrono::seconds(3));
        EXPECT_EQ(KeptFile::ContentOf(path).size(), 8u);
    }
    Workers::PassTime(std::chrono::seconds(3));
    EXPECT_EQ(KeptFile::ContentOf(path).size(), large.size());
    EXPECT_EQ(file.CurrentTrouble(), Trouble::None);

    // A folder that vanished comes back.
    Files::DeleteFolder(path.parent_path());
    EXPECT_TRUE(Write("{after}"));
    EXPECT_EQ(Read(), "{after}");
}

TEST(FilesTest, WhatIsNoOrdinaryFileTakesItsContentInPlace) {
    TemporaryFolder folder;
    auto pipe = folder.Path() / "pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    std::string read;
    std::thread reader([&] { read = Files::ReadText(pipe); });
    Files::WriteSafely(pipe, "through");
    EXPECT_TRUE(std::filesystem::is_fifo(pipe));
    if (!std::filesystem::is_fifo(pipe)) {
        Files::Delete(pipe);
        mkfifo(pipe.c_str(), 0600);
        Files::Append(pipe, "");
    }
    reader.join();
    EXPECT_EQ(read, "through");
}

TEST(FilesTest, EverybodyHasAHome) {
    std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    unsetenv("HOME");
    EXPECT_TRUE(Files::HomeFolder().is_absolute());
    if (!home.empty()) setenv("HOME", home.c_str(), 1);
}

TEST(FilesTest, MovesToAnotherDisk) {
    TemporaryFolder folder;
    Files::Path from = folder.Path() / "file", other = "/dev/shm/" + folder.Path().filename().string();
    if (!Files::FolderExists("/dev/shm")) GTEST_SKIP() << "there is no second disk";
    Files::WriteSafely(from, "kept");
    Files::Move(from, other);
    EXPECT_FALSE(Files::Exists(from));
    EXPECT_EQ(Files::ReadText(other), "kept");
    Files::WriteSafely(from, "new");
    EXPECT_THROW(Files::Move(from, other), InputOutputError);
    EXPECT_EQ(Files::ReadText(other) + Files::ReadText(from), "keptnew");
    Files::Delete(other);
}

TEST(LogTest, LibrariesKeepToItsLimit) {
    TemporaryFolder folder;
    auto file = folder.Path() / "log.txt";
    auto chat = [&] {
        Log::KeepIn(file);
        for (int i = 0; i < 30; i++) {
            for (int line = 0; line < 1000; line++) std::fputs("A library has much to say about this frame.\n", stderr);
            Log::Information("a frame");
            Log::KeepShort();
        }
        std::exit(std::filesystem::file_size(file) <= 1 << 20 ? 0 : 1);
    };
    EXPECT_EXIT(chat(), testing::ExitedWithCode(0), "");
}

}
