/*
 * Runs each frame phase through the open scenes in the order they came. The first scene is the
 * lasting one, made in the constructor and never closed, so lasting() and screen() can rely on it.
 * A closed scene is marked at once, skipped from then on, and freed at the frame's end.
 */
#include "engine/scene/stage.hpp"

#include <algorithm>

#include "kernel/loop.hpp"

namespace ladle {

Stage::Stage(Loop& loop, Content* content) : loop_(loop), content_(content) {
  scenes_.push_back(makeOwned<Scene>("Lasting", content));
  phases_ += loop.on(Phase::FixedStep, [this] { each(&Scene::fixedStep); });
  phases_ += loop.on(Phase::Update, [this] { each(&Scene::update); });
  phases_ += loop.on(Phase::LateUpdate, [this] { each(&Scene::lateUpdate); });
}

// Callbacks still waiting for the frame's end share isHere_ and do nothing once it is false. The
// lasting scene goes last.
Stage::~Stage() {
  *isHere_ = false;
  while (!scenes_.empty()) scenes_.pop_back();
}

Scene& Stage::open(std::string name) {
  scenes_.push_back(makeOwned<Scene>(std::move(name), content_));
  scenes_.back()->setScreen(screen());
  scenes_.back()->setInjector(injector_);
  return *scenes_.back();
}

void Stage::close(Scene& scene) {
  // A scene already ending has its callback; a second one would use it after it was freed.
  if (scene.isEnding() || &scene == &lasting()) return;
  scene.markTreeEnding();
  loop_.atFrameEnd([this, isHere = isHere_, &scene] {
    if (!*isHere) return;
    scene.clear();  // while it still stands in the list: its last hooks may look around
    scenes_.erase(std::find_if(scenes_.begin(), scenes_.end(), [&](auto& one) { return one.get() == &scene; }));
  });
}

void Stage::closeAll() {
  for (std::size_t i = 1; i < scenes_.size(); ++i) close(*scenes_[i]);
}

Scene* Stage::find(int id) const {
  for (auto& scene : scenes_)
    if (scene->id() == id && !scene->isEnding()) return scene.get();
  return nullptr;
}

void Stage::each(void (Scene::*step)()) {
  // By index, as a step may open a scene and make the list grow; the new scene then gets this step
  // too.
  for (std::size_t i = 0; i < scenes_.size(); ++i)
    if (!scenes_[i]->isEnding()) (*scenes_[i].*step)();
}

void Stage::setScreen(glm::vec2 pixels) {
  for (auto& scene : scenes_) scene->setScreen(pixels);
}

void Stage::pause(bool isPaused) {
  for (std::size_t i = 0; i < scenes_.size(); ++i)
    if (!scenes_[i]->isEnding()) scenes_[i]->pause(isPaused);
}

}  // namespace ladle
