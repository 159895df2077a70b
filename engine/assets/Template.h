#pragma once

#include <string>

#include "engine/core/JsonNode.h"
#include "engine/core/Math.h"
#include "engine/scene/SceneObject.h"

// Object templates and settings, written as text.
//
// A template is a tree: { "name", "active", "layer", "components": [ { "type": "Lantern", "hook": "Chain/Hook" } ],
// "children": [ … ] }. A member that refers to an object or component takes a path inside the template ("." is its
// root), one that refers to an asset takes the path of a resource. With "base" a template starts as a copy of another
// one: components of the same type and children of the same name are changed, others are added. Each is changed once,
// so three children of one name are three.
//
// A settings asset names its class: { "$type": "ButtonPressSettings", … }.
namespace Engine::Template {

// "#ffd25e", or a name from the resource "Palette" with an opacity if it has one: "@accent 0.5". Throws FormatError.
Color ReadColor(const std::string& text);
// Throws FormatError that names the place.
Ref<SceneObject> Read(const JsonNode& node, const std::string& name);
// Puts the objects of a scene file, { "objects": [ templates ] }, into the scene. False when it can't be read.
bool LoadScene(const std::string& path);

}
