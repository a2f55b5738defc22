/*
 * Keeps the tree of objects, the activity of their components and their places in step. Activity
 * is pushed down: refreshActive() derives it from the parent, changes the whole branch, then tells
 * the components. Places are pulled up: setters only note a change, and matrix() computes anew
 * when somebody asks. Changes to the tree raise the scene's treeVersion_, and destruction only
 * marks here, then hands over to the scene's bury().
 */
#include "engine/scene/object.hpp"

#include <algorithm>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/scene.hpp"
#include "kernel/console.hpp"
#include "kernel/waits.hpp"

namespace ladle {
namespace {

// Shared by all scenes, and raised before use, so the first object gets 1.
int nextId = 0;

void listActive(const Object& object, std::vector<Component*>& active) {
  for (auto& component : object.components())
    if (component->isActive()) active.push_back(component.get());
  for (auto& child : object.children()) listActive(*child, active);
}

}  // namespace

Scene& Component::scene() const {
  return object_->scene();
}

void Component::setEnabled(bool enabled) {
  // The wish is kept apart from the outcome. That is why others call this with isEnabled_ itself:
  // it works out anew whether the component can be active, once its object has changed.
  isEnabled_ = enabled;
  scene().setActive(*this, enabled && isCreated_ && object_->isActive() && !isEnding());
}

void Component::destroy() {
  if (isEnding()) return;
  markEnding(*this);
  scene().bury(*this);
}

Object::Object(Scene& scene, Object* parent, std::string name)
    : scene_(&scene), parent_(parent), name_(std::move(name)), id_(++nextId) {}

std::string Object::path() const {
  return parent_ ? parent_->path() + "/" + name_ : name_;
}

// Tree

std::vector<Owned<Object>>& Object::siblings() const {
  // The answer depends on parent_ and scene_, so it is another list once either has changed.
  return parent_ ? parent_->children_ : scene_->roots_;
}

Object& Object::addChild(std::string name) {
  children_.push_back(Owned<Object>(new Object(*scene_, this, std::move(name))));
  Object& child = *children_.back();
  ++scene_->treeVersion_;
  // A new object starts inactive; this wakes it if its parent is active.
  child.refreshActive();
  return child;
}

// An object counts as within itself.
bool Object::isWithin(const Object& other) const {
  for (const Object* object = this; object; object = object->parent_)
    if (object == &other) return true;
  return false;
}

void Object::setParent(Object* parent, Keep keep) {
  // An object put below itself or its own descendant would form a ring, cut off from the scene;
  // such a call does nothing.
  if (parent == parent_ || (parent && parent->isWithin(*this))) return;
  put(parent, parent ? *parent->scene_ : *scene_, keep);
}
void Object::moveTo(Scene& scene) {
  if (parent_ || scene_ != &scene) put(nullptr, scene, Keep::WorldPose);
}

void Object::put(Object* parent, Scene& scene, Keep keep) {
  // Parts of a scene know its active components: these leave the old one's, and join the new one's once they are there.
  std::vector<Component*> moving;
  // Listed now, because nothing in the list is active any more after the next step.
  if (&scene != scene_) listActive(*this, moving);
  for (Component* component : moving) scene_->setActive(*component, false);

  // Must be read while the old parent still counts.
  Pose world = keep == Keep::WorldPose ? toPose(matrix()) : Pose();
  auto& old = siblings();
  auto place = std::find_if(old.begin(), old.end(), [this](auto& one) { return one.get() == this; });
  // Holds the object while it is in neither list; it would end with the erased entry otherwise.
  Owned<Object> self = std::move(*place);
  old.erase(place);
  parent_ = parent;
  // Raised in the scene that it leaves, and again below in the one that it has joined.
  ++scene_->treeVersion_;
  if (&scene != scene_) changeScene(scene);
  siblings().push_back(std::move(self));
  if (keep == Keep::WorldPose) {
    // The world pose seen from the new parent, so that the object stays where it was.
    pose_ = parent ? toPose(glm::inverse(parent->matrix()) * toMatrix(world)) : world;
  }
  // Needed even if the local pose is kept: matrix() compares only version numbers, and the new
  // parent's may happen to equal the old one's.
  isMoved_ = true;
  ++scene_->treeVersion_;
  if (keep == Keep::WorldPose) setLocalPosition(pose_.position);  // where a placement may take it up
  refreshActive();
  // refreshActive() returns early if the object is as active as before, so the components switched
  // off for the move are switched on here.
  for (Component* component : moving) component->setEnabled(component->isEnabled_);
}

// Each component hears detached() while scene() is still the old one and attached() when it is the
// new one.
void Object::changeScene(Scene& scene) {
  for (auto& component : components_) component->detached();
  scene_ = &scene;
  for (auto& component : components_) component->attached();
  for (auto& child : children_) child->changeScene(scene);
}

int Object::siblingIndex() const {
  auto& all = siblings();
  return int(std::find_if(all.begin(), all.end(), [this](auto& one) { return one.get() == this; }) - all.begin());
}

void Object::setSiblingIndex(int index) {
  auto& all = siblings();
  int now = siblingIndex(), wanted = std::clamp(index, 0, int(all.size()) - 1);
  ++scene_->treeVersion_;
  // Rotating shifts only what lies between the two places. In a b c d, moving c to 0 gives c a b
  // d, and moving a to 2 gives b c a d. An index beyond the end means the last place.
  if (wanted < now)
    std::rotate(all.begin() + wanted, all.begin() + now, all.begin() + now + 1);
  else
    std::rotate(all.begin() + now, all.begin() + now + 1, all.begin() + wanted + 1);
}

Object* Object::find(std::string_view path) {
  if (path.empty()) return this;
  std::string_view first = path.substr(0, path.find('/'));
  std::string_view rest = first.size() == path.size() ? std::string_view() : path.substr(first.size() + 1);
  if (first == "..") return parent_ ? parent_->find(rest) : nullptr;
  for (auto& child : children_) {
    if (child->isEnding() || child->name_ != first) continue;
    // Names may repeat: if the rest of the path is not below this child, the next one of the same
    // name is tried.
    if (Object* found = child->find(rest)) return found;
  }
  return nullptr;
}

// Activity

void Object::setActive(bool on) {
  if (isOn_ == on) return;
  isOn_ = on;
  ++scene_->treeVersion_;
  refreshActive();
}

void Object::refreshActive() {
  // Relies on the parent's isActive_ being up to date, so changes have to go from the top down.
  bool active = isOn_ && !isAssembling_ && !isEnding() && (!parent_ || parent_->isActive_);
  if (active == isActive_) return;
  // First the whole tree changes its state, then it is told: each hook finds the rest as it will be.
  std::vector<Object*> changed;
  changeActive(active, changed);
  // All created() hooks of the branch run before the first enabled(). The loops count by index
  // because a hook may add components, which would invalidate iterators.
  if (active) {
    for (Object* object : changed)
      for (std::size_t i = 0; i < object->components_.size(); ++i) object->create(*object->components_[i]);
  }
  for (Object* object : changed) {
    for (std::size_t i = 0; i < object->components_.size(); ++i) {
      Component& component = *object->components_[i];
      component.setEnabled(component.isEnabled_);
    }
  }
}

void Object::changeActive(bool active, std::vector<Object*>& changed) {
  isActive_ = active;
  changed.push_back(this);
  for (auto& child : children_) {
    // A child that is switched off, assembling or ending keeps its state, and so does all below
    // it.
    if (child->isOn_ && !child->isAssembling_ && !child->isEnding() && child->isActive_ != active)
      child->changeActive(active, changed);
  }
}

void Object::create(Component& component) {
  // A component without its dependencies never gets isCreated_, and so setEnabled() never makes it
  // active. The object is asked again because an earlier hook may have switched it off.
  if (component.isCreated_ || component.lacksDependencies_ || component.isEnding() || !isActive_) return;
  // Set before the hook, so that it is not run twice, even if it throws or leads back here.
  component.isCreated_ = true;
  try {
    component.created();
  } catch (...) {
    console::report(std::current_exception(), "creation of \"" + path() + "\"");
  }
}

// Place

const Pose& Object::settled() const {
  if (Placement* placement = std::exchange(placement_, nullptr)) {  // set aside: it may read and write the pose itself
    placement->settle(const_cast<Object&>(*this));
    placement_ = placement;
  }
  return pose_;
}

// Unlike setLocalPosition(), this does not tell the placement, which can still change the pose
// when it is next read.
void Object::setLocalPose(const Pose& pose) {
  pose_ = pose;
  isMoved_ = true;
}
void Object::setLocalPosition(const glm::vec3& position) {
  if (Placement* placement = std::exchange(placement_, nullptr)) {
    // The placement hears of the new position before it is written, and it is written in any case.
    placement->moved(*this, position);
    placement_ = placement;
  }
  pose_.position = position;
  isMoved_ = true;
}
void Object::setLocalRotation(const glm::quat& rotation) {
  pose_.rotation = rotation;
  isMoved_ = true;
}
void Object::setLocalScale(const glm::vec3& scale) {
  pose_.scale = scale;
  isMoved_ = true;
}

// Nobody is told when an object moves; whoever asks compares the versions on the way up.
const glm::mat4& Object::matrix() const {
  // First of all, since settling may set isMoved_.
  settled();
  // Asking for the parent's matrix also brings its version_ up to date, so the version must be
  // read after it.
  const glm::mat4* above = parent_ ? &parent_->matrix() : nullptr;
  unsigned aboveVersion = parent_ ? parent_->version_ : 0;
  // If a parent goes from version 3 to 4, a child that remembers 3 computes anew and raises its
  // own version, which its children notice in turn.
  if (isMoved_ || aboveVersion != parentVersion_) {
    matrix_ = above ? *above * toMatrix(pose_) : toMatrix(pose_);
    parentVersion_ = aboveVersion;
    isMoved_ = false;
    ++version_;
  }
  return matrix_;
}

unsigned Object::poseVersion() const {
  // Called for its effect: version_ only grows when the matrix is computed.
  matrix();
  return version_;
}

// Multiplied from the rotations alone, so that scale in the matrices cannot disturb it.
glm::quat Object::rotation() const {
  return parent_ ? parent_->rotation() * settled().rotation : settled().rotation;
}
void Object::setPosition(const glm::vec3& position) {
  setLocalPosition(parent_ ? parent_->toLocal(position) : position);
}
void Object::setRotation(const glm::quat& rotation) {
  setLocalRotation(parent_ ? glm::inverse(parent_->rotation()) * rotation : rotation);
}
glm::vec3 Object::forward() const {
  return rotation() * glm::vec3(0, 0, 1);
}
glm::vec3 Object::right() const {
  return rotation() * glm::vec3(1, 0, 0);
}
glm::vec3 Object::toWorld(const glm::vec3& local) const {
  return glm::vec3(matrix() * glm::vec4(local, 1));
}
glm::vec3 Object::toLocal(const glm::vec3& world) const {
  const glm::mat4& place = matrix();
  // Takes off the translation, then undoes rotation and scale with the 3 by 3 part, which is
  // enough for such a matrix.
  return glm::inverse(glm::mat3(place)) * (world - glm::vec3(place[3]));
}

// Components and the end

Component& Object::adopt(Owned<Component> made) {
  // Set before attached(), which may ask for object() or scene().
  made->object_ = this;
  Component& component = *components_.emplace_back(std::move(made));
  component.attached();
  // One assembling ancestor is enough to hold everything back, as in a prefab's tree whose fields
  // are not read yet.
  for (const Object* object = this; object; object = object->parent_)
    if (object->isAssembling_) return component;  // the assembly gives it what it needs, and its hooks
  // Outside an assembly the same order is kept at once: dependencies, created(), then enabled().
  scene_->inject(component);
  create(component);
  component.setEnabled(component.isEnabled_);
  return component;
}

void Object::markTreeEnding() {
  markEnding(*this);
  for (auto& component : components_) markEnding(*component);
  for (auto& child : children_) child->markTreeEnding();
}

void Object::destroy() {
  if (isEnding()) return;
  // The whole branch is marked before the scene gets it, so no reference into it still reads as
  // alive. Only its top is buried, as it owns the rest.
  markTreeEnding();
  ++scene_->treeVersion_;
  scene_->bury(*this);
}

Task<> Object::destroyLater(double time) {
  co_await seconds(time);
  destroy();
}

void Object::destroyAfter(double seconds) {
  destroyLater(seconds).forget();
}

}  // namespace ladle
