#include "tests/engine/device/FrailDisk.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Workers.h"
#include "engine/device/KeptFile.h"
#include "tests/engine/core/RandomValues.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

// A player's doings, which only ever grow.
using Doings = std::map<int, int>;

void Put(Doings& doings, const Doings& newer) {
    for (auto [key, value] : newer) doings[key] = value;
}
std::string TextOf(const Doings& doings) {
    std::string text;
    for (auto [key, value] : doings) text += " " + std::to_string(key) + "=" + std::to_string(value);
    return text;
}

Bytes Pack(const Doings& doings, const std::string& note) {
    std::string text = "{" + TextOf(doings) + "}" + note;
    return {text.begin(), text.end()};
}
Doings Unpack(const Bytes& bytes) {
    Doings doings;
    std::istringstream text(std::string(bytes.begin(), bytes.end()));
    if (text.get() != '{') throw FormatError("no doings");
    for (int key, value; text >> key && text.get() == '=' && text >> value;) doings[key] = value;
    text.clear();
    if (text.get() != '}') throw FormatError("half of the doings");
    return doings;
}

// What a file of the version before this one holds.
Bytes EarlierForm(const std::vector<Bytes>& parts) {
    std::string file;
    for (const Bytes& part : parts)
        file.append(part.begin(), part.end()) += "\n// sha1 " + Digest::ToHexadecimal(Digest::Sha1Bytes(part)) + "\n";
    return {file.begin(), file.end()};
}

class FrailDiskTest : public testing::Test {
protected:
    // Each folder is read by a program that starts anew.
    Files::Path NextFolder() {
        auto next = folder.Path() / std::to_string(++number);
        Files::CreateFolder(next);
        return next;
    }
    Doings Read(KeptFile& file) {
        Doings read;
        found = file.Read([&](const Bytes& part) { Put(read, Unpack(part)); });
        return read;
    }

    TemporaryFolder folder;
    int number = 0;
    KeptFile::Found found{};
};

