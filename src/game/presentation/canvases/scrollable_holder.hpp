#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// A list that a tutorial can scroll and hold still. `itemPosition` is where the item's top is to stand: a share of the
/// window, from the top down.
class IScrollableHolder {
 public:
  virtual ~IScrollableHolder() = default;
  virtual void ScrollTo(int index, float itemPosition) = 0;
  virtual bool IsAnyAnimationRunning() const = 0;
  // Whether the player can move it
  virtual void EnableInteraction() = 0;
  virtual void DisableInteraction() = 0;
};

/// Where a list stood when it was left.
struct ScrollHistoryHolder {
  int Index = -1;          // the item in the middle of those in sight; -1 for none
  float ItemPosition = 0;  // how far the list was scrolled
};

/// Makes the RecyclingList beside it such a list.
class ScrollableList : public Component, public IScrollableHolder {
 public:
  RecyclingList& List() const;

  void ScrollTo(int index, float itemPosition) final;
  bool IsAnyAnimationRunning() const final;
  void EnableInteraction() final { SetInteraction(true); }
  void DisableInteraction() final { SetInteraction(false); }

  ScrollHistoryHolder History() const;
  void ReturnTo(const ScrollHistoryHolder& history);

 protected:
  DESCRIBED(ScrollableList);

 private:
  void SetInteraction(bool isAllowed);
};

}  // namespace ladle::world::inline ui
