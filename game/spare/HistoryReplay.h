#pragma once

#include "game/board/Puzzle.h"

namespace Game {

// Lays a board's pieces out in the order in which they were placed, so that a material can show them one after another.
// They count down: the piece placed first bears the highest number, the last one bears 1.
class HistoryReplay {
public:
    explicit HistoryReplay(Puzzle& puzzle) : puzzle(&puzzle) {}
    HistoryReplay(const HistoryReplay&) = delete;
    ~HistoryReplay() { RestoreOriginalData(); }
    // Takes the indices of all pieces in the order of placing. Answers false, and changes nothing, when one is missing
    // or comes twice, and while another replay has the board.
    bool ApplyHistoryToNumbers(const std::vector<int>& history);
    // Undoes it; so does the replay's end.
    void RestoreOriginalData();
    // After that, lets the pieces appear one after the other, the faster the more there are: within so many seconds at
    // most.
    Engine::Routine Play(float longest, std::function<void()> onEachFrame = {});

private:
    struct Data {
        std::vector<Engine::Vector3> vertices, metadata;
        std::vector<Engine::Color> colors;
        std::vector<Engine::Vector2> uvs;
    };
    void Write(Data data);
    class HexelsController& Film();

    Engine::Ref<Puzzle> puzzle;
    Engine::Ref<Engine::Mesh> mesh; // whose pieces it has laid out
    std::optional<Data> original;
};

// How far the replay on this board has come: pieces with higher numbers than this are shown.
class HexelsController : public Engine::Component {
public:
    float AnimationProgress() const;
    void SetAnimationProgress(float value);

private:
    friend class HistoryReplay;
    bool isPrepared = false;
    DESCRIBE(HexelsController, Engine::Component)
};

}
