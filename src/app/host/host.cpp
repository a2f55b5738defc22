#include "app/host/host.hpp"

#include <algorithm>
#include <thread>
#include <utility>

#include "app/host/cannot_start.hpp"
#include "app/host/start_questions.hpp"
#include "engine/content/spread.hpp"
#include "engine/input/keyboard.hpp"
#include "engine/paint/fonts.hpp"
#include "engine/prefab/prefab.hpp"
#include "engine/sound/speakers.hpp"
#include "engine/ui/button.hpp"
#include "game/composition/project_installer.hpp"
#include "game/data/saves/saves_under_way.hpp"
#include "game/startup/loading/loading_ui_system.hpp"
#include "game/universe/universe_manager.hpp"
#include "kernel/clock.hpp"

namespace ladle {
namespace {

constexpr double patience = 5;      // seconds that a player who leaves waits for the cloud at most
constexpr double longestHitch = 5;  // and that a busy computer may need for a frame

/// Without these, there is not even a dialog that could tell of it.
const std::vector<std::filesystem::path>& checked(const std::vector<std::filesystem::path>& folders) {
  for (const char* file : {ProjectInstaller::bootScene, "boot/loading.json", "boot/crash.json", "bundles.json"}) {
    auto has = [&](auto& folder) { return std::filesystem::is_regular_file(folder / file); };
    if (std::ranges::none_of(folders, has))
      throw CannotStart("the game's files are not complete: " + std::string(file) + " is missing" +
                            (folders.empty() ? "" : " from " + folders.back().string()),
                        "filesMissing", {{"file", file}});
  }
  return folders;
}

}  // namespace

Host::Host(std::unique_ptr<Clock> clock, const Settings& settings)
    : lock_(settings.data),
      loop_(std::move(clock)),
      content_(checked(settings.content)),
      prefabs_(content_),
      stage_(loop_, &content_),
      input_(loop_),
      interface_(stage_, input_),
      world_(stage_, input_, interface_),
      preferences_((settings.data / "preferences").string()),
      device_(settings.device ? settings.device(preferences_) : std::make_unique<HeadlessDevice>()),
      texts_(makeOwned<StringTables>(std::make_unique<ContentTexts>(content_), device_->locale())),
      crashes_((settings.data / "crashes.jsonl").string()),
      random_(settings.seed),
      atlas_(Fonts::shared()),
      icons_(atlas_, iconList(content_)),
      mixer_(loop_.clock(), content_, settings.speakers),
      container_(std::make_unique<Container>()),
      lastFrame_(loop_.clock().stopwatch()) {
  loop_.setBackground(settings.background);
  device_->setPlatform(settings.platform);
  device_->setDataFolder(settings.data.string());
  icons_.setFiles([this](std::string_view address) { return content_.file(address); });
  prefabs_.setPlaceholder("boot/placeholder.json");
  stage_.lasting().setInjector([this](Component& component) { container_->inject(component); });
  sounds_ += loop_.on(Phase::Draw, [this] { mixer_.update(); });
  sounds_ += interface_.tapped().add([this](Component& pressed) {
    const std::string_view sound = dynamic_cast<Pressable&>(pressed).sound();
    if (!sound.empty()) mixer_.play(sound);
  });

  bindEngine(settings);
  session_ = MakeSession(*container_);
  container_->bindInstance(*session_).as<BootScene, Session>();
  container_->install<ProjectInstaller>(
      ProjectFolders{settings.data, settings.content.back() / "bundles", settings.cloud, settings.sharedCloud},
      settings.session);
  if (settings.beforeStart) settings.beforeStart(*this);
  container_->start();
  session_->begin();
  if (settings.answersStartQuestions) {
    ticks_ += loop_.on(Phase::Update, [this, &loading = container_->get<LoadingUISystem>()] {
      if (loading.IsShown()) answerStartQuestions(stage_);
      if (Container* universe = session_->universe()) answerWorldQuestions(*universe);
    });
  }
  ticks_ += loop_.on(Phase::Input, [this] { lastFrame_ = loop_.clock().stopwatch(); });
  ticks_ += loop_.on(Phase::FixedStep, [this] { container_->fixedTick(); });
  ticks_ += loop_.on(Phase::Update, [this] { container_->tick(); });
  ticks_ += loop_.on(Phase::LateUpdate, [this] { container_->lateTick(); });
}

void Host::bindEngine(const Settings& settings) {
  if (settings.errorWatch) container_->bindInstance(*settings.errorWatch);
  container_->bindInstance<CrashReporter>(crashes_);
  container_->bindInstance(loop_);
  container_->bindInstance(loop_.clock());
  container_->bindInstance(content_);
  container_->bindInstance(prefabs_);
  container_->bindInstance(stage_);
  container_->bindInstance(input_);
  container_->bind<Keyboard>();
  container_->bindInstance(interface_);
  container_->bindInstance(world_);
  container_->bindInstance(preferences_);
  container_->bindInstance(*device_);
  container_->bindInstance(*texts_);
  container_->bindInstance(random_);
  container_->bindInstance(Fonts::shared());
  container_->bindInstance(atlas_);
  container_->bindInstance(icons_);
  container_->bindInstance(mixer_);
}

universe::WorldManager* Host::activeWorld() const {
  Container* session = session_->universe();
  return session ? session->get<universe::UniverseManager>().ActiveWorld() : nullptr;
}

bool Host::isPlaying() const {
  return activeWorld() && !container_->get<LoadingUISystem>().IsShown();
}

Host::~Host() {
  container_->dispose();
  // No frame comes any more that would do it. Components go before what they were given.
  for (auto scene = stage_.scenes().rbegin(); scene != stage_.scenes().rend(); ++scene) (*scene)->clear();
}

void Host::frame() {
  Clock& clock = loop_.clock();
  if (!isPaused_ && clock.stopwatch() - lastFrame_ > longestHitch) {
    pause(true);  // the clock still shows the last frame
    pause(false);
  }
  const double now = clock.stopwatch();
  auto isShort = [&] { return clock.isThorough() && now - clock.unscaledTime() - missed_ > Clock::thoroughFrame; };
  // Without a graphics chip there may be long between two pictures. Nobody's taps wait for those.
  constexpr double rare = 0.1;
  bool isRare = false;
  do {
    loop_.frame();
    isRare |= clock.unscaledDelta() > rare;
  } while (isShort() || (isRare && input_.isBehind()));
  if (!clock.isThorough()) missed_ = clock.stopwatch() - clock.unscaledTime();
}

void Host::pause(bool isPaused) {
  if (std::exchange(isPaused_, isPaused) == isPaused) return;
  if (isPaused)
    input_.cancelAll();  // nobody tells when they leave
  else
    loop_.clock().tick();  // in no frame, since nobody was there
  lastFrame_ = loop_.clock().stopwatch();
  stage_.pause(isPaused);
  adapt();
}

void Host::setHidden(bool isHidden) {
  if (std::exchange(isHidden_, isHidden) != isHidden) adapt();
}

void Host::adapt() {
  missed_ = loop_.clock().stopwatch() - loop_.clock().unscaledTime();
  mixer_.setResting(isPaused_ || isHidden_);
  loop_.clock().setThorough(isHidden_ && !isPaused_);
}

void Host::leave() {
  pause(true);
  const double start = loop_.clock().unscaledTime();
  auto& saves = container_->get<SavesUnderWay>();
  do {
    loop_.frame();
    if (loop_.background() == Loop::Background::Threads) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  } while (saves.isAny() && loop_.clock().unscaledTime() - start < patience);
}

void Host::turnWheel(glm::vec2 pixel, glm::vec2 notches) {
  constexpr float step = 60;  // pixels that a list moves for each notch
  if (!interface_.wheel(pixel, notches * step)) world_.wheel(pixel, notches.y);
}

}  // namespace ladle
