#pragma once

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "framework/general/debug/CustomDebug.h"

// The older sprite toolkit. It speaks the engine's own words without their prefix.
namespace Modules::Legacy {

using namespace Engine;
namespace CustomDebug = General::CustomDebug;

}
