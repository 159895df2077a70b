#include "framework/container/storage/FileSystemStorage.h"

#include <fstream>

#include "engine/core/Errors.h"
#include "engine/device/Files.h"
#include "framework/container/storage/StorageService.h"

namespace Modules::Halvex {

using Path = IFileSystemStorage::Path;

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

}
