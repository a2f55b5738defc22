#pragma once
#include "engine/scene/scene_installer.hpp"
#include "kernel/describe.hpp"

namespace ladle::zeph::inline flow {

/// Lets a container run graphs, whose nodes then get what they need from it. It must have a logger, preferences, task
/// queues and an IPersistentDataStoreController; its FlowGraphTriggerData, if it has any, are followed.
///
/// SOVariables that are bound above it keep their "App Session" values beyond its end.
class ZephFlowInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(ZephFlowInstaller);
};

}  // namespace ladle::zeph::inline flow
