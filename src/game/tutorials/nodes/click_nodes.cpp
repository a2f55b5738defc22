// Steps that point at something and wait for the player's finger.
#include <algorithm>
#include <optional>

#include "engine/input/input.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/scroller.hpp"
#include "engine/world/box_collider.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/scenes/registrator_state_change_flagger.hpp"
#include "game/presentation/canvases/scrollable_holder.hpp"
#include "game/tutorials/framework/blockers.hpp"
#include "game/tutorials/nodes/pointing_node.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline tutorials {
namespace {

std::shared_ptr<zeph::ITrackerTarget> TargetOf(Rectangle& rectangle) {
  return std::make_shared<zeph::RectTransformTrackerTarget>(rectangle);
}

Task<> WaitForButton(Lifetime&, std::string key, zeph::IZephLogger* logger, CancelToken token) {
  if (zeph::Registrator::KeyExists(key)) co_return;
  if (co_await nextFrameWhen([&] { return zeph::Registrator::KeyExists(key); }, token).quietly())
    logger->D("ClickUINode: Found registrator '{0}'", {key});
}

/// A page that is no such list has no step that scrolls it: it brings the target to its middle, and stays there.
void HoldPageAt(Rectangle& target, CleanUp& cleanUp) {
  constexpr double scrollSeconds = 0.7;
  const Ref page(target.object().getAbove<ScrollView>());
  if (!page) return;
  const float below = need<Rectangle>(page->object()).rect().middle().y - target.rectIn(page->object()).middle().y;
  page->scrollTo({0, std::clamp(page->offset().y + below, 0.f, page->range().y)}, scrollSeconds);
  auto allow = [page](bool isAllowed) {
    if (!page) return;
    page->setDraggable(isAllowed);
    page->setScrollable(isAllowed);
  };
  allow(false);
  cleanUp += [allow] { allow(true); };
}

/// The player cannot move the list that the target lies in, if any.
void HoldListStill(Object& target, CleanUp& cleanUp) {
  auto* list = target.getAbove<IScrollableHolder>();
  if (!list) return HoldPageAt(need<Rectangle>(target), cleanUp);
  list->DisableInteraction();
  cleanUp += [list, isThere = Ref(dynamic_cast<Component&>(*list))] {
    if (isThere) list->EnableInteraction();
  };
}

/// The screen round the target has no close button meanwhile: it could not be tapped.
void HideCloseButton(const Object& target, CleanUp& cleanUp) {
  auto* frame = target.getAbove<Frame>();
  if (!frame || !frame->closeButton() || frame->closeButton() == &target) return;
  frame->setDismissible(false);
  cleanUp += [frame = Ref(frame)] {
    if (frame) frame->setDismissible(true);
  };
}

/// The point of the screen at which the middle of a thing in the world is seen.
class ClickableTracker final : public zeph::ITrackerTarget {
 public:
  explicit ClickableTracker(ClickableMono& clickable) : clickable_(clickable) {}
  bool CheckValidity() const override { return bool(clickable_); }
  Rect GetWorldRect() const override {
    const Camera* camera = Camera::of(clickable_->scene());
    const Bounds bounds = clickable_->GetBounds();
    return camera ? Rect{camera->toScreen((bounds.low + bounds.high) / 2.f)} : Rect{};
  }

 private:
  Ref<ClickableMono> clickable_;
};

}  // namespace

/// Nothing can be touched but a button.
class ClickUINode final : public SpotlightNode {
  DESCRIBED(ClickUINode);
  Task<> ExecuteTutorialNode(CancelToken token) override;
  bool AllowManualScreenBlocking() const override { return false; }

  std::string uiRegistryKey_;
  bool waitUntilRegistratorExists_ = false, checkForScrollable_ = false, disablePlayerDrag_ = false;
};

FIELDS_OF(ClickUINode, SpotlightNode, uiRegistryKey_, waitUntilRegistratorExists_, checkForScrollable_,
          disablePlayerDrag_)

Task<> ClickUINode::ExecuteTutorialNode(CancelToken token) {
  if (waitUntilRegistratorExists_) co_await WaitForButton(*this, uiRegistryKey_, logger_, token);
  if (token.isCancelled()) co_return;
  Button& button = Registered<Button>(uiRegistryKey_);
  const Target target = TargetOf(Registered<Rectangle>(uiRegistryKey_));

  CleanUp cleanUp;
  if (checkForScrollable_ && disablePlayerDrag_) HoldListStill(button.object(), cleanUp);
  HideCloseButton(button.object(), cleanUp);
  worldClickFilterer_->SetFilterMode(true);
  blocker_->Activate(Track(target, {}, cleanUp));
  cleanUp += [this] {
    blocker_->Deactivate();
    worldClickFilterer_->SetFilterMode(false);
  };
  ShowSpotlight(target, cleanUp);

  bool isClicked = false;
  Subscription hearing = button.clicked().add([&] { isClicked = true; });
  try {
    co_await WaitForTap([&] { return isClicked; }, button.object(), token);
    HandOverTint();
  } catch (const OperationCancelled&) {  // the runner looks at the token next
  }
}

/// Nothing can be touched but a thing in the world. Its paddings grow with the screen.
class ClickWorldNode final : public SpotlightNode {
  DESCRIBED(ClickWorldNode);
  Task<> ExecuteTutorialNode(CancelToken token) override;
  bool AllowManualScreenBlocking() const override { return false; }
  void LetThrough(ClickableMono& clickable, CleanUp& cleanUp);
  /// The part of a sign that is tapped; none for a thing with a collider.
  static Rectangle* SignOf(const ClickableMono& clickable);

