/*
 * Opens the decoders' library beside the program on first use, and falls back to functions that
 * refuse films and return empty pictures.
 */
#include "engine/media/Codecs.h"

#include <dlfcn.h>
#include <filesystem>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace Engine {

static const Codecs none{
    [](const std::string&) -> std::shared_ptr<Film> { throw InvalidDataError("No films can be read."); },
    [](std::span<const std::uint8_t>) { return DecodedPicture(); }};

const Codecs& Codecs::Get() {
    static const Codecs& opened = []() -> const Codecs& {
        std::error_code error;
        auto folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
        void* library = dlopen((folder / "libcodecs.so").c_str(), RTLD_NOW);
        void* found = library ? dlsym(library, "codecs") : nullptr;
        // The symbol has to be a Codecs object itself, with the same layout as here, as the cast
        // checks nothing.
        if (found) return *static_cast<const Codecs*>(found);
        Log::Error(std::string("Films and photographs can't be read: ") + dlerror());
        return none;
    }();
    return opened;
}

}
