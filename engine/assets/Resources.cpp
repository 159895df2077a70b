#include "engine/assets/Resources.h"

#include <map>
#include <set>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/Scene.h"

namespace Engine {

DESCRIBED(TextAsset)

std::string TextAsset::GetText() const { return Text::FromFile(bytes); }

namespace Resources {

namespace {

std::map<std::string, Reader>& Readers() {
    static auto& readers = *new std::map<std::string, Reader>;
    return readers;
}

struct Known {
    std::filesystem::path folder;
    std::multimap<std::string, std::filesystem::path, std::less<>> files; // by path without the ending
    std::map<std::string, Ref<Object>> loaded;                            // by file
    std::set<std::string> beingRead;
};

Known known;

Known& TheKnown() {
    auto folder = Application::AssetsFolder() / "Resources";
    if (known.folder == folder) return known;
    known.files.clear();
    known.folder = folder;
    for (const auto& file : Files::List(folder)) {
        auto relative = file.lexically_relative(folder);
        known.files.emplace(relative.replace_extension().string(), file);
    }
    return known;
}

}

ReaderRegistration::ReaderRegistration(std::initializer_list<const char*> endings, Reader reader) {
    for (const char* ending : endings) Readers()[ending] = reader;
}

bool Has(std::string_view path) { return TheKnown().files.find(path) != TheKnown().files.end(); }

std::vector<std::string> PathsOf(std::string_view name) {
    std::vector<std::string> paths;
    for (const auto& [path, file] : TheKnown().files)
        if (path == name || path.ends_with("/" + std::string(name))) paths.push_back(path);
    return paths;
}

std::string PathOf(const Object& asset) {
    for (const auto& [path, file] : TheKnown().files)
        if (auto loaded = known.loaded.find(file.string()); loaded != known.loaded.end() && loaded->second == &asset)
            return path;
    return {};
}

std::vector<std::string> List(std::string_view folder) {
    std::vector<std::string> paths;
    for (const auto& [path, file] : TheKnown().files)
        if (folder.empty() || (path.starts_with(folder) && path.size() > folder.size() && path[folder.size()] == '/'))
            paths.push_back(path);
    return paths;
}

Object* Load(std::string_view path, const Type& type) {
    Known& known = TheKnown();
    auto [first, last] = known.files.equal_range(path);
    if (first == last) {
        Log::Warning("There is no resource '" + std::string(path) + "'.");
        return nullptr;
    }
    // Several files may share a name; the one of the wanted type counts.
    Object* other = nullptr;
    for (auto file = first; file != last; ++file) {
        Ref<Object>& loaded = known.loaded[file->second.string()];
        if (!loaded) {
            try {
                auto reader = Readers().find(file->second.extension().string());
                if (!known.beingRead.insert(file->second.string()).second)
                    throw FormatError("it refers to itself, perhaps by others.");
                struct End {
                    std::set<std::string>& files;
                    std::string file;
                    ~End() { files.erase(file); }
                } end{known.beingRead, file->second.string()};
                Bytes content = Files::Read(file->second);
                Object* object = reader == Readers().end() ? new TextAsset(std::move(content))
                                                           : reader->second(std::string(path), content);
                if (object->Name().empty()) object->SetName(file->second.stem().string());
                loaded = object;
            } catch (...) {
                Log::Exception(
                    std::current_exception(), file->second.lexically_relative(known.folder.parent_path()).string());
                continue;
            }
        }
        const Type* real = Type::Of(*loaded);
        if (!real || type == TypeOf<Object>() || real->IsAssignableTo(type)) return loaded.Get();
        other = loaded.Get();
    }
    if (other) Log::Warning("The resource '" + std::string(path) + "' is no " + type.Name() + ".");
    return nullptr;
}

std::shared_ptr<AsyncLoad> LoadAsync(std::string path, const Type& type) {
    auto operation = std::make_shared<AsyncLoad>();
    MainThread::Post([operation, path = std::move(path), &type] {
        operation->result = Load(path, type);
        operation->isDone = true;
    });
    return operation;
}

void Refresh() { known.folder.clear(); }

static void UnloadUnusedFrom(int frame) {
    if (Time::Frame() < frame) return MainThread::Post([=] { UnloadUnusedFrom(frame); });
    auto isUnused = [](const auto& entry) { return !entry.second || entry.second.CountHolders() == 1; };
    // What goes now lets go of others.
    if (std::erase_if(TheKnown().loaded, isUnused)) UnloadUnusedFrom(Time::Frame() + 1);
}

// What is being destroyed holds its assets until the end of the frame, which may have to begin yet.
void UnloadUnused() { UnloadUnusedFrom(Time::Frame() + 2); }

void Unload(Ref<Object> asset) {
    std::erase_if(TheKnown().loaded, [&](const auto& entry) { return entry.second == asset; });
    Destroy(asset);
}

}

}
