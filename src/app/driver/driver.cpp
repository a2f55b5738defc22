#include "app/driver/driver.hpp"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>

#include <unistd.h>

#include "app/host/host.hpp"
#include "app/rehearsal/paper_service.hpp"
#include "app/rehearsal/thrifty_player.hpp"
#include "engine/bundles/bundle_system.hpp"
#include "engine/gpu/window.hpp"
#include "engine/scene/camera.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/slide.hpp"
#include "engine/view/screen.hpp"
#include "foundation/assets/asset_consumers.hpp"
#include "foundation/errors/errors.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/documents/document_store.hpp"

namespace ladle {
namespace {

using Failure = std::invalid_argument;

constexpr const char* clockFile = "driver-clock";
constexpr double patience = 20;  // seconds that the game may need to begin

std::string next(std::deque<std::string>& words, const char* what) {
  if (words.empty()) throw Failure(std::string("missing: ") + what);
  std::string word = std::move(words.front());
  words.pop_front();
  return word;
}

double number(std::deque<std::string>& words, const char* what) {
  std::string word = next(words, what);
  auto value = fromText<double>(word);
  if (!value || !std::isfinite(*value)) throw Failure(std::string(what) + " is a number, not \"" + word + "\"");
  return *value;
}

double seconds(std::deque<std::string>& words) {
  double value = number(words, "SECONDS");
  if (value < 0 || value > 1e9) throw Failure("SECONDS lies between 0 and 1e9");
  return value;
}

/// All that a player can read on it.
std::string textOf(const Object& object) {
  std::string text;
  for (Graphic* graphic : object.getAllBelow<Graphic>(Object::Inactive::Skip)) {
    std::string shown = graphic->shownText();
    if (!shown.empty()) text += (text.empty() ? "" : " ") + shown;
  }
  return text;
}

/// As long as it lives, the scenes rest and time passes in long steps.
class StandStill {
 public:
  StandStill(Stage& stage, VirtualClock& clock) : clock_(clock) {
    for (auto& scene : stage.scenes())
      for (auto& root : scene->roots())
        if (root->isActive()) resting_.emplace_back(*root);
    for (auto& root : resting_) root->setActive(false);
    clock_.setStep(0.1);
  }
  ~StandStill() {
    clock_.setStep(1.0 / 60);
    for (auto& root : resting_)
      if (root) root->setActive(true);
  }

