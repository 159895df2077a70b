#pragma once

#include <string>
#include <string_view>

namespace Engine {
enum class FileTrouble;
}

// Small values under text keys that stay on the device. Writes can be read at once and reach the disk at the next save.
// Safe from any thread. A number is also read as another kind of number where it was stored as one; else the default
// counts.
namespace Engine::Preferences {

int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = {});
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Delete(std::string_view key);
// Every key that begins with a text.
void DeleteStarting(std::string_view start);
void DeleteAll();

// False when the disk refuses; the values stay in memory, and the next save tries again.
bool Save();
// The same without waiting for the disk. Costs nothing while nothing has changed.
void SaveInBackground();
FileTrouble CurrentTrouble();
// Forgets what is in memory and reads the file anew, as a new process does.
void Reload();

}