  std::string key_;
};

FIELDS_OF(ClickWorldNode, SpotlightNode, key_)

Task<> ClickWorldNode::ExecuteTutorialNode(CancelToken token) {
  constexpr float screenHeightOfPaddings = 1792;
  ClickableMono& clickable = Registered<ClickableMono>(key_);
  Rectangle* sign = SignOf(clickable);
  const Target target = sign ? TargetOf(*sign) : std::make_shared<ClickableTracker>(clickable);

  CancelSource listening;
  CleanUp cleanUp;
  LetThrough(clickable, cleanUp);
  // A sign lies on a canvas, so its taps need a hole as a button's do.
  blocker_->Activate(Track(sign ? target : std::make_shared<zeph::NilTrackerTarget>(), {}, cleanUp));
  cleanUp += [&, this] {
    blocker_->Deactivate();
    listening.cancel();
  };
  ShowSpotlight(target, cleanUp, ScreenSize().y / screenHeightOfPaddings);

  const Task<> click = clickable.WaitForClick(listening.token());
  co_await WaitForTap([&] { return click.isDone(); }, clickable.object(), token);
  HandOverTint();
}

void ClickWorldNode::LetThrough(ClickableMono& clickable, CleanUp& cleanUp) {
  const Canvas* blocker = blocker_->GetGraphicRaycaster();
  if (blocker) worldClickFilterer_->IgnoreGraphicRaycaster(*blocker);
  worldClickFilterer_->AddClickableObjectToFilter(clickable);
  worldClickFilterer_->SetFilterMode(true);
  // Both may be gone by then: the filter only compares their addresses.
  cleanUp += [this, blocker, allowed = static_cast<IClickableWorldObject*>(&clickable)] {
    if (blocker) worldClickFilterer_->UnignoreGraphicRaycaster(*blocker);
    worldClickFilterer_->RemoveClickableObjectFromFilter(*allowed);
    worldClickFilterer_->SetFilterMode(false);
  };
}

Rectangle* ClickWorldNode::SignOf(const ClickableMono& clickable) {
  if (clickable.object().getBelow<BoxCollider>()) return nullptr;
  for (Graphic* part : clickable.object().getAllBelow<Graphic>())
    if (dynamic_cast<Pressable*>(part)) return Rectangle::of(part->object());
  return nullptr;
}

/// Points at a button whenever that can be used, until it is tapped. The player may do as he likes meanwhile.
class NotBlockingClickUINode final : public PointingNode {
  DESCRIBED(NotBlockingClickUINode);
  Task<> ExecuteTutorialNode(CancelToken token) override;
  bool AllowManualScreenBlocking() const override { return false; }

  std::string uiRegistryKey_;
  bool waitUntilRegistratorExists_ = false, checkForScrollable_ = false, disablePlayerDrag_ = false;
};

FIELDS_OF(NotBlockingClickUINode, PointingNode, uiRegistryKey_, waitUntilRegistratorExists_, checkForScrollable_,
          disablePlayerDrag_)

Task<> NotBlockingClickUINode::ExecuteTutorialNode(CancelToken token) {
  if (waitUntilRegistratorExists_) co_await WaitForButton(*this, uiRegistryKey_, logger_, token);
  token.throwIfCancelled();
  auto* flagger = RegisteredObject(uiRegistryKey_).get<zeph::RegistratorStateChangeFlagger>();
  if (!flagger)
    throw std::runtime_error(
        "RegistratorStateChangeFlagger doesn't exists near registerator. NotBlockingClickUINode requires "
        "RegistratorStateChangeFlagger near Registerator.");
  Button& button = Registered<Button>(uiRegistryKey_);
  const Target target = TargetOf(Registered<Rectangle>(uiRegistryKey_));

  CleanUp cleanUp;
  if (checkForScrollable_ && disablePlayerDrag_) HoldListStill(button.object(), cleanUp);
  std::optional<CleanUp> pointing;
  auto onRegistratorStateChanged = [&, this](bool isActive) {
    pointing.reset();
    if (isActive) ShowPointer(target, pointing.emplace());
  };
  onRegistratorStateChanged(flagger->GetCurrentStatus());

  bool isClicked = false;
  Subscriptions hearing;
  hearing += flagger->RegisterToRegistratorStateChanged(onRegistratorStateChanged);
  hearing += button.clicked().add([&] { isClicked = true; });
  co_await nextFrameWhen([&] { return isClicked; }, token);
}

/// Points at a part of the interface until the player lifts a finger anywhere.
class PointUINode final : public SpotlightNode {
  DESCRIBED(PointUINode);
  Task<> ExecuteTutorialNode(CancelToken token) override {
    CleanUp cleanUp;
    ShowSpotlight(TargetOf(Registered<Rectangle>(uiRegistryKey_)), cleanUp);
    const auto& touches = input_->touches();
    co_await nextFrameWhen([&] { return !touches.empty() && touches.front().phase == Touch::Phase::Ended; }, token);
    HandOverTint();
  }

  std::string uiRegistryKey_;
  const Input* input_ = nullptr;
  WANTS(PointUINode, input_);
};
FIELDS_OF(PointUINode, SpotlightNode, uiRegistryKey_)

/// Whether there is something to point at: it is registered and switched on.
class IsShownNode final : public TutorialNode {
  DESCRIBED(IsShownNode);
  Value GetValue(std::string_view) override {
    return zeph::Registrator::KeyExists(key_) && RegisteredObject(key_).isActive();
  }

  std::string key_;
  zeph::Out result_;
};
FIELDS_OF(IsShownNode, BaseNode, key_, result_)

}  // namespace ladle::world::inline tutorials
