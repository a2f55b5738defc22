#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/world_core/events/world_change_events.hpp"

namespace ladle::universe {

/// The overlay behind which another world loads: the restaurant that the player is on his way to, how much of it has
/// been downloaded or made ready, and a word if that costs him mobile data.
class WorldTransitionUI final : public Component {
 public:
  /// The first restaurant stands in for a world that has none of its own here.
  void SetDestination(const std::string& world);
  void SetUp(const zeph::BundleGroupDownloadInformation& information);
  /// The progress of the present state, 0 to 1, with which the next one begins. What is shown never falls: after a
  /// download, which takes longest, it stays full.
  void Follow(float progress, WorldTransitionState next);
  /// In place of the word on mobile data, for as long as the download lasts.
  void SetInformation(std::string text);
  /// Fades, and destroys its object.
  Task<> CloseUI();

 private:
  DESCRIBED(WorldTransitionUI);
  void update() override;
  void SetProgress(float progress);
  void ShowDownload(float progress);
  void ShowShare(float share);

  Ref<Frame> frame_;
  Ref<Object> restaurants_, wifiNotification_;
  Ref<Rectangle> truck_;
  Ref<Bar> slider_;
  Ref<Label> wifiNotificationText_, sliderInfo_, label_, percentageText_;

  const Device* device_ = nullptr;
  WorldTransitionState state_ = WorldTransitionState::Scene;
  float megabytesToDownload_ = 0, shown_ = 0;
  bool hasInformation_ = false;
  WANTS(WorldTransitionUI, device_);
};

}  // namespace ladle::universe
