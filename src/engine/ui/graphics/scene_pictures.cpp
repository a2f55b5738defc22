#include "engine/ui/graphics/scene_pictures.hpp"

#include "engine/content/content.hpp"
#include "engine/gpu/picture.hpp"
#include "engine/paint/sheet.hpp"
#include "engine/scene/scene.hpp"
#include "kernel/background.hpp"
#include "kernel/waits.hpp"

namespace ladle {

std::shared_ptr<Sheet> ScenePictures::get(const std::string& address) {
  Entry& entry = entries_[address];
  std::shared_ptr<Sheet> arrived = std::move(entry.arrived), sheet = entry.shown.lock();
  if (!sheet) sheet = arrived ? arrived : std::make_shared<Sheet>(readPngFile(scene_.content().file(address)));
  entry.shown = sheet;
  return sheet;
}

bool ScenePictures::isReady(const std::string& address) {
  Entry& entry = entries_[address];
  if (!readsAside_ || entry.arrived || entry.hasFailed || !entry.shown.expired()) return true;
  if (!std::exchange(entry.isOnItsWay, true)) read(address).forget();
  return false;
}

Task<> ScenePictures::read(std::string address) {
  Entry& entry = entries_[address];
  try {
    auto reading =
        inBackground([file = scene_.content().file(address)] { return std::make_shared<Sheet>(readPngFile(file)); });
    entry.arrived = co_await reading;
  } catch (const std::exception&) {
    entry.hasFailed = true;  // get() says why
  }
  entry.isOnItsWay = false;
  const std::weak_ptr<Sheet> mine = entry.arrived;
  co_await seconds(1, TimeKind::Real);  // a view that still wants it takes it in the next frame
  if (entry.arrived == mine.lock()) entry.arrived = nullptr;
}

}  // namespace ladle
