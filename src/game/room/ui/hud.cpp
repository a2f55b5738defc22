#include "game/room/ui/hud.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/ui/box.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/gauge.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/image_view.hpp"
#include "engine/ui/label.hpp"
#include "game/room/ui/products_panel.hpp"
#include "kernel/class.hpp"

namespace ladle::room {

FIELDS(MissionCard, icon_, rewardIcon_, reward_, progress_, bar_, claim_)
METHODS(MissionCard, Claim)
FIELDS(Hud, missions_, sides_)
METHODS(Hud, OpenProducts)

void MissionCard::Show(Mission mission) {
  mission_ = std::move(mission);
  bool isDone = mission_.done >= mission_.wanted;
  icon_->setIcon(mission_.icon);
  rewardIcon_->setIcon(mission_.rewardIcon);
  reward_->setText(mission_.reward);
  progress_->setText(std::to_string(mission_.done) + "/" + std::to_string(mission_.wanted));
  bar_->setShare(float(mission_.done) / float(mission_.wanted));
  bar_->object().setActive(!isDone);
  claim_->setActive(isDone);
  object().get<Box>()->setStyle(isDone ? Box::Style::Claim : Box::Style::Card);
  object().get<Button>()->setInteractable(isDone);
}

void MissionCard::Claim() {
  mission_.done = 0;
  Show(mission_);
}

void Hud::Inject(Prefabs& prefabs) {
  prefabs_ = &prefabs;
}

void Hud::created() {
  const MissionCard::Mission missions[] = {{"Burger", 7, 10, "Gem", "5"},
                                           {"Tomato", 40, 40, "Coin", "500"},
                                           {"Cook", 1, 2, "Gem", "10"},
                                           {"Star", 3, 5, "Gift", "1"}};
  auto cards = missions_->getAllBelow<MissionCard>();
  for (std::size_t i = 0; i < cards.size() && i < std::size(missions); ++i) cards[i]->Show(missions[i]);
}

void Hud::OpenProducts() {
  if (!products_) {
    products_ = prefabs_->make("screens/products.json", scene()).get<ProductsPanel>();
    if (!products_) return;
    listening_ += products_->Opened().add([this](bool isOpen) { StepAside(isOpen); });
  }
  products_->Open();
}

void Hud::StepAside(bool aside) {
  auto* group = sides_->get<CanvasGroup>();
  group->setBlocksTouches(!aside);
  tweenValue(*this, group->alpha(), aside ? 0 : 1, 0.2, [group](float alpha) { group->setAlpha(alpha); }).realTime();
}

}  // namespace ladle::room
