#include <algorithm>
#include <iostream>
#include <string_view>

#include <SDL.h>

#include "app/game/typing.hpp"
#include "app/host/host.hpp"
#include "app/host/warm_up.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/gpu/picture.hpp"
#include "engine/gpu/window.hpp"
#include "engine/input/keyboard.hpp"
#include "engine/sound/speakers.hpp"
#include "engine/view/screen.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"

using namespace ladle;

namespace {

constexpr int mouse = 0;

/// Keeps the frames to the device's rate where the display does not, and rests while nobody can see the game.
class Pace {
 public:
  Pace(Host& host, Window& window)
      : clock_(host.loop().clock()), device_(host.container().get<Device>()), window_(window) {}

  void begin() { began_ = clock_.stopwatch(); }
  /// The frame has been light so far, and there is time for work that can wait.
  bool hasTimeToSpare() const { return clock_.stopwatch() - began_ < lightFrame; }
  void end() const {
    double beat = isHidden() ? hiddenBeat : 1.0 / std::max(device_.frameRate(), 1);
    double left = beat - (clock_.stopwatch() - began_);
    if (left > displayJitter) SDL_Delay(Uint32(left * 1000));
  }
  bool isHidden() const { return SDL_GetWindowFlags(window_.handle()) & SDL_WINDOW_MINIMIZED; }

 private:
  static constexpr double hiddenBeat = 0.05, displayJitter = 0.002, lightFrame = 0.004;
  const Clock& clock_;
  const Device& device_;
  const Window& window_;
  double began_ = 0;
};

/// Brings what the window hears to the game, in pixels from the bottom left corner.
class Ears {
 public:
  Ears(Host& host, Window& window) : host_(host), window_(window), typing_(host.container().get<Keyboard>(), window) {}

  /// False when the player closes the window.
  bool listen() {
    typing_.follow();
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
      if (event.type == SDL_QUIT) return false;
      if (!typing_.hear(event)) hear(event);
    }
    return true;
  }

 private:
  glm::vec2 pixel(float x, float y) const {
    float density = window_.density();
    return {x * density, float(window_.target().size.y) - y * density};
  }
  glm::vec2 pixel(const SDL_TouchFingerEvent& finger) const {
    glm::vec2 size(window_.target().size);
    return {finger.x * size.x, (1 - finger.y) * size.y};
  }

  void hear(const SDL_Event& event) {
    Input& input = host_.input();
    switch (event.type) {
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
          input.press(mouse, pixel(float(event.button.x), float(event.button.y)));
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID)
          input.move(mouse, pixel(float(event.motion.x), float(event.motion.y)));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
          input.release(mouse, pixel(float(event.button.x), float(event.button.y)));
        break;
      case SDL_MOUSEWHEEL: {
        int x, y;
        SDL_GetMouseState(&x, &y);
        host_.turnWheel(pixel(float(x), float(y)), glm::vec2(event.wheel.x, event.wheel.y));
        break;
      }
      case SDL_FINGERDOWN:
        input.press(finger(event.tfinger), pixel(event.tfinger));
        break;
      case SDL_FINGERMOTION:
        input.move(finger(event.tfinger), pixel(event.tfinger));
        break;
      case SDL_FINGERUP:
        input.release(finger(event.tfinger), pixel(event.tfinger));
        break;
      case SDL_KEYDOWN:
        if (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK) input.pressBack();
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) host_.setHidden(true);
        if (event.window.event == SDL_WINDOWEVENT_RESTORED) host_.setHidden(false);
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) input.cancelAll();  // their places mean others now
        break;
    }
  }
  static int finger(const SDL_TouchFingerEvent& event) { return 1 + int(event.fingerId % 50); }

  Host& host_;
  Window& window_;
  Typing typing_;
};

bool readArguments(int count, char** arguments, Host::Settings& settings) {
  settings.session.buildType = BuildType::CustomerRelease;
  for (int i = 1; i < count; ++i) {
    const std::string_view option = arguments[i];
    if (option == "--develop")
      settings.session.buildType = BuildType::Development;
    else if (option == "--data" && i + 1 < count)
      settings.data = arguments[++i];
    else if (option == "--cloud" && i + 1 < count)
      settings.sharedCloud = arguments[++i];
    else
      return false;
  }
  return true;
}

}  // namespace

int main(int count, char** arguments) {
  Host::Settings settings;
  if (!readArguments(count, arguments, settings)) {
    std::cerr
        << "copper-ladle [--develop] [--data DIR] [--cloud DIR]\n"
           "With --develop it is a development build, which has the console. Games with different --data and the\n"
           "same --cloud are two devices that can sign in to one account.\n";
    return 1;
  }
  try {
    if (settings.data.empty()) settings.data = SystemDevice::usualDataFolder();
    settings.content = {packedFolder() / "carried"};
    settings.cloud = packedFolder() / "cloud";
    settings.seed = std::uint64_t(DeviceClock().utc().time_since_epoch().count());
    settings.answersStartQuestions = false;
    settings.speakers = &Speakers::open;
    settings.device = [&](Preferences& kept) { return std::make_unique<SystemDevice>(settings.data.string(), kept); };
    Host host(std::make_unique<DeviceClock>(), settings);
    Window window("Copper Ladle", {540, 960}, Window::Kind::OnScreen);
    window.setIcon(readPngFile(host.content().file("boot/emblem.png")));
    Screen screen(host.content(), host.atlas(), host.icons(), WorldRenderer::Smoothing::Samples);
    Ears ears(host, window);
    Pace pace(host, window);
    WarmUp warmUp(host);
    while (ears.listen()) {
      pace.begin();
      DrawTarget target = window.target();
      host.stage().setScreen(glm::vec2(target.size));
      host.frame();
      while (pace.hasTimeToSpare() && warmUp.step()) continue;
      if (!pace.isHidden()) {
        screen.draw(host.stage(), host.interface(), target);
        window.present();
      }
      pace.end();
    }
    host.leave();
  } catch (const std::exception&) {
    std::string reason = console::describe(std::current_exception());
    std::cerr << "Copper Ladle cannot start: " << reason << "\n";
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Copper Ladle cannot start", reason.c_str(), nullptr);
    return 1;
  }
}
