#include "tests/engine/device/FrailDisk.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Workers.h"
#include "engine/device/KeptFile.h"
#include "tests/engine/core/RandomValues.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

// What a player has done. Each number only grows.
using Doings = std::map<int, int>;

std::string TextOf(const Doings& doings) {
    std::string text;
    for (auto [key, value] : doings) text += " " + std::to_string(key) + "=" + std::to_string(value);
    return text;
}

Bytes Pack(const Doings& doings, const std::string& note = {}) {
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

// As the version before this one wrote its parts.
Bytes EarlierForm(const std::vector<Bytes>& parts) {
    std::string file;
    for (const Bytes& part : parts)
        file.append(part.begin(), part.end()) += "\n// sha1 " + Digest::ToHexadecimal(Digest::Sha1Bytes(part)) + "\n";
    return {file.begin(), file.end()};
}

// One player's file, from session to session.
class FrailDiskTest : public testing::Test {
protected:
    void Begin(int round) {
        where = "round " + std::to_string(round);
        random = RandomValues(static_cast<unsigned>(round));
        saved = now = {};
        parts.clear();
        wasDamaged = isGone = false;
        if (!place.empty()) Files::DeleteFolder(place);
        place = folder.Path() / std::to_string(++number);
        Files::CreateFolder(place);

        KeptFile other(place / "other");
        other.Write(Pack({{1000, 1}}, random.Text()));
        if (random.Chance(50)) other.Add(Pack({{1001, 1}}, random.Text()));
        other.Finish();
        Bytes content = Files::Read(place / "other");
        if (random.Chance(50)) content = EarlierForm({Pack({{1000, 1}}), Pack({{1001, 1}})});
        copy.assign(content.begin(), content.end());
        other.Delete();

        if (!random.Chance(30)) return;
        saved = now = {{1, 1}, {2, 2}};
        Files::WriteSafely(place / "kept", EarlierForm({Pack({{1, 1}, {2, 1}}, Note()), Pack({{2, 2}}, Note())}));
    }

    void Play() {
        KeptFile file = Open();
        Doings read = Read(file);
        for (auto [key, value] : saved) ASSERT_GE(read[key], value) << where << ":" << TextOf(saved);
        if (isGone) std::erase_if(read, [](auto doing) { return doing.first >= 1000; });
        for (auto [key, value] : read) ASSERT_LE(value, now[key]) << where << ":" << TextOf(now);
        before = now = saved = read;
        parts.clear();
        {
            FrailDisk disk(place, random.Source());
            enum { Orderly, Failing, PowerCut } end = static_cast<decltype(end)>(random.Below(3));
            if (end == Failing) disk.FailAfter(random.Below(40), 1 + random.Below(12));
            if (end == PowerCut) disk.CutPowerAfter(random.Below(40));
            for (int i = random.Below(8); i > 0; i--) {
                int key = random.Below(5);
                Doings change{{key, ++now[key]}};
                bool isAdded = file.Add(Pack(change, Note()));
                if (!isAdded) file.Write(Pack(now, Note()));
                if (!file.Finish() || (end == PowerCut && disk.HasFailed())) continue;
                saved = now;
                if (!isAdded && !parts.empty()) before = parts.back().all;
                if (!isAdded) parts.clear();
                parts.push_back({std::filesystem::file_size(place / "kept"), isAdded ? change : now, now});
            }
            if (end == PowerCut) disk.ReturnPower();
            // After damage the previous copy is an older one: damage twice in a row costs more.
            if (end != Orderly || (!parts.empty() && std::exchange(wasDamaged, false))) parts.clear();
        }
        End(file);
    }

    // The disk with his files comes after the start.
    void PlayTooEarly() {
        parts.clear();
        Files::WriteSafely(place / "kept", EarlierForm({Pack(saved, Note())})); // no work of this process
        Files::Path away = place.string() + "-away";
        Files::Replace(place, away);
        Files::CreateFolder(place);
        KeptFile file = Open();
        EXPECT_EQ(TextOf(Read(file)), "") << where;
        auto write = [&] {
            Bytes little = Pack({{1, 0}});
            if (random.Chance(50) || !file.Add(little)) file.Write(little);
            return file.Finish();
        };
        for (int i = random.Below(3); i > 0; i--) EXPECT_TRUE(write()) << where;
        Files::DeleteFolder(place);
        Files::Replace(away, place);
        for (int i = 0; i < 3; i++) EXPECT_FALSE(write()) << where;
        EXPECT_EQ(file.CurrentTrouble(), KeptFile::Trouble::CantRead) << where;
        End(file);
    }

    // Some bytes change, become 0, or are missing.
    void Damage() {
        Bytes bytes = Files::Read(place / "kept");
        std::size_t start = Below(bytes.size()), end = start + 1;
        int kind = random.Below(4);
        if (kind == 1) end = std::min(bytes.size(), start + 1 + Below(300));
        if (kind == 2) end = bytes.size();
        if (kind == 3) {
            std::size_t which = Below(parts.size());
            start = which ? parts[which - 1].end : 0;
            end = parts[which].end;
        }
        auto first = bytes.begin() + static_cast<std::ptrdiff_t>(start),
             last = first + static_cast<std::ptrdiff_t>(end - start);
        if (kind == 0) *first ^= 1;
        if (kind == 1) std::fill(first, last, 0);
        if (kind > 1) bytes.erase(first, last);
        Files::WriteSafely(place / "kept", bytes);

        // It costs nothing but the parts in which it is.
        wasDamaged = start < parts[0].end;
        saved = wasDamaged ? before : parts[0].told;
        isGone = wasDamaged; // where no part is left, one of a copy within them may be found
        for (std::size_t i = 1; i < parts.size(); i++) {
            if (end > parts[i - 1].end && start < parts[i].end) continue;
            for (auto [key, value] : parts[i].told) saved[key] = value;
            isGone = false;
        }
        parts.clear();
    }

    TemporaryFolder folder;
    RandomValues random{0};
    std::string where;
    Doings saved, now; // what must be there, and what may be
    struct Part {
        std::size_t end;
        Doings told, all; // by it, and by the file up to here
    };
    std::vector<Part> parts; // of the file; none when nobody knows how it was left

private:
    KeptFile Open() { return KeptFile(place / "kept", place / "kept.previous"); }
    static Doings Read(KeptFile& file) {
        Doings read;
        file.Read([&](const Bytes& part) {
            for (auto [key, value] : Unpack(part)) read[key] = value;
        });
        return read;
    }
    // The next program reads the same files by another path, since a path's file is known as long as a program runs.
    void End(KeptFile& file) {
        auto next = folder.Path() / std::to_string(++number);
        Files::Replace(place, next);
        file.Delete(); // it would go on trying
        place = next;
    }
    std::size_t Below(std::size_t end) { return static_cast<std::size_t>(random.Below(static_cast<int>(end))); }
    std::string Note() { return random.Chance(30) ? copy : random.Text(); }

    int number = 0;
    Files::Path place;
    std::string copy;                        // of another kept file
    Doings before;                           // what the previous copy tells
    bool wasDamaged = false, isGone = false; // the file's beginning, and all of it
};

TEST_F(FrailDiskTest, NothingIsLostWhateverTheDiskDoes) {
    Workers::PassTime(std::chrono::seconds(0));
    for (int round : Rounds(300)) {
        Begin(round);
        for (int session = 0; session < 4 && !HasFailure(); session++) {
            if (!saved.empty() && random.Chance(10))
                PlayTooEarly();
            else
                Play();
            if (!parts.empty() && random.Chance(50)) Damage();
        }
        if (HasFailure()) return;
    }
}

}
