#pragma once

#include <string>

// Where assets lie that settings name by GUID, from the file "guids" among the streaming assets. It is read once.
namespace Modules::General::GUIDMapper {

// Empty for an unknown one.
std::string GUIDToAssetPath(const std::string& guid);

}
