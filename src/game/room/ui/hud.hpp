#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"
#include "kernel/injectable.hpp"

namespace ladle::room {

class ProductsPanel;

/// One of the missions below the counters.
class MissionCard final : public Component {
 public:
  struct Mission {
    std::string icon;
    int done, wanted;
    std::string rewardIcon, reward;
  };
  void Show(Mission mission);
  void Claim();

 private:
  DESCRIBED(MissionCard);
  Mission mission_{};
  Ref<ImageView> icon_, rewardIcon_;
  Ref<Label> reward_, progress_;
  Ref<Bar> bar_;
  Ref<Object> claim_;
};

/// The head-up display: opens the screens that its buttons stand for, and steps aside while one is open. What it shows
/// is made up until the game's own rules say it.
class Hud final : public Component {
 public:
  INJECT(Hud, (Prefabs & prefabs));
  void OpenProducts();

 private:
  DESCRIBED(Hud);
  void created() override;
  void StepAside(bool aside);

  Prefabs* prefabs_ = nullptr;
  Ref<Object> missions_, sides_;
  Ref<ProductsPanel> products_;
  Subscriptions listening_;
};

}  // namespace ladle::room
