#pragma once
#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/component.hpp"
#include "engine/space/space.hpp"
#include "kernel/lifetime.hpp"

namespace ladle {

template <class T>
class Task;

/// Decides an object's local pose when somebody asks for it: an animation, or the layout of the interface.
class Placement {
 public:
  virtual void settle(Object& object) = 0;
  /// Somebody sets the object's local position; the placement may take it as its own.
  virtual void moved(Object& object, const glm::vec3& position) = 0;

 protected:
  ~Placement() = default;
};

/// A thing in a scene: a name, a place, children, and components that make it what it is. A parent owns its children.
/// Everybody else holds a Ref<Object>, which reads as empty from the moment the object is marked for destruction.
class Object final : public Lifetime {
 public:
  enum class Keep { WorldPose, LocalPose };
  enum class Inactive { Skip, Include };

  const std::string& name() const { return name_; }
  void setName(std::string name) { name_ = std::move(name); }
  const std::string& tag() const { return tag_; }
  void setTag(std::string tag) { tag_ = std::move(tag); }
  const std::string& layer() const { return layer_; }
  void setLayer(std::string layer) { layer_ = std::move(layer); }
  /// Never given twice while the program runs.
  int id() const { return id_; }
  /// "Room/Table 2/Plate", for messages.
  std::string path() const;

  // Tree
  Scene& scene() const { return *scene_; }
  Object* parent() const { return parent_; }
  const std::vector<Owned<Object>>& children() const { return children_; }
  Object& addChild(std::string name);
  /// Without a parent it stands at the scene's root. The parent must be of the same scene.
  void setParent(Object* parent, Keep keep = Keep::WorldPose);
  /// To the root of another scene, such as the lasting one, which it ends with from now on.
  void moveTo(Scene& scene);
  int siblingIndex() const;
  void setSiblingIndex(int index);
  /// By names, "Body/Hand"; ".." leads up. None if there is no such object.
  Object* find(std::string_view path);
  bool isWithin(const Object& other) const;

  // Active: an object is when it and all above it are switched on.
  bool isOn() const { return isOn_; }
  bool isActive() const { return isActive_; }
  void setActive(bool on);

  // Place, in the parent's space and in the world's
  glm::vec3 localPosition() const { return settled().position; }
  glm::quat localRotation() const { return settled().rotation; }
  glm::vec3 localScale() const { return settled().scale; }
  const Pose& localPose() const { return settled(); }
  void setLocalPose(const Pose& pose);
  void setLocalPosition(const glm::vec3& position);
  void setLocalRotation(const glm::quat& rotation);
  void setLocalEuler(const glm::vec3& degrees) { setLocalRotation(fromEuler(degrees)); }
  void setLocalScale(const glm::vec3& scale);
  const glm::mat4& matrix() const;
  glm::vec3 position() const { return glm::vec3(matrix()[3]); }
  glm::quat rotation() const;
  void setPosition(const glm::vec3& position);
  void setRotation(const glm::quat& rotation);
  glm::vec3 forward() const;
  glm::vec3 right() const;
  glm::vec3 toWorld(const glm::vec3& local) const;
  glm::vec3 toLocal(const glm::vec3& world) const;
  /// Grows whenever the world matrix has changed.
  unsigned poseVersion() const;
  /// The placement must outlive the object or be taken back. Answers the one before.
  Placement* setPlacement(Placement* placement) { return std::exchange(placement_, placement); }
  Placement* placement() const { return placement_; }

  // Components. Searches take classes and interfaces; they go down depth first.
  template <std::derived_from<Component> T>
  T& add() {
    auto made = makeOwned<T>();
    T& component = *made;
    adopt(std::move(made));
    return component;
  }
  /// Takes over a component made elsewhere, by its class's name.
  Component& adopt(Owned<Component> component);
  const std::vector<Owned<Component>>& components() const { return components_; }

  template <class T>
  T* get() const {
    for (auto& component : components_)
      if (T* found = as<T>(component.get())) return found;
    return nullptr;
  }
  template <class T>
  T* getBelow(Inactive inactive = Inactive::Include) const {
    if (T* found = get<T>()) return found;
    for (auto& child : children_) {
      if (child->isEnding() || (inactive == Inactive::Skip && !child->isOn())) continue;
      if (T* found = child->getBelow<T>(inactive)) return found;
    }
    return nullptr;
  }
  template <class T>
  T* getAbove() const {
    for (const Object* object = this; object; object = object->parent_)
      if (T* found = object->get<T>()) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> getAllBelow(Inactive inactive = Inactive::Include) const {
    std::vector<T*> found;
    collect(found, inactive);
    return found;
  }

  /// Marks the object and all below it: references to them read as empty from now on. They go at the frame's end.
  void destroy();
  void destroyAfter(double seconds);

 private:
  friend class Scene;
  friend class Component;
  friend struct detail::Ender;
  Object(Scene& scene, Object* parent, std::string name);
  ~Object() = default;

  template <class T>
  static T* as(Component* component) {
    if (component->isEnding()) return nullptr;
    if constexpr (std::same_as<T, Component>)
      return component;
    else
      return dynamic_cast<T*>(component);
  }
  template <class T>
  void collect(std::vector<T*>& found, Inactive inactive) const {
    for (auto& component : components_)
      if (T* one = as<T>(component.get())) found.push_back(one);
    for (auto& child : children_)
      if (!child->isEnding() && (inactive == Inactive::Include || child->isOn())) child->collect(found, inactive);
  }
  std::vector<Owned<Object>>& siblings() const;
  const Pose& settled() const;
  Task<void> destroyLater(double seconds);
  void markTreeEnding();
  void refreshActive();
  void changeActive(bool active, std::vector<Object*>& changed);
  void create(Component& component);
  void put(Object* parent, Scene& scene, Keep keep);
  void changeScene(Scene& scene);

  Scene* scene_;
  Object* parent_;
  std::string name_, tag_, layer_ = "Default";
  int id_;
  bool isOn_ = true, isActive_ = false, isAssembling_ = false;
  std::vector<Owned<Component>> components_;
  std::vector<Owned<Object>> children_;

  mutable Pose pose_;
  mutable glm::mat4 matrix_{1};
  mutable unsigned version_ = 1, parentVersion_ = 0;
  mutable bool isMoved_ = true;
  mutable Placement* placement_ = nullptr;
};

}  // namespace ladle
