#include "framework/container/storage/FileSystemStorage.h"

#include <fstream>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/KeptFile.h"
#include "framework/container/storage/StorageService.h"

namespace Modules::Halvex {

namespace Log = Engine::Log;
using Path = IFileSystemStorage::Path;

Engine::Bytes IFileSystemDataProvider::ContentOf(const Path& file) {
    auto stream = OpenFile(file);
    Engine::Bytes content{std::istreambuf_iterator<char>(*stream), {}};
    if (stream->bad()) throw Engine::InputOutputError("'" + file.string() + "' can't be read.");
    return content;
}

static Path Beside(const Path& file, const char* mark) {
    return file.parent_path() / (file.stem().string() + mark + file.extension().string());
}
static Path NextOf(const Path& file) { return Beside(file, "_tmp"); }
// Where the old content lies until the new one has its place; it stays there only when somebody wants it.
static Path OldOf(const Path& file, const Path& previous) { return previous.empty() ? Beside(file, "_old") : previous; }

void IFileSystemDataProvider::ReadKept(
    const Path& newest, const Path& previous, const std::function<void(Engine::Bytes)>& take) {
    for (const Path& file : {newest, OldOf(newest, previous)}) {
        if (!FileExists(file)) continue;
        std::string name = " file '" + file.string() + "'";
        Engine::Bytes content;
        if (!Log::Guard([&] { content = ContentOf(file); }, "Failed to load" + name)) continue;
        if (Log::Guard([&] { take(std::move(content)); }, "Failed to deserialize object from" + name)) return;
        if (file != newest) return;
        // Out of the way, or the next save would put it in the good copy's place.
        auto setAside = [&] {
            Path damaged = file.string() + ".damaged";
            DeleteFile(damaged);
            MoveFile(file, damaged);
        };
        Log::Guard(setAside, "Failed to set aside" + name);
    }
}

bool IFileSystemDataProvider::WriteKept(const Path& file, const Path& previous, const Engine::Bytes& content) {
    auto write = [&] {
        Path next = NextOf(file);
        auto stream = CreateFile(next);
        stream->write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
        if (!stream->flush()) throw Engine::InputOutputError("'" + next.string() + "' can't be written.");
        stream.reset();
        if (!FileExists(file)) return MoveFile(next, file);
        Path old = OldOf(file, previous);
        DeleteFile(old);
        MoveFile(file, old);
        try {
            MoveFile(next, file);
        } catch (...) {
            MoveFile(old, file);
            throw;
        }
        if (previous.empty()) DeleteFile(old);
    };
    return Log::Guard(write, "Failed to save file '" + file.string() + "'");
}

void IFileSystemDataProvider::DeleteKept(const Path& file, const Path& previous) {
    for (const Path& each : {NextOf(file), file, OldOf(file, previous)}) DeleteFile(each);
}

template <class Stream> static std::unique_ptr<Stream> Open(const Path& file) {
    auto stream = std::make_unique<Stream>(file, std::ios::binary);
    if (!*stream) throw Engine::InputOutputError("'" + file.string() + "' can't be opened.");
    return stream;
}

Path CommonFileSystemStorage::GetRootPath(StorageScope scope) { return ActiveStorage()->GetScopeLocation(scope); }
bool CommonFileSystemStorage::FileExists(const Path& file) { return Engine::Files::Exists(file); }
std::unique_ptr<std::ostream> CommonFileSystemStorage::CreateFile(const Path& file) {
    return Open<std::ofstream>(file);
}
std::unique_ptr<std::istream> CommonFileSystemStorage::OpenFile(const Path& file) { return Open<std::ifstream>(file); }
void CommonFileSystemStorage::DeleteFile(const Path& file) { Engine::Files::Delete(file); }
void CommonFileSystemStorage::CopyFile(const Path& source, const Path& destination) {
    Engine::Files::Copy(source, destination);
}
void CommonFileSystemStorage::MoveFile(const Path& source, const Path& destination) {
    Engine::Files::Move(source, destination);
}
bool CommonFileSystemStorage::DirectoryExists(const Path& folder) { return Engine::Files::FolderExists(folder); }
void CommonFileSystemStorage::CreateDirectory(const Path& folder) { Engine::Files::CreateFolder(folder); }
void CommonFileSystemStorage::DeleteDirectory(const Path& folder) { Engine::Files::DeleteFolder(folder); }

void CommonFileSystemStorage::ReadKept(
    const Path& file, const Path& previous, const std::function<void(Engine::Bytes)>& take) {
    Engine::KeptFile(file, previous).Read(take);
}
bool CommonFileSystemStorage::WriteKept(const Path& file, const Path& previous, const Engine::Bytes& content) {
    Engine::KeptFile kept(file, previous);
    kept.Write(content);
    if (kept.Finish()) return true;
    kept.Forget(); // who hears that it isn't saved may put something else there
    return false;
}
void CommonFileSystemStorage::DeleteKept(const Path& file, const Path& previous) {
    Engine::KeptFile(file, previous).Delete();
    if (!previous.empty()) DeleteFile(NextOf(file)); // earlier versions may have left it
}
Engine::Bytes CommonFileSystemStorage::ContentOf(const Path& file) { return Engine::KeptFile::ContentOf(file); }

}
