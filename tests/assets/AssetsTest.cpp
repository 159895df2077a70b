#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "framework/general/settings/BuildInfo.h"
#include "framework/general/start/RemoteAvailabilityService.h"

using namespace Engine;
namespace General = Modules::General;

// Nobody else looks at every file before the player does.
TEST(AssetsTest, EveryFileCanBeRead) {
    std::string complaints;
    Callback<void(Log::Level, std::string_view)> listener([&](Log::Level level, std::string_view line) {
        if (level != Log::Level::Information) complaints += std::string(line) + "\n";
    });
    Log::OnWritten += listener;
    for (const std::string& path : Resources::List()) {
        Object* loaded = Resources::Load(path, TypeOf<Asset>());
        EXPECT_TRUE(loaded) << path;
        if (auto* asset = dynamic_cast<Asset*>(loaded)) {
            EXPECT_NO_THROW(Duplicate(*asset)) << path;
        }
    }
    for (const auto& service : General::InitializationQueueConfiguration::Instance()->ServiceBindings())
        EXPECT_TRUE(service.className.Get()) << service.className.ToText();
    EXPECT_FALSE(General::RequiredAbDataStorage::Instance()->GetAllTestDataTypes().empty());
    for (const char* key : {"BuildNumber", "GitBranch", "GitCommitHash"})
        EXPECT_TRUE(General::BuildInfo::BuildInfoDictionary().contains(key)) << key;
    auto shaders = Application::AssetsFolder() / "Shaders";
    for (const auto& file : Files::List(shaders, "*.shader"))
        EXPECT_TRUE(Shader::Find(file.lexically_relative(shaders).replace_extension().string())) << file;
    for (const auto& file : Files::List(Application::AssetsFolder() / "Scenes"))
        EXPECT_NO_THROW({
            JsonNode scene = JsonNode::Parse(Files::ReadText(file));
            for (const JsonNode& object : scene["objects"].Items()) EXPECT_TRUE(Template::Read(object, "Object"));
        }) << file;
    for (const auto& file : Files::List(Application::AssetsFolder() / "res"))
        EXPECT_TRUE(Texture().Decode(Files::Read(file))) << file;
    Log::OnWritten -= listener;
    EXPECT_EQ(complaints, "");
}
