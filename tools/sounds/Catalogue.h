#pragma once

#include <string>
#include <vector>

#include "tools/sounds/Wave.h"

namespace Sounds {

// One sound of the game: how it is made and what its file must keep to.
struct Entry {
    enum Kind { Touch, Event, Wide, Loop }; // a touch is answered at once; what is wide comes from both sides

    std::string key;
    Kind kind;
    double shortest, longest; // seconds
    double loudness;          // LUFS: of the whole loop, or of an effect's loudest 400 ms
    Wave (*make)();
};

const std::vector<Entry>& Catalogue();

// What is wrong with a sound that was read back from its file; empty when it keeps to every rule.
std::vector<std::string> Faults(const Entry& entry, const Wave& wave);

}
