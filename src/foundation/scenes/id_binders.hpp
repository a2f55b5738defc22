#pragma once
#include <type_traits>
#include <vector>

#include "engine/scene/object.hpp"
#include "engine/scene/scene_installer.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline binders {

/// Offers things of a scene to those who ask for them by the name of the object that this stands on:
///
///   void Inject(Named<std::vector<Object*>, "CustomerQueuePoints"> points);
///
/// These are all below the object, depth first, or its direct children alone, or the ones of a list.
template <class T>
class IdComponentBinder : public SceneInstaller {
 public:
  void Install(Container& container) override {
    for (T* target : Targets()) container.bindInstance(*target).named(object().name());
  }

 protected:
  std::vector<T*> Targets() const {
    std::vector<T*> targets;
    if (manualList_) {
      for (auto& target : targetList_)
        if (target) targets.push_back(target.get());
      return targets;
    }
    for (auto& child : object().children()) Collect(*child, targets);
    return targets;
  }

  bool manualList_ = false, onlyChildrenOfSelf_ = false;
  std::vector<Ref<T>> targetList_;

 private:
  void Collect(Object& object, std::vector<T*>& targets) const {
    if constexpr (std::is_same_v<T, Object>) {
      targets.push_back(&object);
    } else {
      for (auto& component : object.components())
        if (auto* found = dynamic_cast<T*>(component.get())) targets.push_back(found);
    }
    if (onlyChildrenOfSelf_) return;
    for (auto& child : object.children()) Collect(*child, targets);
  }
};

/// Places: objects for where they stand.
class IdTransformBinder final : public IdComponentBinder<Object> {
  DESCRIBED(IdTransformBinder);
};

/// The object that it stands on, by its own name: `Named<Object&, "EntrancePoint">`.
class SingleTransformBinder final : public SceneInstaller {
 public:
  void Install(Container& container) override { container.bindInstance(object()).named(object().name()); }

 private:
  DESCRIBED(SingleTransformBinder);
};

}  // namespace ladle::zeph::inline binders
