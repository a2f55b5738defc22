// Preloaded into the game: a file in the folder $MISHAPS is a mishap that comes with the next picture.
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include <SDL.h>
#include <SDL_syswm.h>
#include <dlfcn.h>

extern "C" void SDL_GL_SwapWindow(SDL_Window* window) {
  static const auto swap = reinterpret_cast<decltype(&SDL_GL_SwapWindow)>(dlsym(RTLD_NEXT, "SDL_GL_SwapWindow"));
  static const std::filesystem::path mishaps = std::getenv("MISHAPS");
  if (std::filesystem::remove(mishaps / "failure")) throw std::runtime_error("the graphics device is lost");
  if (std::filesystem::remove(mishaps / "refusal")) {
    SDL_SysWMinfo about;
    SDL_VERSION(&about.version);
    SDL_GetWindowWMInfo(window, &about);
    XDeleteProperty(about.info.x11.display, 1, 1);  // of a window that is gone
  }
  swap(window);
}
