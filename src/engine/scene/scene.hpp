#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/scene/object.hpp"

namespace ladle {

class Content;
class Loop;

/// A tree of objects that comes and goes as a whole. Several can be there at once, side by side: nothing in a scene is
/// global, also not its camera, its colliders or its paths. Those are parts of the scene.
class Scene final : public Lifetime {
 public:
  explicit Scene(std::string name, Content* content = nullptr);
  ~Scene();

  const std::string& name() const { return name_; }
  /// Never given twice while the program runs.
  int id() const { return id_; }

  const std::vector<Owned<Object>>& roots() const { return roots_; }
  Object& add(std::string name);
  /// Builds a whole tree: its components get their dependencies and their first hooks when `build` is through. If
  /// that throws, what it has made is destroyed.
  Object& assemble(Object* parent, std::string name, const std::function<void(Object&)>& build);
  Object* find(std::string_view path) const;

  /// The first component of a class or interface, inactive ones included.
  template <class T>
  T* get() const {
    for (auto& root : roots_)
      if (T* found = root->isEnding() ? nullptr : root->getBelow<T>()) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> getAll() const {
    std::vector<T*> all;
    for (auto& root : roots_)
      if (!root->isEnding()) root->collect(all, Object::Inactive::Include);
    return all;
  }

  /// Where its components find what their fields name.
  Content& content() const;
  /// Changes whenever objects come, go, move within the tree or are switched.
  unsigned treeVersion() const { return treeVersion_; }

  /// The screen it is shown on, in pixels.
  glm::vec2 screen() const { return screen_; }
  void setScreen(glm::vec2 pixels) { screen_ = pixels; }

  /// What the scene has one of: its colliders, paths, camera. Made as T(scene) when first asked for; it outlives the
  /// scene's objects.
  template <class T>
  T& part() {
    static const char key = 0;
    for (auto& part : parts_)
      if (part.key == &key) return *static_cast<T*>(part.it.get());
    std::shared_ptr<T> made = makeOwned<T>(*this);  // so that its tasks end with it
    parts_.push_back({&key, made});
    return *made;
  }

  /// Gives new components their dependencies, before their first hook.
  void setInjector(std::function<void(Component&)> injector) { injector_ = std::move(injector); }

  /// For the stage, which runs the frame.
  void fixedStep();
  void update();
  void lateUpdate();
  void pause(bool isPaused);
  /// References to the scene and to all that is in it read as empty from now on.
  void markTreeEnding();
  /// Hooks and tasks of all objects end, then the objects go.
  void clear();

 private:
  friend class Object;
  friend class Component;
  struct Part {
    const void* key;
    std::shared_ptr<void> it;
  };
  using Hook = void (Component::*)();

  void inject(Component& component);
  void setActive(Component& component, bool active);
  void follow(Component& component);
  void unfollow(Component& component);
  void callAll(std::vector<Component*>& list, Hook hook);
  void bury(Object& object);
  void bury(Component& component);
  void planBurials();
  void runBurials();
  void end(const std::vector<Object*>& tree);

  std::string name_;
  Content* content_;
  int id_;
  unsigned treeVersion_ = 0;
  glm::vec2 screen_{1080, 1920};
  std::function<void(Component&)> injector_;
  std::vector<Part> parts_;
  std::vector<Owned<Object>> roots_;
  std::vector<Component*> starting_, updating_, stepping_, lateUpdating_;  // empty places are swept after each walk
  std::vector<Object*> dyingObjects_;
  std::vector<Component*> dyingComponents_;
  bool isBurialSet_ = false;
};

}  // namespace ladle
