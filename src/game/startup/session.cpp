#include "game/startup/session.hpp"

#include "engine/scene/scene_installer.hpp"
#include "engine/scene/stage.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"

namespace ladle::inline startup {

Session::Session(Container& project, Stage& stage, Plan plan)
    : project_(project), stage_(stage), plan_(std::move(plan)) {
  stage_.setInjector([this](Component& component) { container_->inject(component); });
}

Session::~Session() = default;

void Session::begin() {
  plan_.prepare();
  container_ = std::make_shared<Container>(&project_);
  Scene& scene = plan_.openBoot();
  for (SceneInstaller* installer : scene.getAll<SceneInstaller>()) container_->install(*installer);
  container_->start();
  for (auto& root : scene.roots()) root->setActive(true);
}

/// The scenes go at the frame's end. The container must outlast them, but not by a frame in which its tasks would go on
/// without them.
void Session::end() {
  if (container_) container_->dispose();
  stage_.closeAll();
  Loop::current().atFrameEnd([session = Ref(*this), ended = std::weak_ptr(container_)] {
    if (session && !ended.expired()) session->container_ = nullptr;
  });
}

Task<> Session::replaceBoot() {
  if (isLoading_) co_return;
  end();
  co_await nextFrame();
  if (isLoading_) co_return;
  try {
    container_ = nullptr;
    container_ = std::make_shared<Container>(&project_);
    plan_.installUniverse(*container_);
    container_->start();
    isInUniverse_ = true;
  } catch (const std::exception&) {
    plan_.failed(std::current_exception());
  }
}

Completion<> Session::load() {
  if (!std::exchange(isLoading_, true)) {
    loaded_ = {};
    reload().forget();
  }
  return loaded_;
}

Task<> Session::reload() {
  co_await endOfFrame();  // by then nobody is in the middle of something
  end();
  co_await nextFrame();
  isLoading_ = isInUniverse_ = false;
  Completion<> loaded = loaded_;
  try {
    begin();
  } catch (...) {
    plan_.failed(std::current_exception());
    loaded.fail(std::current_exception());
  }
  loaded.set();
}

}  // namespace ladle::inline startup
