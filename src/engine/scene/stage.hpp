#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/scene.hpp"
#include "kernel/event.hpp"

namespace ladle {

/// All scenes that are there now, in the order they came, and the frame's way through them.
class Stage {
 public:
  explicit Stage(Loop& loop, Content* content = nullptr);
  ~Stage();
  Stage(const Stage&) = delete;
  Stage& operator=(const Stage&) = delete;

  /// A new, empty scene beside the others.
  Scene& open(std::string name);
  /// The scene goes at the frame's end; references to what is in it read as empty from now on.
  void close(Scene& scene);
  /// Closes all but the lasting scene.
  void closeAll();
  /// For objects that outlive every other scene.
  Scene& lasting() { return *scenes_.front(); }

  const std::vector<Owned<Scene>>& scenes() const { return scenes_; }
  /// None once it has been closed.
  Scene* find(int id) const;
  /// The first component of a class or interface in all scenes, inactive ones included.
  template <class T>
  T* get() const {
    for (auto& scene : scenes_)
      if (T* found = scene->isEnding() ? nullptr : scene->template get<T>()) return found;
    return nullptr;
  }

  /// What gives the components of new scenes their dependencies, where a scene has no container of its own.
  void setInjector(std::function<void(Component&)> injector) { injector_ = std::move(injector); }

  /// The screen's size in pixels, for all scenes.
  glm::vec2 screen() const { return scenes_.front()->screen(); }
  void setScreen(glm::vec2 pixels);

  /// The player leaves or comes back.
  void pause(bool isPaused);

 private:
  void each(void (Scene::*step)());
  Loop& loop_;
  Content* content_;
  std::function<void(Component&)> injector_;
  std::vector<Owned<Scene>> scenes_;
  std::shared_ptr<bool> isHere_ = std::make_shared<bool>(true);
  Subscriptions phases_;
};

}  // namespace ladle
