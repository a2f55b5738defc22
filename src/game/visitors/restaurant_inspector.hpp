#pragma once
#include <vector>

#include "foundation/audio/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/visitors/visitor.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

class CustomerWorldUIShower;
class InspectorManager;

/// The inspector in person. He looks about until his manager ends the visit, waits for what he is owed, shows what he
/// thinks of it all, and leaves.
class RestaurantInspector final : public Visitor {
 public:
  void SetInspector(Ref<Object> spawnPoint, InspectorManager& manager);
  /// A whole visit. He fires InspectionStartedEvent at the first of the points, unless all is clean by then.
  Task<> InspectDecor(std::vector<Ref<Object>> roamPoints);
  void StopInspection() { canInspect_ = false; }
  void FailInspection() { getAngry_ = true; }

 private:
  DESCRIBED(RestaurantInspector);
  Task<> Roam(CancelToken stay, std::vector<Ref<Object>> roamPoints);
  void GetHappy();
  void GetAngry();

  Ref<CustomerWorldUIShower> reactionBubble_;
  Ref<zeph::ZephAudioPlayer> happySound_, angrySound_;

  InspectorAccessor* accessor_ = nullptr;
  SignalBus* signals_ = nullptr;
  Ref<InspectorManager> manager_;
  bool canInspect_ = false, getAngry_ = false;
  WANTS(RestaurantInspector, accessor_, signals_);
};

}  // namespace ladle::world
