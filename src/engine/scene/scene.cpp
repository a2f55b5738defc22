/*
 * Walks the active components of an object tree through the frame and takes down what is
 * destroyed. setActive() puts a component into the three walk lists, and into starting_ if it has
 * not started yet; update() runs the start hooks before it walks updating_. Whoever leaves a list
 * leaves a null in its place, because a walk may be going on, and the nulls are swept later.
 * Destroyed objects and components wait in the dying lists until the frame's end, when
 * runBurials() calls their last hooks and then frees them.
 */
#include "engine/scene/scene.hpp"

#include <algorithm>
#include <stdexcept>

#include "kernel/console.hpp"
#include "kernel/loop.hpp"

namespace ladle {
namespace {

int nextId = 0;

// A hook that throws is reported with its name and the object's path, and the caller goes on, so
// one failing component does not keep the others from their turn.
template <class... Args>
void callHook(Component& component, void (Component::*hook)(Args...), const char* name, Args... args) {
  try {
    (component.*hook)(args...);
  } catch (...) {
    console::report(std::current_exception(), std::string(name) + " of \"" + component.object().path() + "\"");
  }
}

// Parents come before their children, depth first: for a with the children b and d, and c below b,
// the list is a, b, c, d. end() calls the last hooks in this order.
void listTree(Object& object, std::vector<Object*>& tree) {
  tree.push_back(&object);
  for (auto& child : object.children()) listTree(*child, tree);
}

void sweep(std::vector<Component*>& list) {
  std::erase(list, nullptr);
}

// Nulls the place instead of erasing it, so that the index and count of a walk through this list
// stay right.
void forget(std::vector<Component*>& list, const Component& component) {
  std::replace(list.begin(), list.end(), const_cast<Component*>(&component), static_cast<Component*>(nullptr));
}

}  // namespace

Scene::Scene(std::string name, Content* content) : name_(std::move(name)), content_(content), id_(++nextId) {}

Scene::~Scene() {
  // Objects go before the parts, which their last hooks may still use. Parts then go from the
  // back: one that asked for another in its constructor was listed after it, and so is freed
  // first.
  clear();
  while (!parts_.empty()) parts_.pop_back();
}

Content& Scene::content() const {
  if (!content_) throw std::logic_error("the scene \"" + name_ + "\" was made without content");
  return *content_;
}

Object& Scene::add(std::string name) {
  roots_.push_back(Owned<Object>(new Object(*this, nullptr, std::move(name))));
  Object& object = *roots_.back();
  ++treeVersion_;
  object.refreshActive();
  return object;
}

Object& Scene::assemble(Object* parent, std::string name, const std::function<void(Object&)>& build) {
  auto& siblings = parent ? parent->children_ : roots_;
  siblings.push_back(Owned<Object>(new Object(*this, parent, std::move(name))));
  Object& root = *siblings.back();
  ++treeVersion_;
  root.isAssembling_ = true;
  try {
    build(root);
  } catch (...) {
    root.destroy();
    throw;
  }
  // Dependencies are given to the whole tree before refreshActive(), so that a first hook can
  // already use another component of the same tree.
  for (Component* component : root.getAllBelow<Component>()) inject(*component);
  root.isAssembling_ = false;
  root.refreshActive();
  return root;
}

Object* Scene::find(std::string_view path) const {
  // For "shop/door" this is "shop", and the root is asked for "door", from index 5 on. Roots may
  // share a name: if one has nothing at that path, the next is tried.
  std::string_view first = path.substr(0, path.find('/'));
  for (auto& root : roots_) {
    if (root->isEnding() || root->name() != first) continue;
    if (first.size() == path.size()) return root.get();
    if (Object* found = root->find(path.substr(first.size() + 1))) return found;
  }
  return nullptr;
}

void Scene::inject(Component& component) {
  if (!injector_) return;
  try {
    injector_(component);
  } catch (...) {
    // The failure stays with this component: it is marked and reported, and the rest of the tree
    // still gets its dependencies.
    component.lacksDependencies_ = true;
    console::report(std::current_exception(), "giving \"" + component.object().path() + "\" what it needs");
  }
}

// The frame

void Scene::callAll(std::vector<Component*>& list, Hook hook) {
  if (list.empty()) return;
  std::size_t count = list.size();  // who comes meanwhile waits for the next frame
  const char* name = hook == &Component::update      ? "update"
                     : hook == &Component::fixedStep ? "fixed step"
                                                     : "late update";
  for (std::size_t i = 0; i < count; ++i) {
    Component* component = list[i];
    // A component that has not started is passed over but keeps its place, so a fixed step or late
    // update never comes before its start.
    if (!component || !component->isStarted_ || component->isEnding()) continue;
    callHook(*component, hook, name);
    // The place is looked up again, as the hook may have made the list grow or taken the component
    // out. The flag is cleared as it is read because the component's places in the other two lists
    // are judged on their own. A place emptied here comes back only when the component is followed
    // anew.
    if (list[i] == component && std::exchange(component->lacksHook_, false)) list[i] = nullptr;
  }
  sweep(list);
}

void Scene::fixedStep() {
  callAll(stepping_, &Component::fixedStep);
}

void Scene::update() {
  // The size is read anew each time round, so a component that becomes active during a start hook
  // is started in this same pass.
  for (std::size_t i = 0; i < starting_.size(); ++i) {
    Component* component = starting_[i];
    if (!component || component->isEnding()) continue;
    // Set before the hook: a component that switches itself off and on while it starts is not
    // queued for a second start.
    component->isStarted_ = true;
    callHook(*component, &Component::started, "start");
  }
  starting_.clear();
  callAll(updating_, &Component::update);
}

void Scene::lateUpdate() {
  callAll(lateUpdating_, &Component::lateUpdate);
}

void Scene::pause(bool isPaused) {
  for (Component* component : getAll<Component>())
    if (component->isActive()) callHook(*component, &Component::paused, "pause", isPaused);
}

// Components that are active are followed through the frame

void Scene::setActive(Component& component, bool active) {
  // Without a change nothing is called, so enabling and disabling hooks take turns. The flag and
  // the lists are brought up to date before the hook, which may itself switch the component again.
  if (component.isActive_ == active) return;
  component.isActive_ = active;
  if (active) {
    follow(component);
    callHook(component, &Component::enabled, "enabling");
  } else {
    unfollow(component);
    callHook(component, &Component::disabled, "disabling");
  }
}

void Scene::follow(Component& component) {
  if (!component.isStarted_) starting_.push_back(&component);
  for (auto* list : {&updating_, &stepping_, &lateUpdating_}) list->push_back(&component);
}

void Scene::unfollow(Component& component) {
  if (!component.isStarted_) forget(starting_, component);
  for (auto* list : {&updating_, &stepping_, &lateUpdating_}) forget(*list, component);
}

// Ends

void Scene::bury(Object& object) {
  dyingObjects_.push_back(&object);
  planBurials();
}

void Scene::bury(Component& component) {
  dyingComponents_.push_back(&component);
  planBurials();
}

void Scene::planBurials() {
  // One callback serves all burials asked for until it runs.
  if (std::exchange(isBurialSet_, true)) return;
  Loop::current().atFrameEnd([this, token = token()] {
    if (!token.isCancelled()) runBurials();
  });
}

void Scene::runBurials() {
  // Cleared first, so that a hook called below can plan again. The loop also takes what such hooks
  // add; a callback planned meanwhile then finds the lists empty.
  isBurialSet_ = false;
  while (!dyingObjects_.empty() || !dyingComponents_.empty()) {
    if (!dyingObjects_.empty()) {
      Object& object = *dyingObjects_.front();
      std::vector<Object*> tree;
      listTree(object, tree);
      // Takes the whole tree out of both dying lists, so a child destroyed along with its parent
      // is not buried twice.
      end(tree);
      auto& siblings = object.siblings();
      auto place = std::find_if(siblings.begin(), siblings.end(), [&](auto& one) { return one.get() == &object; });
      // Moved out before the place is erased: the object's destructor runs only when the sibling
      // list is whole again.
      Owned<Object> last = std::move(*place);
      siblings.erase(place);
    } else {
      Component& component = *dyingComponents_.front();
      setActive(component, false);
      if (component.isCreated_) callHook(component, &Component::destroyed, "destruction");
      component.detached();
      auto& all = component.object().components_;
      auto place = std::find_if(all.begin(), all.end(), [&](auto& one) { return one.get() == &component; });
      Owned<Component> last = std::move(*place);
      all.erase(place);
      std::erase(dyingComponents_, &component);
    }
  }
}

void Scene::end(const std::vector<Object*>& tree) {
  // Three passes, so that hooks find the tree still standing: first everything is switched off and
  // marked, then the destruction hooks run, and only then do lifetimes end. Freeing is left to the
  // caller.
  for (Object* object : tree) {
    markEnding(*object);
    for (auto& component : object->components_) {
      setActive(*component, false);
      markEnding(*component);
    }
  }
  for (Object* object : tree) {
    for (auto& component : object->components_)
      if (std::exchange(component->isCreated_, false)) callHook(*component, &Component::destroyed, "destruction");
  }
  for (Object* object : tree) {
    for (auto& component : object->components_) {
      component->detached();
      endLifetime(*component);
      std::erase(dyingComponents_, component.get());
    }
    endLifetime(*object);
    std::erase(dyingObjects_, object);
  }
}

void Scene::markTreeEnding() {
  markEnding(*this);
  for (auto& root : roots_) root->markTreeEnding();
}

void Scene::clear() {
  while (!roots_.empty()) {
    std::vector<Object*> tree;
    for (auto& root : roots_) listTree(*root, tree);
    end(tree);
    // roots_ is emptied before the objects are freed, from the last to the first. A root added
    // while they go gets a round of its own.
    auto last = std::exchange(roots_, {});
    while (!last.empty()) last.pop_back();
  }
  for (auto* list : {&starting_, &updating_, &stepping_, &lateUpdating_}) sweep(*list);
}

}  // namespace ladle
