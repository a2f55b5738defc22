// What is on the screen, and what is wrong with it.
#include "app/driver/command.hpp"
#include "app/driver/cut_out.hpp"
#include "app/driver/driver.hpp"
#include "app/driver/keys.hpp"
#include "app/driver/screen_faults.hpp"
#include "app/host/host.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/slide.hpp"
#include "engine/view/screen.hpp"
#include "kernel/class.hpp"
#include "kernel/contains.hpp"

namespace ladle {
namespace {

/// A scene for one prefab, whose components get what they would get in the world. The game goes on behind it, and is as
/// it was when this ends.
class Showcase {
 public:
  Showcase(Host& host, Container& world) : host_(host), scene_(host.stage().open("Show")) {
    scene_->setInjector([&world](Component& component) { world.inject(component); });
  }
  Showcase(const Showcase&) = delete;
  ~Showcase() {
    for (auto& canvas : hidden_)
      if (canvas) canvas->setEnabled(true);
    if (scene_) host_.stage().close(*scene_);
    host_.loop().frame();
  }

  /// A screen stands before the restaurant, all else before a plain ground.
  void put(const std::string& address) {
    Object& shown = host_.prefabs().make(address, *scene_, nullptr, refuseInstallers);
    const Canvas* canvas = shown.get<Canvas>();
    if (shown.get<Rectangle>() && !canvas) {  // a part of a screen
      Object& frame = scene_->add("Canvas");
      frame.add<Canvas>();
      shown.setParent(&frame, Object::Keep::LocalPose);
    }
    shown.setActive(true);
    for (Slide* panel : scene_->getAll<Slide>()) panel->open();
    if (scene_->get<Camera>() || (canvas && canvas->space() == Canvas::Space::Screen)) return;
    Object& eye = scene_->add("Camera");
    eye.setLocalPose({{-20, 20.8f, 20}, fromEuler({35, 135, 0}), glm::vec3(1)});
    eye.add<Camera>().setSize(3);
  }

  void hideOtherCanvases() {
    for (Canvas* canvas : host_.interface().canvases()) {
      if (&canvas->scene() == scene_.get()) continue;
      canvas->setEnabled(false);
      hidden_.emplace_back(*canvas);
    }
  }

 private:
  static void refuseInstallers(Object& root) {
    auto installers = root.getAllBelow<SceneInstaller>();
    if (installers.empty()) return;
    throw Command::Failure("it cannot be shown alone, since " + std::string(classOf(*installers[0]).name) +
                           " binds for the scene that it is a part of: see that with `picture`");
  }

  Host& host_;
  Ref<Scene> scene_;
  std::vector<Ref<Canvas>> hidden_;
};

void show(Driver& driver, Words& words, JsonNode& answer) {
  std::string address = words.next("ADDRESS"), file = words.next("FILE.png");
  double time = words.isEmpty() ? 1 : words.seconds();
  Host& host = driver.host();
  if (!host.prefabs().resolved(address)) throw Command::Failure("there is no prefab \"" + address + "\"");
  Showcase showcase(host, driver.container());
  showcase.put(address);
  host.loop().run(time);
  showcase.hideOtherCanvases();
  driver.draw(file);
  answer.set("faults", listOf(screenFaults(host)));
}

/// What `show` draws, without its ground and as large as fits a square.
void portrait(Driver& driver, Words& words, JsonNode& answer) {
  Words again = words;
  show(driver, words, answer);
  again.next("ADDRESS");
  std::string file = again.next("FILE.png");
  writePng(file, cutOut(readPngFile(file), 224));
}

void picture(Driver& driver, Words& words, JsonNode& answer) {
  auto& figures = driver.draw(words.next("FILE.png")).figures();
  answer.set("triangles", figures.triangles);
  answer.set("objects", figures.instances);
}

void text(Driver& driver, Words& words, JsonNode& answer) {
  answer.set("text", textOf(theOneMeantBy(words.rest(), shownObjects(driver.host()), "that is shown")));
}

/// The restaurant never rests: what only just pops up at one look has its size at the next.
std::vector<std::string> lastingFaults(Host& host) {
  std::vector<std::string> found = screenFaults(host);
  if (found.empty()) return found;
  host.loop().run(0.4);
  const std::vector<std::string> later = screenFaults(host);
  std::erase_if(found, [&](const std::string& fault) { return !contains(later, fault); });
  return found;
}

void faults(Driver& driver, Words&, JsonNode& answer) {
  auto all = lastingFaults(driver.host());
  for (auto& line : driver.takeErrors()) all.push_back("logged: " + line);
  answer.set("faults", listOf(all));
}

const Commands commands{
    {"show", "ADDRESS FILE.png [SECONDS]", show},
    {"portrait", "ADDRESS FILE.png [SECONDS]", portrait},
    {"picture", "FILE.png", picture},
    {"text", "KEY", text},
    {"faults", "", faults},
};

}  // namespace
}  // namespace ladle
