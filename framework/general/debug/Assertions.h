#pragma once

#include "framework/container/Assertions.h"

// Checks for the game's makers: builds with NDEBUG leave them out.
namespace Modules::General::Assertions {

using Halvex::Assertions::AssertionException;
#ifdef NDEBUG
using Assert = Halvex::Assertions::Checks<false>;
#else
using Assert = Halvex::Assertions::Checks<true>;
#endif

}
