#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/physics/bounds.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline clicks {

/// Something in the world that can be tapped.
class IClickableWorldObject {
 public:
  virtual ~IClickableWorldObject() = default;
  virtual Bounds GetBounds() const = 0;
  /// Ends with the next tap on it.
  virtual Task<> WaitForClick(CancelToken token) = 0;
};

class IWorldClickListener : public IClickableWorldObject {
 public:
  /// Does what a tap on it does, whatever a tutorial's filter says.
  virtual void OnClick() = 0;
};

/// For tutorials: lets the player tap only what they are about.
class IWorldClickableFilterer {
 public:
  virtual ~IWorldClickableFilterer() = default;
  virtual void SetFilterMode(bool active) = 0;
  /// Taps go through this screen to the world behind it.
  virtual void IgnoreGraphicRaycaster(const Canvas& screen) = 0;
  virtual void UnignoreGraphicRaycaster(const Canvas& screen) = 0;
  // What can be tapped while the filter is on
  virtual void AddClickableObjectToFilter(const IClickableWorldObject& object) = 0;
  virtual void RemoveClickableObjectFromFilter(const IClickableWorldObject& object) = 0;
};

class WorldClickManager final : public IWorldClickableFilterer {
 public:
  INJECTED(WorldClickManager, (WorldTouches & touches)) : touches_(touches) {}

  bool Accepts(const IClickableWorldObject& object) const;

  void SetFilterMode(bool active) override { filterMode_ = active; }
  void IgnoreGraphicRaycaster(const Canvas& screen) override;
  void UnignoreGraphicRaycaster(const Canvas& screen) override;
  void AddClickableObjectToFilter(const IClickableWorldObject& object) override;
  void RemoveClickableObjectFromFilter(const IClickableWorldObject& object) override;

 private:
  WorldTouches& touches_;
  std::vector<const IClickableWorldObject*> clickableFilter_;  // only compared
  bool filterMode_ = false;
};

}  // namespace ladle::world::inline clicks
