/*
 * Has the X server itself fill what a growing window uncovers; under other video systems nothing
 * is done.
 */
#include "engine/graphics/WindowGround.h"

#include <SDL_syswm.h>

namespace Engine::Window {

void SetGround([[maybe_unused]] SDL_Window* window, [[maybe_unused]] Color color) {
#ifdef SDL_VIDEO_DRIVER_X11
    SDL_SysWMinfo info;
    // SDL fills the struct in only when it carries the version built against.
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    Color32 ground = ToColor32(color);
    XSetWindowAttributes attributes{};
    attributes.background_pixel = 0xff000000 | ground.r << 16 | ground.g << 8 | ground.b;
    attributes.bit_gravity = NorthWestGravity;
    XChangeWindowAttributes(info.info.x11.display, info.info.x11.window, CWBackPixel | CWBitGravity, &attributes);
#endif
}

}
