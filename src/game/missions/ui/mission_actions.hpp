#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/audio/forward.hpp"
#include "game/data/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/presentation/flights/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Where a screen counts a currency itself, so that it is to fly there.
struct MissionFlightTarget {
  std::string currencyIdentifier;
  Ref<Rectangle> end;
  DESCRIBED(MissionFlightTarget);
};

/// What the buttons of the popup and of the list do, with their sounds and flights. The rules pay; a claim that they
/// refuse shows nothing.
class MissionActions final : public Component {
 public:
  /// True when it was paid now.
  bool Claim(std::shared_ptr<MissionAccessor> mission, Rectangle& button);
  void ClaimGroup(MissionGroupAccessor& group, Rectangle& from);
  /// Closes the screen, if there is a place to go to.
  void Go(std::shared_ptr<MissionAccessor> mission);

 private:
  DESCRIBED(MissionActions);
  void Fly(const CurrencyValue& value, Rectangle& from);

  Ref<SingleFlightManager> flights_;
  std::vector<MissionFlightTarget> targets_;
  Ref<Rectangle> starChest_;  // what a new star gives comes out of this, or else out of the button
  Ref<zeph::ZephAudioPlayer> missionGoCameraAudio_, missionClaimAudio_, missionGroupClaimAudio_, starRewardAudio_;

  MissionGoToSystem* goTo_ = nullptr;
  const StarAccessor* stars_ = nullptr;
  RewardAccessor* rewards_ = nullptr;
  WANTS(MissionActions, goTo_, stars_, rewards_);
};

}  // namespace ladle::world::inline ui
