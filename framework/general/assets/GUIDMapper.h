#pragma once

#include <string>

// Where assets lie that settings name by GUID, from the file "guids" among the streaming assets. It is read once.
namespace Modules::General::GUIDMapper {

// The path of the asset with this GUID; empty for an unknown one.
std::string GUIDToAssetPath(const std::string& guid);

}
