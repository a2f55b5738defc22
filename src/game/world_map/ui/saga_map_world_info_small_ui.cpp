/*
 * Keeps the small panel beside a house up to date and moves it in and out by its scale. Setup
 * binds it to a world and hides it at scale zero until Play brings it out. While it is enabled and
 * has a world, a loop works out the standing afresh every five seconds and chooses what to show.
 * The same standing is open to the house and the map, which decide by it on colours and popups.
 */
#include "game/world_map/ui/saga_map_world_info_small_ui.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/economy/service/customer_accessor.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_map/ui/worlds_screen.hpp"
#include "game/world_map/world_info_loader_accessor.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(SagaMapWorldInfoSmallUI, panel_, youAreHerePanel_, newWorldPanel_, tip_, titleText_, countText_, countText2_,
       notifObject_, notifImg_, openOfflineText_, closedOfflineText_, fullGlow_, readyGlow_, piggyImage_, lockImage_)

static constexpr double refreshSeconds = 5;
static constexpr float standingBack = 0.92f;

// Keeps pointers to what it is given, so those objects must outlive the panel.
void SagaMapWorldInfoSmallUI::Inject(const WorldUnlockAccessor& worlds, const WorldInfoLoaderAccessor& others,
                                     CustomerAccessor& customers, Named<int, "ManagerOfflineImpactTime"> managerHours) {
  worlds_ = &worlds;
  others_ = &others;
  customers_ = &customers;
  managerHours_ = managerHours.value;
}

void SagaMapWorldInfoSmallUI::Setup(const std::string& world, float side) {
  worldID_ = world;
  titleText_->setKey(WorldNameKey(*worlds_, world));
  // Puts the tip on the edge towards the house: the left one when the panel stands at the right.
  // The scale below mirrors it to match.
  tip_->setAnchor({side > 0 ? 0 : 1, 1});
  tip_->object().setLocalScale({side, 1, 1});
  // Before the scale is set, or a motion still running would bring the panel back into sight.
  motion_.kill();
  object().setLocalScale(glm::vec3(0));
  // While inactive it starts no loop; enabled() does that later.
  if (isActive()) KeepFresh();
}

void SagaMapWorldInfoSmallUI::Play(Motion motion) {
  motion_.kill();
  // Initial and Open both lead to full size. They differ in where they start: from zero after
  // Setup, or from 0.92 after a Close.
  motion_ = scaleTo(object(), glm::vec3(motion == Motion::Close ? standingBack : 1), 0.3).ease(Ease::OutBack);
}

std::optional<WorldStanding> SagaMapWorldInfoSmallUI::Standing() const {
  const universe::DataForWorld* data = others_->Find(worldID_);
  if (!data) return std::nullopt;
  return WorldStanding::Of(worldID_, *data, managerHours_, Loop::current().clock().steadyUtc());
}

bool SagaMapWorldInfoSmallUI::ShouldGoToWorldDirectly() const {
  return worldID_ == worlds_->CurrentWorld() || !Standing();
}

void SagaMapWorldInfoSmallUI::KeepFresh() {
  // Setup and enabled() can both come here, and cancelling first leaves one loop at most.
  following_.cancel();
  following_ = {};
  if (!worldID_.empty()) RefreshEverySoOften(following_.token()).forget();
}

Task<> SagaMapWorldInfoSmallUI::RefreshEverySoOften(CancelToken token) {
  for (;;) {
    // Before the first wait, so the panel does not show the last world's state for five seconds.
    Refresh();
    co_await seconds(refreshSeconds, token);
  }
}

void SagaMapWorldInfoSmallUI::Refresh() {
  const bool isHere = worldID_ == worlds_->CurrentWorld();
  const std::optional<WorldStanding> standing = isHere ? std::nullopt : Standing();
  // A world that is known but was never opened counts as new. That way exactly one of the three
  // panels is active.
  const bool wasLeft = standing && standing->wasOpened;
  youAreHerePanel_->setActive(isHere);
  panel_->setActive(wasLeft);
  newWorldPanel_->setActive(!isHere && !wasLeft);
  if (isHere) countText2_->setText(customers_->GetWorldTotalServedCustomerCount());
  if (wasLeft) ShowWhatWaits(*standing);
}

void SagaMapWorldInfoSmallUI::ShowWhatWaits(const WorldStanding& standing) {
  const bool isFull = standing.IsFull(Loop::current().clock().steadyUtc()), isReady = !standing.unlockables.empty();
  countText_->setText(standing.servedCustomers);
  piggyImage_->setGrey(!isFull);
  fullGlow_->setActive(isFull);
  openOfflineText_->setActive(!isFull);
  closedOfflineText_->setActive(isFull);
  lockImage_->setGrey(!isReady);
  readyGlow_->setActive(isReady);
  notifImg_->setActive(isReady);
  // The badge appears for either reason, but its picture only when something is ready to unlock.
  notifObject_->setActive(isFull || isReady);
}

}  // namespace ladle::world
