#include "game/world_map/ui/worlds_screen.hpp"

#include "engine/device/device.hpp"
#include "engine/device/string_tables.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/errors/errors.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/signals.hpp"
#include "services/online/authentication.hpp"

namespace ladle::world::inline ui {

using namespace zeph::analytics;

FIELDS_OF(WorldsScreen, CanvasUI)

std::string WorldNameKey(const WorldUnlockAccessor& worlds, const std::string& world) {
  return "Universal Content Table/" + worlds.GetNameOfWorld(world);
}

void WorldsScreen::Inject(WorldUnlockAccessor& worlds, ITimeline& timeline, zeph::IAssetProvider& assets,
                          zeph::IAuthenticationManager& authentication, zeph::IErrorHandler& errors,
                          const Device& device, StringTables& texts) {
  worlds_ = &worlds;
  cover_ = RestaurantCover(timeline);
  assets_ = &assets;
  authentication_ = &authentication;
  errors_ = &errors;
  device_ = &device;
  texts_ = &texts;
}

void WorldsScreen::OnUIOpened(const SagaMapContextData&) {
  cover_.Open();
  std::string unlocked;
  for (const WorldInfo& world : worlds_->GetAllWorlds())
    if (worlds_->IsWorldUnlocked(world.identifier)) unlocked += world.identifier + " ";
  Signals().fire(UIOpenAnalyticsEvent{JoinEventName(EventCategory::Visual, EventSubCategory::Open, EventName::WorldsUI),
                                      "Footer", unlocked, ScreenSequenceID()});
  OnShown();
}

void WorldsScreen::OnUIClosed(bool) {
  if (!cover_.IsOpen()) return;
  cover_.Close();
  OnHidden();
}

WorldsScreen::Passage WorldsScreen::AskForPassage(const std::string& world) {
  if (!authentication_->IsLoggedIn()) {
    SignIn();
    errors_->Alert(texts_->text("Map", "signedOut"), texts_->text("Map", "ok")).forget();
    return Passage::SignedOut;
  }
  const bool isFree =
      device_->isOnline() || (!assets_->IsUsingLocalManifest() && assets_->BundleGroupIsLoadedOrDownloaded(world));
  Signals().fire(
      UIClickAnalyticsEvent{JoinEventName(EventCategory::Visual, EventSubCategory::ClickUI, EventName::WorldGo),
                            world + (isFree ? "_on" : "_off"), ScreenSequenceID()});
  return isFree ? Passage::Free : Passage::Offline;
}

void WorldsScreen::SignIn() {
  if (!authentication_->IsLoggedIn()) authentication_->SignInAnonymously(token(), zeph::PushLocal::Yes).forget();
}

}  // namespace ladle::world::inline ui