TEST_F(FrailDiskTest, NothingIsLostWhateverTheDiskDoes) {
    Workers::PassTime(std::chrono::seconds(0));
    for (int round : Rounds(300)) {
        RandomValues random(static_cast<unsigned>(round));
        auto place = NextFolder();
        Doings saved, now, before; // what must be there, what may be, and what the previous copy has
        // Where each part of the file ends, and what it tells.
        std::vector<std::pair<std::size_t, Doings>> parts;
        bool wasDamaged = false, isGone = false;
        std::string foreign; // a copy of another kept file
        auto note = [&] { return random.Chance(30) ? foreign : random.Text(); };
        {
            Doings other{{1000, 1}};
            KeptFile file(place / "other");
            file.Write(Pack(other, random.Text()));
            if (random.Chance(50)) file.Add(Pack({{1001, 1}}, random.Text()));
            file.Finish();
            Bytes content =
                random.Chance(50) ? Files::Read(place / "other") : EarlierForm({Pack(other, ""), Pack(other, "")});
            foreign.assign(content.begin(), content.end());
            file.Delete();
        }
        if (random.Chance(30)) {
            saved = now = {{1, 1}, {2, 2}};
            Files::WriteSafely(place / "kept", EarlierForm({Pack({{1, 1}, {2, 1}}, note()), Pack({{2, 2}}, note())}));
        }
        for (int session = 0; session < 4; session++) {
            std::string where = "round " + std::to_string(round) + ", session " + std::to_string(session);
            // The disk with the player's own files may come later.
            bool comesLater = !saved.empty() && random.Chance(10);
            auto away = place.string() + "-away";
            if (comesLater) {
                Files::WriteSafely(place / "kept", EarlierForm({Pack(saved, note())})); // no work of this process
                parts.clear();
                Files::Replace(place, away);
                Files::CreateFolder(place);
            }
            KeptFile file(place / "kept", place / "kept.previous");
            Doings read = Read(file);
            if (comesLater) {
                EXPECT_EQ(TextOf(read), "") << where;
                for (int i = random.Below(3); i > 0; i--) {
                    file.Write(Pack({{1, 0}}, ""));
                    EXPECT_TRUE(file.Finish()) << where;
                }
                Files::DeleteFolder(place);
                Files::Replace(away, place);
                for (int i = 0; i < 3; i++) {
                    if (random.Chance(50) || !file.Add(Pack({{1, 0}}, ""))) file.Write(Pack({{1, 0}}, ""));
                    EXPECT_FALSE(file.Finish()) << where;
                    EXPECT_EQ(file.CurrentTrouble(), KeptFile::Trouble::CantRead) << where;
                }
            } else {
                for (auto [key, value] : saved) ASSERT_GE(read[key], value) << where << ":" << TextOf(saved);
                if (isGone) std::erase_if(read, [](auto doing) { return doing.first >= 1000; });
                for (auto [key, value] : read) ASSERT_LE(value, now[key]) << where << ":" << TextOf(now);
                before = now = saved = read;
                parts.clear();
                FrailDisk disk(place, random.Source());
                enum { Orderly, Failing, PowerCut } end = static_cast<decltype(end)>(random.Below(3));
                if (end == Failing) disk.FailAfter(random.Below(40), 1 + random.Below(12));
                if (end == PowerCut) disk.CutPowerAfter(random.Below(40));
                for (int i = random.Below(8); i > 0; i--) {
                    int key = random.Below(5);
                    Doings change{{key, ++now[key]}};
                    bool isAdded = file.Add(Pack(change, note()));
                    if (!isAdded) file.Write(Pack(now, note()));
                    if (!file.Finish() || (end == PowerCut && disk.HasFailed())) continue;
                    if (!isAdded && !parts.empty())
                        for (before.clear(); auto& part : parts) Put(before, part.second);
                    if (!isAdded) parts.clear();
                    parts.emplace_back(std::filesystem::file_size(place / "kept"), isAdded ? change : now);
                    saved = now;
                }
                if (end == PowerCut) {
                    auto left = disk.Left();
                    Files::DeleteFolder(place);
                    Files::CreateFolder(place);
                    for (const auto& [name, content] : left)
                        std::ofstream(place / name, std::ios::binary)
                            .write(reinterpret_cast<const char*>(content.data()),
                                static_cast<std::streamsize>(content.size()));
                }
                // After damage the previous copy is older; twice in a row is too much.
                if (end != Orderly || (!parts.empty() && std::exchange(wasDamaged, false))) parts.clear();
            }
            auto next = NextFolder();
            Files::DeleteFolder(next);
            Files::Replace(place, next);
            file.Delete(); // it would go on trying
            place = next;

            if (parts.empty() || random.Chance(50)) continue;
            // Some of it is damaged, or gone.
            Bytes bytes = Files::Read(place / "kept");
            std::size_t start = static_cast<std::size_t>(random.Below(static_cast<int>(bytes.size()))), end = start + 1;
            int kind = random.Below(4);
            if (kind == 1) end = std::min(bytes.size(), start + static_cast<std::size_t>(random.Below(300)) + 1);
            if (kind == 2) end = bytes.size();
            if (kind == 3) {
                std::size_t which = static_cast<std::size_t>(random.Below(static_cast<int>(parts.size())));
                start = which ? parts[which - 1].first : 0;
                end = parts[which].first;
            }
            if (kind < 2)
                for (std::size_t i = start; i < end; i++) bytes[i] = kind ? 0 : bytes[i] ^ 1;
            else
                bytes.erase(bytes.begin() + static_cast<std::ptrdiff_t>(start),
                    bytes.begin() + static_cast<std::ptrdiff_t>(end));
            Files::WriteSafely(place / "kept", bytes);
            Doings expected = start < parts[0].first ? before : parts[0].second;
            for (std::size_t i = 1; i < parts.size(); i++)
                if (end <= parts[i - 1].first || start >= parts[i].first) Put(expected, parts[i].second);
            saved = expected;
            // Where no part is left, one of a copy within them may be found.
            isGone = start < parts[0].first && (parts.size() == 1 || end > parts[parts.size() - 2].first);
            wasDamaged = start < parts[0].first;
            parts.clear();
        }
        std::filesystem::remove_all(place);
        if (HasFailure()) return;
    }
}

}
