// Makes every sound of the game, reads the files back and says what they are like: sounds [--check] FOLDER [KEY...]
#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "tools/sounds/Catalogue.h"
#include "tools/sounds/Measures.h"
#include "tools/sounds/Mix.h"
#include "tools/sounds/OggFile.h"

int main(int count, char** arguments) {
    using namespace Sounds;
    std::vector<std::string> words(arguments + 1, arguments + count);
    bool onlyChecks = !words.empty() && words[0] == "--check";
    if (onlyChecks) words.erase(words.begin());
    if (words.empty() || words[0].starts_with('-')) {
        std::puts("sounds [--check] FOLDER [KEY...]");
        return 2;
    }
    std::filesystem::path folder = words[0];
    std::vector<std::string> keys(words.begin() + 1, words.end()), faults;
    for (auto& key : keys)
        if (std::ranges::find(Catalogue(), key, &Entry::key) == Catalogue().end())
            faults.push_back("there is no sound '" + key + "' in the catalogue");
    try {
        if (!onlyChecks) std::filesystem::create_directories(folder);
        std::puts(
            "                     seconds   peak   LUFS  400ms  centre silent   offset  first   last  step  bend   KB");
        for (auto& entry : Catalogue()) {
            if (!keys.empty() && std::find(keys.begin(), keys.end(), entry.key) == keys.end()) continue;
            auto path = folder / (entry.key + ".ogg");
            if (!onlyChecks) {
                Wave wave = entry.make();
                Write(path,
                    entry.kind == Entry::Loop ? FinishLoop(wave, entry.loudness)
                                              : FinishEffect(wave, entry.loudness, entry.kind == Entry::Wide),
                    entry.kind == Entry::Loop ? 0.2f : 0.5f);
            }
            Wave wave = Read(path);
            Measures is = Measure(wave);
            std::printf("%-20s %7.3f %6.1f %6.1f %6.1f %7.0f %6.1f %8.5f %6.0f %6.0f %5.2f %5.2f %4.0f\n",
                entry.key.c_str(), is.seconds, is.peak, is.loudness, is.greatest, Centroid(wave), is.silence, is.offset,
                is.firstValue, is.lastValue, is.seamJump, is.seamBend, double(std::filesystem::file_size(path)) / 1024);
            for (auto& fault : Faults(entry, wave)) faults.push_back(fault);
        }
    } catch (const std::exception& error) {
        faults.push_back(error.what());
    }
    for (auto& fault : faults) std::printf("FAULT %s\n", fault.c_str());
    return faults.empty() ? 0 : 1;
}
