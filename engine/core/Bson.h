#pragma once

#include <span>

#include "engine/core/Encoding.h"
#include "engine/core/JsonNode.h"

// JSON objects as bytes, in the widely known form of binary documents.
namespace Engine::Bson {

// The node must be an object.
Bytes Write(const JsonNode& document);
// Throws FormatError for anything that is no whole document.
JsonNode Read(std::span<const std::uint8_t> bytes);

}
