/*
 * Declares a popup that is handed a world and its standing once, at opening, and from then on
 * counts time by itself until it is disabled. It never asks for newer data.
 */
#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/data/forward.hpp"
#include "game/world_map/world_standing.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// Tells what awaits the player in another restaurant. It only informs: its buttons are the map's.
class SagaMapWorldGoPopupUI final : public Component {
 public:
  void UIOpened(const WorldInfo& world, WorldStanding standing);

 private:
  DESCRIBED(SagaMapWorldGoPopupUI);
  // Ends the counting loop, which has no other end of its own. The next UIOpened starts it again.
  void disabled() override { opening_.cancel(); }
  void ShowState(bool isOpen);
  void ShowReadyToClaim();
  Task<> CountTime(CancelToken token);

  Ref<Label> selectedWorldName_;
  Ref<ImageView> selectedWorldIcon_, worldImage_, worldSign_, managerImage_, absentManagerImage_, lockImage_;
  Ref<Object> managerActiveState_, managerDeactiveState_, openText_, closeText_;
  Ref<Bar> offlineDurationBar_;
  Ref<Label> offlineDurationText_, managerDurationText_, unmanagedText_;
  Ref<Label> totalCustomerText_, customerRateName_, customerRateText_, unlockablesText_;

  zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  StringTables* texts_ = nullptr;
  // A copy of its own, since the counting loop outlives the call to UIOpened and also changes the
  // last logout in it.
  WorldStanding standing_;
  CancelSource opening_;
  WANTS(SagaMapWorldGoPopupUI, times_, texts_);
};

}  // namespace ladle::world::inline ui
