#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Material.h"

using namespace Engine;

// Nobody else looks at every file before the player does.
TEST(AssetsTest, EveryFileCanBeRead) {
    std::string complaints;
    Callback<void(Log::Level, std::string_view)> listener([&](Log::Level level, std::string_view line) {
        if (level != Log::Level::Information) complaints += std::string(line) + "\n";
    });
    Log::OnWritten += listener;
    for (const std::string& path : Resources::List()) EXPECT_TRUE(Resources::Load(path, TypeOf<Asset>())) << path;
    auto shaders = Application::AssetsFolder() / "Shaders";
    for (const auto& file : Files::List(shaders, "*.shader"))
        EXPECT_TRUE(Shader::Find(file.lexically_relative(shaders).replace_extension().string())) << file;
    Log::OnWritten -= listener;
    EXPECT_EQ(complaints, "");
}
