/*
 * Runs the game on a virtual clock and turns each command line into a JSON answer, with exceptions
 * becoming errors. Opening builds a Host from the settings, subscribes to its signals and loop,
 * and lets frames pass until the game is playing, a crash dialog waits or patience runs out.
 * Closing drops what hangs on the Host before the Host itself. The calendar goes through a file in
 * the data folder, while errors, signals and sounds are collected in the driver and so outlast a
 * closed game.
 */
#include "app/driver/driver.hpp"

#include <algorithm>
#include <fstream>

#include "app/driver/command.hpp"
#include "app/driver/logged_errors.hpp"
#include "app/host/host.hpp"
#include "engine/gpu/window.hpp"
#include "engine/view/screen.hpp"
#include "foundation/recovery/crash_ui.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/universe/world_manager.hpp"
#include "kernel/signals.hpp"
#include "kernel/time_zone.hpp"

namespace ladle {
namespace {

constexpr const char* clockFile = "driver-clock";
constexpr double patience = 90;  // seconds that the game may need to begin

void help(Driver&, Words&, JsonNode& answer) {
  JsonNode all = JsonNode::list();
  for (auto& [name, command] : Commands::all()) all.add(name + " " + command.parameters);
  answer.set("commands", std::move(all));
}

const Commands commands{{"help", "", help}};

}  // namespace

Driver::Driver(Settings settings) : settings_(std::move(settings)), errors_(std::make_unique<LoggedErrors>()) {
  std::filesystem::create_directories(settings_.data);
  if (!settings_.recording.empty()) recording_ = std::make_unique<Recording>(settings_.recording);
  if (!settings_.zone.empty()) zone_ = std::make_unique<DeviceZone>(settings_.zone);
  // This is only for a data folder without a kept clock: a number that can be read from the file
  // replaces it, and a failed read leaves it as it is.
  Utc now = settings_.now.value_or(VirtualClock().utc());
  std::ifstream kept(settings_.data / clockFile);
  if (long long microseconds; kept >> microseconds) now = Utc(std::chrono::microseconds(microseconds));
  open(now);
}

Driver::~Driver() {
  if (host_) close();
}

std::string Driver::answer(const std::string& line) {
  JsonNode answer = JsonNode::object();
  answer.set("ok", true);
  try {
    obey(line, answer);
    // The command may have closed the game, hence the checks of host_. If it reloaded the session,
    // the next command should find a world again.
    if (host_ && isReloaded_) waitForTheWorld();
    if (host_) keepClock();
  } catch (const std::exception& failure) {
    // Begun anew, so that fields set before the failure are not mixed with the error.
    answer = JsonNode::object();
    answer.set("ok", false);
    answer.set("error", failure.what());
  }
  return toJson(answer);
}

void Driver::obey(const std::string& line, JsonNode& answer) {
  Words words(line);
  std::string name = words.next("a command; try \"help\"");
  auto known = Commands::all().find(name);
  if (known == Commands::all().end()) throw Command::Failure("there is no command \"" + name + "\"; try \"help\"");
  const Command& command = known->second;
  command.run(*this, words, answer);
  // Only the command knows how many words it takes, so leftovers show after it has run. What it
  // did stands, although the answer is an error.
  if (!words.isEmpty())
    throw Command::Failure("what is \"" + words.rest() + "\"? Usage: " + name + " " + command.parameters);
}

// While the Host is being constructed host_ is still empty, yet the commands in atStart need it;
// opening_ serves them until then.
Host& Driver::host() const {
  if (opening_) return *opening_;
  if (!host_) throw Command::Failure("the game is over");
  return *host_;
}

universe::WorldManager& Driver::world() const {
  if (auto* world = host().activeWorld()) return *world;
  throw Command::Failure("the player is in no world yet");
}

Container& Driver::container() const {
  return world().World();
}

void Driver::open(Utc now) {
  Host::Settings game;
  game.data = settings_.data;
  game.content = settings_.content;
  game.seed = settings_.seed;
  game.device = [this](Preferences&) {
    auto device = std::make_unique<HeadlessDevice>();
    device->setLocale(settings_.locale);
    // The path is made canonical first, so that one such as "." still yields the folder's real
    // name.
    if (!settings_.sharedCloud.empty()) device->setId(std::filesystem::canonical(settings_.data).filename());
    return device;
  };
  game.cloud = settings_.cloud;
  game.sharedCloud = settings_.sharedCloud;
  game.background = Loop::Background::InStep;
  game.session.buildType = settings_.build;
  game.session.disableTutorials = settings_.tutorials == Tutorials::Off;
  game.session.disableCalendar = settings_.calendar == Calendar::Off;
  game.errorWatch = errors_.get();
  game.platform = settings_.platform;
  game.answersStartQuestions = !settings_.watchesStart;
  // Called from within the Host's making, so a command that fails here makes open() fail.
  game.beforeStart = [this](Host& host) {
    opening_ = &host;
    JsonNode unread;
    // Walks over a copy, since a command can change the settings, and with them this list.
    for (const std::string& line : std::vector(settings_.atStart)) obey(line, unread);
  };
  auto clock = std::make_unique<VirtualClock>(now);
  // The reference is taken before the clock is moved into the Host; the move hands over the
  // pointer, and the clock itself stays where it is.
  game.speakers = [this, &time = *clock] { return std::make_unique<Ear>(time, heard_, recording_.get()); };
  if (zone_) clock->setZone(deviceZoneAt(now));
  try {
    host_ = std::make_unique<Host>(std::move(clock), game);
  } catch (...) {
    // Otherwise host() would go on answering with a Host that was never finished.
    opening_ = nullptr;
    throw;
  }
  opening_ = nullptr;
  // Only marks the reload; answer() does the waiting once the command is through.
  reloads_ = host_->container().signals().on<zeph::SessionReloadStarted>([this] {
    isReloaded_ = true;
    if (settings_.everyFrame) settings_.everyFrame(*this);
  });
  observer_ = host_->container().signals().observe(
      [this](const AnySignal& signal) { fired_.add({std::string(signal.name()), signal.json()}); });
  // The zone's offset changes with the date, so it is worked out anew each frame, as time may run
  // across a change to or from summer time.
  if (zone_) summerTime_ = host_->loop().on(Phase::Input, [this] { setClock(host_->loop().clock().utc()); });
  if (settings_.everyFrame) frames_ = host_->loop().on(Phase::Draw, [this] { settings_.everyFrame(*this); });
  host_->stage().setScreen(glm::vec2(settings_.screen));
  host_->loop().frame();
  waitForTheWorld();
  keepClock();
}

/// Or for a dialog that says why there will be none.
void Driver::waitForTheWorld() {
  auto isOpen = [](zeph::CrashUI* dialog) { return dialog && dialog->IsWaitingForThePlayer(); };
  // Asks for the dialogs anew each time, because one may appear during any frame.
  auto hasFailed = [&, &lasting = host_->stage().lasting()] {
    return std::ranges::any_of(lasting.getAll<zeph::CrashUI>(), isOpen);
  };
  Loop& loop = host_->loop();
  // Running out of patience is no failure here: the driver goes on, and world() throws if a
  // command needs a world that is not there.
  const double end = loop.clock().unscaledTime() + patience;
  while (!settings_.watchesStart && !host_->isPlaying() && !hasFailed() && loop.clock().unscaledTime() < end)
    loop.frame();
  isReloaded_ = false;
}

// The order matters: the game is left and its time kept while the Host still exists, then the
// subscriptions and the screen go, and the Host last. The window stays for the next game. Throws
// if the game is already over.
Utc Driver::close() {
  host().leave();
  keepClock();
  Utc end = host_->loop().clock().utc();
  observer_ = {};
  reloads_ = {};
  summerTime_ = {};
  frames_ = {};
  screen_ = nullptr;
  host_ = nullptr;
  return end;
}

// The cast holds because open() gives every Host a VirtualClock.
VirtualClock& Driver::clock() {
  return static_cast<VirtualClock&>(host().loop().clock());
}

void Driver::setClock(Utc now) {
  clock().setUtc(now);
  if (zone_) clock().setZone(deviceZoneAt(now));
}

// Written after each command that succeeds, not just at the end, so a run that breaks off still
// leaves its time behind. Truncating keeps it to the single number that the constructor reads.
void Driver::keepClock() {
  std::ofstream(settings_.data / clockFile, std::ios::trunc) << host_->loop().clock().utc().time_since_epoch().count();
}

// The window is made for the first picture only, the screen anew for each game, since it is built
// from that game's content and atlas.
const Screen& Driver::draw(const std::string& file) {
  Host& game = host();
  if (!window_) window_ = std::make_unique<Window>("Copper Ladle", settings_.screen, Window::Kind::OffScreen);
  if (!screen_)
    screen_ =
        std::make_unique<Screen>(game.content(), game.atlas(), game.icons(), WorldRenderer::Smoothing::DoubleSize);
  screen_->draw(game.stage(), game.interface(), window_->target());
  writePng(file, window_->target().read());
  return *screen_;
}

std::vector<std::string> Driver::takeErrors() {
  return errors_->take();
}

}  // namespace ladle
