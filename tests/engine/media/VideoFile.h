#pragma once

#include <cstdint>
#include <dlfcn.h>
#include <filesystem>
#include <stdexcept>
#include <vector>

// FFmpeg comes with a library of its own, which waits for the first film: every test is a process, and loading that
// took most of them longer than all else.
template <class... Arguments> void CallEncoder(const char* name, Arguments... arguments) {
    auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    void* library = dlopen((folder / "libencoders.so").c_str(), RTLD_NOW);
    if (!library) throw std::runtime_error(dlerror());
    reinterpret_cast<void (*)(Arguments...)>(dlsym(library, name))(arguments...);
}

// Writes a small MP4 film of plain pictures, each of one brightness.
inline void WriteVideo(const std::filesystem::path& path, const std::vector<int>& brightness, int width = 64,
    int height = 32, int perSecond = 10) {
    CallEncoder<const std::filesystem::path&, const std::vector<int>&>(
        "WriteVideo", path, brightness, width, height, perSecond);
}

// A JPEG picture with some pattern.
inline std::vector<std::uint8_t> EncodeJpeg(int width, int height) {
    std::vector<std::uint8_t> file;
    CallEncoder<int, int, std::vector<std::uint8_t>&>("EncodeJpeg", width, height, file);
    return file;
}
