#pragma once

#include <filesystem>
#include <istream>
#include <memory>
#include <ostream>

#include "framework/container/storage/DataSource.h"

namespace Modules::Halvex {

// Plain files. What can't be done throws InputOutputError.
class IFileSystemStorage {
public:
    using Path = std::filesystem::path;
    virtual ~IFileSystemStorage() = default;
    virtual Path GetRootPath(StorageScope scope) = 0;
    virtual bool FileExists(const Path& file) = 0;
    // Makes a file, or empties one that exists.
    virtual std::unique_ptr<std::ostream> CreateFile(const Path& file) = 0;
    virtual std::unique_ptr<std::istream> OpenFile(const Path& file) = 0;
    virtual void DeleteFile(const Path& file) = 0; // a missing one is fine
    // These two fail when the target exists.
    virtual void CopyFile(const Path& source, const Path& destination) = 0;
    virtual void MoveFile(const Path& source, const Path& destination) = 0;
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
};

}
