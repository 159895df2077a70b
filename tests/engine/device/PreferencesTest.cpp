#include "engine/device/Preferences.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include "engine/core/JsonNode.h"
#include "engine/device/Files.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

TEST(PreferencesTest, ValuesComeBackInANewProcess) {
    TemporaryFolder folder;
    Preferences::SetInt("whole", -3);
    Preferences::SetFloat("part", 0.1f);
    Preferences::SetFloat("even", 2);
    Preferences::SetText("text", "a\n\"ä");
    EXPECT_EQ(Preferences::GetInt("whole"), -3);
    EXPECT_TRUE(Preferences::Save());
    Preferences::SetInt("unsaved", 1);
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("whole"), -3);
    EXPECT_EQ(Preferences::GetFloat("part"), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("even"), 2);
    EXPECT_EQ(Preferences::GetText("text"), "a\n\"ä");
    EXPECT_FALSE(Preferences::Has("unsaved"));
    EXPECT_EQ(Preferences::GetInt("text", 7), 7);
}

// The child writes texts of growing length over and over until it is killed somewhere in the middle.
TEST(PreferencesTest, AKilledProcessLeavesTheOldOrTheNewContent) {
    TemporaryFolder folder;
    // A busy machine may kill the first child before it has written anything.
    Preferences::SetInt("length", 20000);
    Preferences::SetText("text", std::string(20000, 'x'));
    Preferences::Save();
    for (int round = 0; round < 10; round++) {
        pid_t child = fork();
        if (child == 0) {
            for (int i = 0;; i++) {
                Preferences::SetInt("length", 20000 + i);
                Preferences::SetText("text", std::string(20000 + i, 'x'));
                Preferences::Save();
            }
        }
        usleep(20000 + round * 1700);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        Preferences::Reload();
        ASSERT_GE(Preferences::GetInt("length"), 20000);
        EXPECT_EQ(Preferences::GetText("text").size(), static_cast<std::size_t>(Preferences::GetInt("length")));
    }
}

TEST(PreferencesTest, WhatALaterVersionAddedStays) {
    TemporaryFolder folder;
    Files::WriteSafely(folder.Path() / "preferences.json", R"({"a":{"b":[true]},"c":null,"big":5000000000,"d":7})");
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a", 5), 5);
    EXPECT_EQ(Preferences::GetInt("big", 5), 5);
    EXPECT_EQ(Preferences::GetInt("d"), 7);
    Preferences::SetInt("d", 8);
    EXPECT_TRUE(Preferences::Save());
    EXPECT_EQ(JsonNode::Parse(Files::ReadText(folder.Path() / "preferences.json")).Write(),
        R"({"a":{"b":[true]},"big":5000000000,"c":null,"d":8})");
}

TEST(PreferencesTest, ADamagedFileIsSetAside) {
    TemporaryFolder folder;
    Files::WriteSafely(folder.Path() / "preferences.json", "{\"a\":");
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a", 5), 5);
    Preferences::SetInt("a", 6);
    EXPECT_TRUE(Preferences::Save());
    EXPECT_EQ(Files::ReadText(folder.Path() / "preferences.json.damaged"), "{\"a\":");
}

TEST(FilesTest, NamesStayInsideTheirFolder) {
    EXPECT_EQ(Files::Inside("/a", "b/../c"), "/a/c");
    for (const char* name : {"", "..", "../b", "/etc/passwd", "b/../../c"})
        EXPECT_ANY_THROW(Files::Inside("/a", name)) << name;
}

TEST(FilesTest, MovesNeverOverwrite) {
    TemporaryFolder folder;
    auto a = folder.Path() / "a", b = folder.Path() / "b";
    Files::WriteSafely(a, "\xFF\xFEh\0i\0");
    Files::WriteSafely(b, "b");
    EXPECT_ANY_THROW(Files::Move(a, b));
    EXPECT_EQ(Files::ReadText(b), "b");
    Files::Replace(a, b);
    EXPECT_FALSE(Files::Exists(a));
    EXPECT_EQ(Files::List(folder.Path()), std::vector{b});
}

}
