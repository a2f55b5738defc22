// Steps that hold the player or the tutorial back, and the one that only reports.
#include <cstdio>

#include "engine/input/input.hpp"
#include "flow/triggers/event_trigger.hpp"
#include "foundation/logging/logger.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/tutorials/framework/tutorial_manager.hpp"
#include "game/tutorials/framework/tutorial_node.hpp"
#include "game/tutorials/nodes/node_tools.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/after_seconds.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline tutorials {

enum class BlockAction { Block, RemoveBlock };
ENUM(BlockAction, Block, RemoveBlock)

/// A block lasts until it is removed, or until a step that blocks by itself has ended.
class BlockNode final : public TutorialActionNode {
  DESCRIBED(BlockNode);
  bool AllowManualScreenBlocking() const override { return false; }
  void Act() override { BlockEverything(action_ == BlockAction::Block); }

  BlockAction action_ = BlockAction::Block;
};
FIELDS_OF(BlockNode, TutorialFlowNode, action_)

/// Reports its analyticsValue.
class AnalyticsNode final : public TutorialActionNode, public IForcedAnalyticsNode {
  DESCRIBED(AnalyticsNode);
  void Init(zeph::GraphBuilder&) override { isAnalyticsNode_ = instantExecution_ = true; }
  void Act() override {}
};
FIELDS_OF(AnalyticsNode, TutorialFlowNode)

/// A party of guests comes, also while no others do.
class SpawnCustomerNode final : public TutorialActionNode {
  DESCRIBED(SpawnCustomerNode);
  void Act() override {
    signals_->fire(CustomerSpawnRequestEvent{-1, randomEntryPosition_ ? -1 : entryPosition_,
                                             addRegistrator_ ? registratorKey_ : ""});
  }

  bool randomEntryPosition_ = false, addRegistrator_ = false;
  int entryPosition_ = 0;
  std::string registratorKey_;
  SignalBus* signals_ = nullptr;
  WANTS(SpawnCustomerNode, signals_);
};
FIELDS_OF(SpawnCustomerNode, TutorialFlowNode, randomEntryPosition_, entryPosition_, addRegistrator_, registratorKey_)

// Waiting

/// Ends at once when there is no signal of that name.
class WaitUntilEventCalledNode final : public TutorialFlowNode {
  DESCRIBED(WaitUntilEventCalledNode);
  Task<> ExecuteTutorialNode(CancelToken token) override {
    if (!findClass(eventTrigger_.eventType)) co_return;
    bool isHeard = false;
    Subscription hearing = eventTrigger_.Follow(*signals_, [&](const AnySignal&) { isHeard = true; });
    co_await nextFrameWhen([&] { return isHeard; }, token);
  }

  zeph::EventTrigger eventTrigger_;
  SignalBus* signals_ = nullptr;
  WANTS(WaitUntilEventCalledNode, signals_);
};
FIELDS_OF(WaitUntilEventCalledNode, TutorialFlowNode, eventTrigger_)

class WaitUntilRegistratorExistsNode final : public TutorialFlowNode {
  DESCRIBED(WaitUntilRegistratorExistsNode);
  Task<> ExecuteTutorialNode(CancelToken token) override {
    const float timeout = timeout_();
    if (co_await WaitForKey(*this, registratorId_, timeout, token)) co_return;
    char shown[32];
    std::snprintf(shown, sizeof shown, "%.1f", double(timeout));
    logger_->W("<b>WaitUntilRegistratorExistsNode:</b> Waiting for registrator timed out after {0} seconds",
               {std::string(shown)});
  }

  std::string registratorId_;
  zeph::In<float> timeout_;
};
FIELDS_OF(WaitUntilRegistratorExistsNode, TutorialFlowNode, registratorId_, timeout_)

/// Leaves the player alone for so many seconds, or up to a signal, and then until he has the restaurant before him and
/// his fingers off it. Meanwhile the tutorial counts as none, so the popups that wait for their turn come first.
class RestNode final : public TutorialFlowNode {
  DESCRIBED(RestNode);
  bool AllowManualScreenBlocking() const override { return false; }
  bool IsBusy() const { return !IsPlayerFree(*canvases_, nullptr); }
  Task<> ExecuteTutorialNode(CancelToken token) override {
    While resting = manager_->Rest();
    bool isHeard = false;
    Subscription hearing;
    if (!until_.eventType.empty()) hearing = until_.Follow(*signals_, [&](const AnySignal&) { isHeard = true; });
    const auto isTime = afterSeconds(seconds_);
    co_await when([&] { return isHeard || isTime(); }, token);
    do {
      co_await when([this] { return !IsBusy(); }, token);
      const auto isCalm = afterSeconds(calmSeconds_);
      co_await when([&] { return IsBusy() || (isCalm() && input_->isIdle()); }, token);
    } while (IsBusy());
  }

  float seconds_ = 0;
  zeph::EventTrigger until_;
  float calmSeconds_ = 1.2f;  // longer than any popup waits for the one before it

  TutorialManager* manager_ = nullptr;
  const IUICanvasManager* canvases_ = nullptr;
  const Input* input_ = nullptr;
  SignalBus* signals_ = nullptr;
  WANTS(RestNode, manager_, canvases_, input_, signals_);
};
FIELDS_OF(RestNode, TutorialFlowNode, seconds_, until_, calmSeconds_)

}  // namespace ladle::world::inline tutorials
