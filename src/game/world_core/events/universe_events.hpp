#pragma once
#include <string>

#include "game/data/values/reward.hpp"
#include "game/data/values/world_session_identifier.hpp"

/// Signals that all worlds share. Those of a world on its way stand in world_change_events.hpp.
namespace ladle::universe {

// Worlds

/// Its initial loaders are through; it is not active yet.
struct WorldSessionLoadedEvent {
  WorldSessionIdentifier Identifier;
  DESCRIBED(WorldSessionLoadedEvent);
};
/// The player is in it.
struct FirstWorldOfSessionLoadedEvent {
  WorldSessionIdentifier Identifier;
  DESCRIBED(FirstWorldOfSessionLoadedEvent);
};
struct WorldActiveStateChangedEvent {
  DESCRIBED(WorldActiveStateChangedEvent);
};
struct WorldSessionUnloadedEvent {
  DESCRIBED(WorldSessionUnloadedEvent);
};
struct WorldSwitchRequested {
  std::string WorldIdentifier, ClosedWorldIdentifier;
  DESCRIBED(WorldSwitchRequested);
};

// Rewards

struct RewardQueuedEvent {
  ladle::Reward Reward;
  DESCRIBED(RewardQueuedEvent);
};
/// The player has got it.
struct RewardAppliedEvent {
  ladle::Reward Reward;
  DESCRIBED(RewardAppliedEvent);
};
/// He has got one that was written down before.
struct RewardConsumedEvent {
  ladle::Reward Reward;
  DESCRIBED(RewardConsumedEvent);
};

// The player

/// The version with which he began; the universe's save keeps it.
struct InitialVersionSet {
  std::string InitialVersion;
  DESCRIBED(InitialVersionSet);
};
struct RankChangedEvent {
  int previousRank = 0;
  bool globalRank = false;
  DESCRIBED(RankChangedEvent);
};
struct NativeUserReviewOpenedSuccessfully {
  DESCRIBED(NativeUserReviewOpenedSuccessfully);
};

// For analytics

struct PacksBundleDownloadEvent {
  int Result = 0;
  float DownloadTime = 0;
  std::string AssetName, WorldIdentifier;
  DESCRIBED(PacksBundleDownloadEvent);
};
struct SessionStartedEvent {
  std::string EventName, LoginType;
  DESCRIBED(SessionStartedEvent);
};
struct UserReviewSentEvent {
  std::string EventName, Review;
  int Rating = 0;
  DESCRIBED(UserReviewSentEvent);
};
struct UserTriedToOpenDebugCanvas {
  std::string EventName;
  bool Successful = false;
  DESCRIBED(UserTriedToOpenDebugCanvas);
};

}  // namespace ladle::universe