 private:
  VirtualClock& clock_;
  std::vector<Ref<Object>> resting_;
};

}  // namespace

const Driver::Command Driver::commands[] = {
    {"run", "SECONDS", &Driver::run},
    {"play-economy", "SECONDS", &Driver::playEconomy},
    {"see", "", &Driver::see},
    {"tap", "KEY | X Y", &Driver::tap},
    {"hold", "KEY SECONDS", &Driver::hold},
    {"drag", "X Y X2 Y2 SECONDS", &Driver::drag},
    {"pinch", "FACTOR", &Driver::pinch},
    {"signals", "[TYPE]", &Driver::signals},
    {"fire", "TYPE [{\"field\": 1, ...}]", &Driver::fire},
    {"state", "world | universe", &Driver::state},
    {"console", "OPERATION ARGUMENT...", &Driver::console},
    {"picture", "FILE.png", &Driver::picture},
    {"show", "ADDRESS FILE.png", &Driver::show},
    {"error", "CODE [MESSAGE...]", &Driver::error},
    {"assets", "", &Driver::assets},
    {"cloud", "{\"bytesPerSecond\": 1000, ...}", &Driver::setLine<CloudStorage>},
    {"documents", "{\"delay\": 3, ...}", &Driver::setLine<DocumentStore>},
    {"close", "SCENE", &Driver::closeScene},
    {"away", "SECONDS", &Driver::away},
    {"crash", "", &Driver::crash},
    {"quit", "", &Driver::quit},
    {"help", "", &Driver::help},
};

Driver::Driver(Settings settings) : settings_(std::move(settings)) {
  std::filesystem::create_directories(settings_.data);
  Utc now = settings_.now.value_or(VirtualClock().utc());
  std::ifstream kept(settings_.data / clockFile);
  if (long long microseconds; kept >> microseconds) now = Utc(std::chrono::microseconds(microseconds));
  open(now);
}

Driver::~Driver() {
  if (host_) close();
}

std::string Driver::answer(const std::string& line) {
  std::istringstream stream(line);
  Words words{std::istream_iterator<std::string>(stream), {}};
  JsonNode answer = JsonNode::object();
  answer.set("ok", true);
  try {
    std::string name = next(words, "a command; try \"help\"");
    auto command = std::find_if(std::begin(commands), std::end(commands), [&](auto& one) { return one.name == name; });
    if (command == std::end(commands)) throw Failure("there is no command \"" + name + "\"; try \"help\"");
    (this->*command->run)(words, answer);
    if (!words.empty()) throw Failure("what is \"" + words.front() + "\"? Usage: " + name + " " + command->parameters);
    if (host_) keepClock();
  } catch (const std::exception& failure) {
    answer = JsonNode::object();
    answer.set("ok", false);
    answer.set("error", failure.what());
  }
  return toJson(answer);
}

// The game's life

void Driver::open(Utc now) {
  host_ = std::make_unique<Host>(
      std::make_unique<VirtualClock>(now),
      Host::Settings{
          settings_.data, settings_.content, settings_.seed, {}, {}, settings_.cloud, Loop::Background::InStep});
  observer_ = host_->container().signals().observe(
      [this](const AnySignal& signal) { fired_.push_back({std::string(signal.name()), signal.json()}); });
  host_->stage().setScreen(glm::vec2(settings_.screen));
  do {
    host_->loop().frame();
  } while (!host_->activeWorld() && host_->loop().clock().time() < patience);
  keepClock();
}

Utc Driver::close() {
  host_->leave();
  keepClock();
  Utc end = host_->loop().clock().utc();
  observer_ = {};
  screen_ = nullptr;
  host_ = nullptr;
  return end;
}

void Driver::keepClock() {
  std::ofstream(settings_.data / clockFile, std::ios::trunc) << host_->loop().clock().utc().time_since_epoch().count();
}

void Driver::away(Words& words, JsonNode&) {
  auto time = std::chrono::microseconds(std::llround(seconds(words) * 1e6));
  open(close() + time);
}

void Driver::crash(Words&, JsonNode&) {
  _exit(1);
}

void Driver::quit(Words&, JsonNode&) {
  close();
  isOver_ = true;
}

// Play

void Driver::run(Words& words, JsonNode& answer) {
  host_->loop().run(seconds(words));
  answer.set("now", host_->loop().clock().time());
}

/// Guests are served on paper, while the people in the room stand still.
void Driver::playEconomy(Words& words, JsonNode& answer) {
  double time = seconds(words);
  Container& world = this->world().World();
  Loop& loop = host_->loop();
  StandStill room(host_->stage(), static_cast<VirtualClock&>(loop.clock()));
  auto service = makeOwned<rehearsal::PaperService>(world);
  rehearsal::ThriftyPlayer player(world);
  for (double end = loop.clock().time() + time; loop.clock().time() < end; loop.run(1)) player.Look();

  JsonNode purchases = JsonNode::list();
  for (auto& one : player.Purchases()) {
    JsonNode purchase = JsonNode::object();
    purchase.set("second", int(one.time));
    purchase.set("what", one.what);
    purchase.set("price", one.price.ToString());
    purchase.set("level", one.level);
    purchases.add(std::move(purchase));
  }
  answer.set("purchases", std::move(purchases));
}

std::vector<Interface::Touchable> Driver::touchables() const {
  auto all = host_->interface().touchables();
  auto world = host_->world().touchables();
  all.insert(all.end(), world.begin(), world.end());
  return all;
}

void Driver::see(Words&, JsonNode& answer) {
  JsonNode items = JsonNode::list();
  for (auto& one : touchables()) {
    JsonNode item = JsonNode::object();
    item.set("key", one.object->path());
    item.set("text", textOf(*one.object));
    JsonNode rect = JsonNode::list();
    for (float value : {one.corner.x, one.corner.y, one.size.x, one.size.y}) rect.add(int(std::lround(value)));
    item.set("rect", std::move(rect));
    item.set("enabled", one.isEnabled);
    items.add(std::move(item));
  }
  answer.set("items", std::move(items));
}

glm::vec2 Driver::place(Words& words) {
  std::string key = next(words, "KEY or X Y");
  if (auto x = fromText<double>(key)) return {float(*x), float(number(words, "Y"))};
  while (true) {
    for (auto& one : touchables())
      if (one.object->path() == key) return one.corner + one.size / 2.f;
    if (words.empty() || fromText<double>(words.front())) throw Failure("nothing to touch is called \"" + key + "\"");
    key += " " + next(words, "KEY");  // names may have blanks
  }
}

void Driver::press(glm::vec2 at, double time) {
  host_->input().press(0, at);
  host_->loop().frame();
  host_->loop().run(time);
  host_->input().release(0, at);
  host_->loop().frame();
}

void Driver::tap(Words& words, JsonNode&) {
  press(place(words), 0.05);
}

void Driver::hold(Words& words, JsonNode&) {
  glm::vec2 at = place(words);
  press(at, seconds(words));
}

void Driver::drag(Words& words, JsonNode&) {
  glm::vec2 from{number(words, "X"), number(words, "Y")}, to{number(words, "X2"), number(words, "Y2")};
  double time = seconds(words);
  Loop& loop = host_->loop();
  host_->input().press(0, from);
  loop.frame();
  double start = loop.clock().unscaledTime();
  for (double share = 0; share < 1;) {
    share = time > 0 ? std::min((loop.clock().unscaledTime() - start + 1.0 / 60) / time, 1.0) : 1;
    host_->input().move(0, from + (to - from) * float(share));
    loop.frame();
  }
  host_->input().release(0, to);
  loop.frame();
}

void Driver::pinch(Words& words, JsonNode&) {
  double factor = number(words, "FACTOR");
  if (factor < 0.01 || factor > 100) throw Failure("FACTOR lies between 0.01 and 100");
  host_->input().pinch(host_->stage().screen() / 2.f, float(factor));
  while (!host_->input().isIdle()) host_->loop().frame();
}

// Questions

void Driver::signals(Words& words, JsonNode& answer) {
  std::string type = words.empty() ? "" : next(words, "TYPE");
  JsonNode signals = JsonNode::list();
  for (auto& one : std::exchange(fired_, {})) {
    if (!type.empty() && one.type != type && !one.type.ends_with("." + type)) continue;
    JsonNode signal = JsonNode::object();
    signal.set("type", one.type);
    signal.set("fields", JsonNode::parse(one.fields));
    signals.add(std::move(signal));
  }
  answer.set("signals", std::move(signals));
}

/// Tells the world of something that has not happened, to see what follows.
void Driver::fire(Words& words, JsonNode&) {
  std::string type = next(words, "TYPE"), fields;
  for (auto& word : std::exchange(words, {})) fields += word + " ";
  if (auto* known = findClass(type)) type = known->fullName;  // the simple name will do
  world().World().signals().fire(type, fields.empty() ? "{}" : fields);
}

universe::WorldManager& Driver::world() const {
  if (auto* world = host_->activeWorld()) return *world;
  throw Failure("the player is in no world yet");
}

void Driver::state(Words& words, JsonNode& answer) {
  auto& data = world().Data();
  std::string name = next(words, "world or universe");
  if (name == "world")
    answer.set("state", JsonNode::parse(toJson(*data.StateData)));
  else if (name == "universe")
    answer.set("state", JsonNode::parse(toJson(*data.UniverseStateData)));
  else
    throw Failure("there is no state \"" + name + "\", but world and universe");
}

void Driver::console(Words& words, JsonNode& answer) {
  JsonNode lines = JsonNode::list();
  for (auto& line : world().World().get<world::GameConsole>().Run(std::exchange(words, {}))) lines.add(line);
  answer.set("lines", std::move(lines));
  host_->loop().frame();  // as in the window: what was spent is saved when the next command comes
}

void Driver::draw(const std::string& file) {
  if (!window_) window_ = std::make_unique<Window>("Copper Ladle", settings_.screen, Window::Kind::OffScreen);
  if (!screen_)
    screen_ = std::make_unique<Screen>(host_->content(), host_->atlas(), host_->icons(),
                                       WorldRenderer::Smoothing::DoubleSize);
  screen_->draw(host_->stage(), host_->interface(), window_->target());
  writePng(file, window_->target().read());
}

void Driver::picture(Words& words, JsonNode& answer) {
  draw(next(words, "FILE.png"));
  answer.set("triangles", screen_->figures().triangles);
  answer.set("objects", screen_->figures().instances);
}

/// A prefab alone: in the world it stands before a camera of its own, a screen covers everything.
void Driver::show(Words& words, JsonNode&) {
  std::string address = next(words, "ADDRESS"), file = next(words, "FILE.png");
  if (!host_->prefabs().resolved(address)) throw Failure("there is no prefab \"" + address + "\"");
  for (auto& scene : host_->stage().scenes())
    for (auto& root : scene->roots()) root->setActive(false);
  Scene& scene = host_->stage().open("Show");
  Object& shown = host_->prefabs().make(address, scene);
  if (shown.get<Rectangle>() && !shown.get<Canvas>()) {  // a part of a screen
    Object& canvas = scene.add("Canvas");
    canvas.add<Canvas>();
    shown.setParent(&canvas, Object::Keep::LocalPose);
  }
  for (Slide* panel : scene.getAll<Slide>()) panel->open();
  if (!scene.get<Camera>()) {
    Object& eye = scene.add("Camera");
    eye.setLocalPose({{-20, 20.8f, 20}, fromEuler({35, 135, 0}), glm::vec3(1)});
    eye.add<Camera>().setSize(3);
  }
  host_->loop().run(0.5);
  draw(file);
  host_->stage().close(scene);
  host_->loop().frame();
  for (auto& other : host_->stage().scenes())
    for (auto& root : other->roots()) root->setActive(true);
}

/// As if a part of the game had reported that it cannot go on.
void Driver::error(Words& words, JsonNode&) {
  double code = number(words, "CODE");
  std::string message;
  for (auto& word : std::exchange(words, {})) message += (message.empty() ? "" : " ") + word;
  if (message.empty()) message = "Raised by the driver";
  host_->container().get<zeph::IErrorHandler>().FromError(
      {.crashMessage = message, .errorCode = saturate<int>(code), .forceQuit = true, .userMessage = message});
  host_->loop().frame();
}

/// Who holds on to what, and how often.
void Driver::assets(Words&, JsonNode& answer) {
  auto list = [](const auto& held) {
    JsonNode all = JsonNode::object();
    for (auto& [address, count] : held) all.set(address, int(count));
    return all;
  };
  JsonNode consumers = JsonNode::list();
  for (auto& one : host_->container().get<zeph::AssetConsumers>().Holdings()) {
    JsonNode consumer = JsonNode::object();
    consumer.set("consumer", one.consumer);
    consumer.set("holds", list(one.addresses));
    consumers.add(std::move(consumer));
  }
  answer.set("consumers", std::move(consumers));
  auto& bundles = host_->container().get<BundleSystem>();
  answer.set("loaded", list(bundles.held()));
  JsonNode overdue = JsonNode::list();
  for (auto& address : bundles.overdue()) overdue.add(address);
  answer.set("overdue", std::move(overdue));
}

/// Changes what the line to the cloud is like; see CloudStorage::Line.
template <class Service>
void Driver::setLine(Words& words, JsonNode& answer) {
  auto& line = host_->container().get<Service>().line();
  std::string settings;
  for (auto& word : std::exchange(words, {})) settings += word + " ";
  JsonProblems problems = fromJson(line, settings, "", {JsonReading::Unknown::Report, {}});
  if (!problems.empty()) throw Failure(problems.front());
  answer.set("line", JsonNode::parse(toJson(line)));
}

void Driver::closeScene(Words& words, JsonNode&) {
  std::string name = next(words, "SCENE");
  auto& scenes = host_->stage().scenes();
  auto scene = std::find_if(scenes.begin(), scenes.end(), [&](auto& one) { return one->name() == name; });
  if (scene == scenes.end()) throw Failure("no scene is called \"" + name + "\"");
  host_->stage().close(**scene);
  host_->loop().frame();
}

void Driver::help(Words&, JsonNode& answer) {
  JsonNode all = JsonNode::list();
  for (auto& command : commands) all.add(std::string(command.name) + " " + command.parameters);
  answer.set("commands", std::move(all));
}

}  // namespace ladle
