#pragma once

#include <filesystem>
#include <functional>
#include <istream>
#include <memory>
#include <ostream>

#include "framework/container/storage/DataSource.h"

namespace Modules::Halvex {

// Plain files. What can't be done throws InputOutputError.
class IFileSystemDataProvider {
public:
    using Path = std::filesystem::path;
    virtual ~IFileSystemDataProvider() = default;
    virtual bool FileExists(const Path& file) = 0;
    // Makes a file, or empties one that exists.
    virtual std::unique_ptr<std::ostream> CreateFile(const Path& file) = 0;
    virtual std::unique_ptr<std::istream> OpenFile(const Path& file) = 0;
    virtual void DeleteFile(const Path& file) = 0; // a missing one is fine
    // These two fail when the target exists.
    virtual void CopyFile(const Path& source, const Path& destination) = 0;
    virtual void MoveFile(const Path& source, const Path& destination) = 0;

    // For what must be there tomorrow. The content before it is kept in a second file, if that has a path. Failures are
    // logged. These use the calls above; a file system that knows a safer way overrides them.
    // Hands over the newest content that there is. Whoever can't use it throws and gets the one before it.
    virtual void ReadKept(const Path& file, const Path& previous, const std::function<void(Engine::Bytes)>& take);
    // False when the content couldn't be written. "Card_tmp.dat" beside "Card.dat" has it until it is whole.
    virtual bool WriteKept(const Path& file, const Path& previous, const Engine::Bytes& content);
    virtual void DeleteKept(const Path& file, const Path& previous);
    // The content of a file that was kept.
    virtual Engine::Bytes ContentOf(const Path& file);
};

class IFileSystemStorage : public IFileSystemDataProvider {
public:
    virtual Path GetRootPath(StorageScope scope) = 0;
};

class IHierarchicalFileSystemStorage : public IFileSystemStorage {
public:
    virtual bool DirectoryExists(const Path& folder) = 0;
    virtual void CreateDirectory(const Path& folder) = 0; // with everything above it
    virtual void DeleteDirectory(const Path& folder) = 0; // with everything in it
};

// The device's files, below the folders that the active host's storage service names.
class CommonFileSystemStorage : public IHierarchicalFileSystemStorage {
public:
    Path GetRootPath(StorageScope scope) override;
    bool FileExists(const Path& file) override;
    std::unique_ptr<std::ostream> CreateFile(const Path& file) override;
    std::unique_ptr<std::istream> OpenFile(const Path& file) override;
    void DeleteFile(const Path& file) override;
    void CopyFile(const Path& source, const Path& destination) override;
    void MoveFile(const Path& source, const Path& destination) override;
    bool DirectoryExists(const Path& folder) override;
    void CreateDirectory(const Path& folder) override;
    void DeleteDirectory(const Path& folder) override;
    void ReadKept(const Path& file, const Path& previous, const std::function<void(Engine::Bytes)>& take) override;
    bool WriteKept(const Path& file, const Path& previous, const Engine::Bytes& content) override;
    void DeleteKept(const Path& file, const Path& previous) override;
    Engine::Bytes ContentOf(const Path& file) override;
};

}
