#include <csignal>
#include <cstdlib>
#include <iostream>
#include <memory>
#include <string>
#include <string_view>

#include <SDL.h>
#include <pthread.h>
#include <sys/prctl.h>
#include <unistd.h>

#include "app/game/ears.hpp"
#include "app/game/pace.hpp"
#include "app/host/cannot_start.hpp"
#include "app/host/host.hpp"
#include "app/host/warm_up.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/gpu/picture.hpp"
#include "engine/gpu/window.hpp"
#include "engine/sound/speakers.hpp"
#include "engine/view/screen.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"

using namespace ladle;

namespace {

/// A terminal that closes ends the game as any other end does: SDL takes SIGTERM for the player's wish. Under nohup it
/// goes on. And whoever reads our warnings may leave before us.
void heedTheTerminal() {
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
  std::signal(SIGPIPE, SIG_IGN);
}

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

std::filesystem::path usualDataFolder() {
  const std::string folder = SystemDevice::usualDataFolder();
  if (folder.empty()) throw CannotStart("there is no home folder: start the game with --data DIR", "noHome", {});
  return folder;
}

std::unique_ptr<Window> openWindow() {
  try {
    return std::make_unique<Window>("Copper Ladle", glm::ivec2(540, 960), Window::Kind::OnScreen);
  } catch (const std::runtime_error& failure) {
    throw CannotStart(failure.what(), "cannotDraw", {{"reason", failure.what()}});
  }
}

/// SDL shows it in another process, which ends with this one, as at a logout. None of our threads is there, so whatever
/// waits for them at a program's end would do so for ever when the display goes.
void showDialog(const std::string& title, const std::string& reason) {
  if (Window::isGone()) return;
  SDL_Quit();  // from now on signals end the program, and the screen may lock itself
  pthread_atfork(nullptr, nullptr, [] {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    std::atexit([] { _exit(1); });
  });
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), reason.c_str(), nullptr);
}

/// In his device's language: the one that he has chosen lies in the data folder, which may be another game's. The title
/// is a text of "Start".
void tellOf(const std::string& trouble, const std::exception& failure, const Host::Settings& settings) {
  std::string title = "Copper Ladle", reason = console::describe(std::current_exception());
  std::cerr << title << ": " << reason << "\n";
  try {
    Preferences unkept;
    Content content(settings.content);
    const auto texts =
        makeOwned<StringTables>(std::make_unique<ContentTexts>(content), SystemDevice("", unkept).locale());
    if (texts->has("Start", trouble)) title = texts->text("Start", trouble);
    if (auto* known = dynamic_cast<const CannotStart*>(&failure)) reason = known->told(*texts);
  } catch (const std::exception&) {  // then in English
  }
  showDialog(title, reason);
}

/// Whatever has failed takes no progress with it. The player is told of that, not of what else fails now.
void leaveInTrouble(Host& host) {
  try {
    host.leave();
  } catch (const std::exception&) {
    console::report(std::current_exception(), "leaving the game");
  }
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
  heedTheTerminal();
  if (settings.session.buildType == BuildType::CustomerRelease) console::setEcho(console::Echo::Warnings);
  SDL_SetHint(SDL_HINT_APP_NAME, "Copper Ladle");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // who comes from another window need not tap twice
  std::string trouble = "cannotStart";
  try {
    settings.content = {packedFolder() / "carried"};
    if (settings.data.empty()) settings.data = usualDataFolder();
    settings.cloud = packedFolder() / "cloud";
    settings.seed = std::uint64_t(DeviceClock().utc().time_since_epoch().count());
    settings.answersStartQuestions = false;
    settings.speakers = &Speakers::open;
    settings.device = [&](Preferences& kept) { return std::make_unique<SystemDevice>(settings.data.string(), kept); };
    Host host(std::make_unique<DeviceClock>(), settings);
    const std::unique_ptr<Window> opened = openWindow();
    Window& window = *opened;
    window.setIcon(readPngFile(host.content().file("boot/emblem.png")));
    using enum WorldRenderer::Smoothing;
    Screen screen(host.content(), host.atlas(), host.icons(), window.isSoftware() ? Off : Samples);
    Ears ears(host, window);
    Pace pace(host, window);
    WarmUp warmUp(host);
    trouble = "cannotGoOn";
    try {
      while (ears.listen()) {
        pace.begin();
        DrawTarget target = window.target();
        host.stage().setScreen(glm::vec2(target.size));
        host.frame();
        while (pace.hasTimeToSpare() && warmUp.step()) continue;
        if (!window.isMinimised()) {
          screen.draw(host.stage(), host.interface(), target);
          window.present();
        }
        pace.end();
      }
    } catch (const std::exception&) {
      leaveInTrouble(host);
      throw;
    }
    host.leave();
  } catch (const std::exception& failure) {
    tellOf(trouble, failure, settings);
    return 1;
  }
}
