#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

#include "app/host/data_folder_lock.hpp"
#include "engine/content/content.hpp"
#include "engine/device/device.hpp"
#include "engine/device/preferences.hpp"
#include "engine/device/string_tables.hpp"
#include "engine/input/input.hpp"
#include "engine/paint/atlas.hpp"
#include "engine/paint/icons.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/world_touches.hpp"
#include "foundation/logging/error_watch.hpp"
#include "game/data/session_info.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/loop.hpp"
#include "kernel/random.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle {

inline namespace startup {
class Session;
}
namespace universe {
class WorldManager;
}

/// The running game without a window: everything it stands on, wired together once, and the game itself on top. The
/// game program adds a window and speakers; the driver plays it as it is.
class Host {
 public:
  struct Settings {
    std::filesystem::path data;                  // where the player's progress lies
    std::vector<std::filesystem::path> content;  // all of it, see assetFolders()
    std::uint64_t seed = 1;
    std::function<std::unique_ptr<Speakers>()> speakers;               // none: silence
    std::function<std::unique_ptr<Device>(Preferences& kept)> device;  // none: one that nobody holds
    /// The content lies here in bundles, but for what the program carries; see packedFolder().
    std::filesystem::path cloud{};
    /// In step, a run depends on nothing but its seed.
    Loop::Background background = Loop::Background::Threads;
    SessionInfoArguments session{.buildType = BuildType::Development};
    zeph::IErrorWatch* errorWatch = nullptr;  // must outlive the host
    Platform platform = Platform::Android;    // a desktop counts as one
    /// Nobody waits for the player to accept the terms, or to pick a version or tutorials.
    bool answersStartQuestions = true;
    /// When all is bound and nothing has begun: for those who want a service to be broken from the start.
    std::function<void(Host&)> beforeStart{};
    /// Accounts and their documents lie here, not among the data: games that share it are devices of one cloud.
    std::filesystem::path sharedCloud{};
  };

  /// Throws CannotStart when the game has no content, or another one runs on the data folder.
  Host(std::unique_ptr<Clock> clock, const Settings& settings);
  /// Ends the game where it stands; call leave() first to end it as a player would.
  ~Host();

  Loop& loop() { return loop_; }
  Stage& stage() { return stage_; }
  Input& input() { return input_; }
  Content& content() { return content_; }
  Prefabs& prefabs() { return prefabs_; }
  Atlas& atlas() { return atlas_; }
  Icons& icons() { return icons_; }
  const Interface& interface() const { return interface_; }
  Interface& interface() { return interface_; }
  const WorldTouches& world() const { return world_; }
  /// The mouse's wheel, in notches to the right and forwards: it scrolls what lies under it, or zooms the world.
  void turnWheel(glm::vec2 pixel, glm::vec2 notches);
  /// Of the project: what outlives every session. Its signal bus hears them all.
  Container& container() { return *container_; }

  /// The world that the player is in. Absent until the game has begun: content and saves come first.
  universe::WorldManager* activeWorld() const;
  /// He is in one, and the loading screen has gone.
  bool isPlaying() const;

  /// One frame of the loop. If there was none for long, the computer has slept or the program was stopped: then the
  /// game was paused since the last one.
  void frame();
  /// The player puts the game away, or takes it up again. Saying it twice changes nothing. There may be frames between
  /// the two, for what was begun.
  void pause(bool isPaused);
  /// Nobody sees the window: the restaurant goes on in silence, and at its full pace however rarely frame() comes.
  void setHidden(bool isHidden);
  /// Pauses, and lets the saves that are under way come to their end, within reason.
  void leave();

 private:
  void bindEngine(const Settings& settings);
  void adapt();

  DataFolderLock lock_;
  Loop loop_;
  Content content_;
  Prefabs prefabs_;
  Stage stage_;
  Input input_;
  Interface interface_;
  WorldTouches world_;
  Preferences preferences_;
  std::unique_ptr<Device> device_;
  Owned<StringTables> texts_;
  CrashReports crashes_;
  Random random_;
  Atlas atlas_;
  Icons icons_;
  Mixer mixer_;
  std::unique_ptr<Container> container_;
  Owned<Session> session_;
  bool isPaused_ = false, isHidden_ = false;
  double lastFrame_, missed_ = 0;  // on the stopwatch; seconds for which no frame has lasted
  Subscriptions sounds_, ticks_;
};

}  // namespace ladle
