#pragma once

#include <map>
#include <sstream>

#include "engine/core/Errors.h"
#include "framework/container/storage/FileSystemStorage.h"

// Files in memory, which can be full, or one of them stuck.
struct MemoryDisk : Modules::Halvex::IFileSystemStorage {
    std::map<Path, std::shared_ptr<std::stringstream>> files;
    bool isFull = false;
    Path refusesToMove;
    struct Stream : std::iostream {
        explicit Stream(std::shared_ptr<std::stringstream> file) : std::iostream(file->rdbuf()), file(file) {}
        std::shared_ptr<std::stringstream> file;
    };
    Path GetRootPath(Modules::Halvex::StorageScope scope) override {
        return scope == Modules::Halvex::StorageScope::Local ? "local" : "other";
    }
    bool FileExists(const Path& file) override { return files.contains(file); }
    std::unique_ptr<std::ostream> CreateFile(const Path& file) override {
        files[file] = std::make_shared<std::stringstream>();
        auto stream = std::make_unique<Stream>(files[file]);
        if (isFull) stream->setstate(std::ios::badbit);
        return stream;
    }
    std::unique_ptr<std::istream> OpenFile(const Path& file) override {
        return std::make_unique<std::istringstream>(files.at(file)->str());
    }
    void DeleteFile(const Path& file) override { files.erase(file); }
    void CopyFile(const Path& source, const Path& destination) override { files[destination] = files.at(source); }
    void MoveFile(const Path& source, const Path& destination) override {
        if (files.contains(destination) || source == refusesToMove) throw Engine::InputOutputError("taken");
        CopyFile(source, destination);
        DeleteFile(source);
    }
};
