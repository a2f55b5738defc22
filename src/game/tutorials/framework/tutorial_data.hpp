#pragma once
#include <string>
#include <vector>

#include "flow/graphs/flow_graph_asset.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline tutorials {

struct SpeakerData {
  std::string identifier;
  std::string sprite;  // the address of the portrait's picture
  std::string apparentName;
  DESCRIBED(SpeakerData);
};

/// One tutorial: a file whose address is its identifier.
struct TutorialData {
  std::string identifier;
  bool autoCompleteOnReachedExit = false;
  /// When the game ends in the middle of it, its trigger may start it again. Otherwise it counts as complete then.
  bool continueAfterRelaunch = false;
  zeph::FlowGraphAsset graph;
  std::vector<SpeakerData> speakers;

  const SpeakerData* Speaker(const std::string& name) const;
  DESCRIBED(TutorialData);
};

}  // namespace ladle::world::inline tutorials
