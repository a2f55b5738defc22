/*
 * Carries out what the buttons for missions ask for, and shows the outcome. Claim and ClaimGroup
 * first let the accessor decide, and only after its consent send the rewards through Fly and play
 * a sound. Go plays one only when the result is WorldRegistrator.
 */
#include "game/missions/ui/mission_actions.hpp"

#include <algorithm>

#include "engine/ui/rectangle.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_go_to_system.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/world_core/level_accessor.hpp"
#include "game/world_core/reward_accessor.hpp"

namespace ladle::world::inline ui {

FIELDS(MissionFlightTarget, currencyIdentifier, end)
FIELDS(MissionActions, flights_, targets_, starChest_, missionGoCameraAudio_, missionClaimAudio_,
       missionGroupClaimAudio_, starRewardAudio_)

bool MissionActions::Claim(std::shared_ptr<MissionAccessor> mission, Rectangle& button) {
  // Read before AttemptComplete, as the difference between the two counts tells which stars this
  // claim has earned.
  const int starsBefore = stars_->EarnedStarCount();
  if (!mission || !mission->AttemptComplete()) return false;
  Fly(mission->Reward(), button);

  const int starsNow = stars_->EarnedStarCount();
  const auto& chests = rewards_->StarLevelUpReward();
  // Stars count from 0 here: from 2 to 4 stars the entries 2 and 3 fly. With only 3 entries the
  // loop ends after entry 2, so stars beyond the list give no flight.
  for (int star = starsBefore; star < std::min(starsNow, int(chests.size())); ++star)
    for (auto& value : chests[std::size_t(star)].currencyReward) Fly(value, starChest_ ? *starChest_ : button);
  (starsNow > starsBefore ? starRewardAudio_ : missionClaimAudio_)->Play();
  return true;
}

void MissionActions::ClaimGroup(MissionGroupAccessor& group, Rectangle& from) {
  if (!group.AllMissionsAreCompleted()) return;
  const Reward reward = group.GroupReward();  // the group goes with its claim
  if (!group.AttemptCompleteGroup()) return;
  for (auto& value : reward.currencyReward) Fly(value, from);
  missionGroupClaimAudio_->Play();
}

void MissionActions::Go(std::shared_ptr<MissionAccessor> mission) {
  if (mission && goTo_->MissionGoTo(mission->QuorMissionBase()) == MissionGoToType::WorldRegistrator)
    missionGoCameraAudio_->Play();
}

void MissionActions::Fly(const CurrencyValue& value, Rectangle& from) {
  auto target = std::ranges::find(targets_, value.Identifier(), &MissionFlightTarget::currencyIdentifier);
  // A currency without an entry in targets_ is queued with its start alone; the others also get
  // the end that this screen has named.
  if (target == targets_.end()) return flights_->QueueFlight(value.Identifier(), value.Amount(), &from);
  flights_->QueueFlight(value.Identifier(), value.Amount(), FlightEnds{&from, target->end});
}

}  // namespace ladle::world::inline ui
