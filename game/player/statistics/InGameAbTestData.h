#pragma once

#include "framework/general/abstraction/AbTests.h"

namespace Game {

// What the server may vary between groups of players.
struct InGameAbTestData : Modules::General::Abstraction::IAbTestData {
    int abTestGroup = 0; // 0 drags pieces, 1 taps them
    int startHints = 3;
    bool isStraightScroll = true;
    bool isShuffleTriangles = true;
    bool isHintOnDragOnly = true;
    bool isNeedShowStartGameInterstitials = true;
    bool isNeedShowInsertFragmentInterstitials = true;

    DESCRIBE(InGameAbTestData, (Modules::General::Abstraction::IAbTestData), abTestGroup, startHints, isStraightScroll,
        isShuffleTriangles, isHintOnDragOnly, isNeedShowStartGameInterstitials, isNeedShowInsertFragmentInterstitials)
};

}
