#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Encoding.h"

namespace Engine {

class SceneObject;

// A file as it is.
class TextAsset : public Asset {
public:
    TextAsset() = default;
    explicit TextAsset(Bytes bytes) : bytes(std::move(bytes)) {}
    TextAsset* Copy() const override { return new TextAsset(bytes); }
    const Bytes& GetBytes() const { return bytes; }
    std::string GetText() const;

private:
    Bytes bytes;
    DESCRIBE(TextAsset, Asset)
};

// Everything below assets/Resources, by path without the ending. The same path gives the same object to everybody.
// What is missing or malformed is named in the log, and the answer is empty.
namespace Resources {

Object* Load(std::string_view path, const Type& type);
template <class T> Ref<T> Load(std::string_view path) { return dynamic_cast<T*>(Load(path, TypeOf<T>())); }
// Whether there is such a file, without a word when there is none.
bool Has(std::string_view path);
// The paths of all files with this name, wherever they lie, by the alphabet.
std::vector<std::string> PathsOf(std::string_view name);
// The path that a loaded asset came from; empty for one that was made in code.
std::string PathOf(const Object& asset);
template <class T> Ref<T> Find(std::string_view name) {
    for (const std::string& path : PathsOf(name))
        if (Ref<T> found = Load<T>(path)) return found;
    return {};
}
// Every path in a folder, below it too.
std::vector<std::string> List(std::string_view folder = {});

// An asset that is ready in a later frame.
struct AsyncLoad {
    bool isDone = false;
    Ref<Object> result;
};
std::shared_ptr<AsyncLoad> LoadAsync(std::string path, const Type& type);

// Forgets a loaded asset; handles on it answer "missing".
void Unload(Ref<Object> asset);
// Drops the assets that nobody holds any more, over the next frames. Object templates stay, since nobody counts the
// handles on objects.
void UnloadUnused();
// Looks at the folder anew when files have come or gone.
void Refresh();

// How files with an ending become assets. Throws what is wrong with the content.
using Reader = std::function<Object*(const std::string& path, const Bytes& content)>;
struct ReaderRegistration {
    ReaderRegistration(std::initializer_list<const char*> endings, Reader reader);
};

}

}
