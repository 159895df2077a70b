#pragma once

#include <filesystem>
#include <string>
#include <unistd.h>

#include "engine/device/Application.h"
#include "engine/device/Preferences.h"

// A folder for one test that is gone afterwards. The game keeps its data there meanwhile.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string pattern = std::filesystem::temp_directory_path() / "facets-XXXXXX";
        path = mkdtemp(pattern.data());
        Engine::Application::SetDataFolder(path);
        Engine::Preferences::Reload();
    }
    ~TemporaryFolder() {
        std::error_code error;
        std::filesystem::remove_all(path, error);
    }
    const std::filesystem::path& Path() const { return path; }

private:
    std::filesystem::path path;
};
