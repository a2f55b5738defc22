#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "foundation/forward.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::room {

/// Something that a product line can have better.
struct Upgrade {
  std::string icon;  // the key of its title too
  int level = 0, highest = 10;
  double price = 100;
  double now = 1, step = 1;  // the value and what a level adds to it
  std::string unit;
  bool isFull() const { return level >= highest; }
};

/// Shows an upgrade in the list of a product line.
class ProductRow final : public Component {
 public:
  /// `buy` is called when the player pays.
  void Show(const Upgrade& upgrade, double coins, std::function<void()> buy);
  void Buy();

 private:
  DESCRIBED(ProductRow);
  void ShowMarks(const Upgrade& upgrade);

  Ref<zeph::AssetIcon> icon_;
  Ref<Box> tile_;
  Ref<world::MoneyButton> buy_;
  Ref<Label> title_, level_, change_;
  Ref<Bar> bar_;
  Ref<Object> full_;
  std::function<void()> onBuy_;
  bool isTooDear_ = false;
};

/// The panel of a product line. Its upgrades are made up until the game's own rules say them.
class ProductsPanel final : public world::UICanvasBase<world::ProductLineContextData> {
  DESCRIBED(ProductsPanel);
  void OnAwake() override;
  void OnUIOpened(const world::ProductLineContextData&) override {}
  world::ProductLineContextData Sample() override { return {}; }
  void Buy(Upgrade& upgrade);

  std::vector<Upgrade> upgrades_;
  double coins_ = 12400;
  Ref<RecyclingList> list_;
};

}  // namespace ladle::room
