#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "foundation/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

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
  void Buy() {
    if (onBuy_) onBuy_();
  }

 private:
  DESCRIBED(ProductRow);
  void ShowMarks(const Upgrade& upgrade);

  Ref<zeph::AssetIcon> icon_;
  Ref<Box> tile_, buy_;
  Ref<Label> title_, level_, change_, price_;
  Ref<Bar> bar_;
  Ref<Object> full_;
  std::function<void()> onBuy_;
};

/// The panel of a product line. Its upgrades are made up until the game's own rules say them.
class ProductsPanel final : public Component {
 public:
  void Open();
  void Close();
  /// Told when it begins to come (true) or to go.
  Event<bool>& Opened() { return opened_; }

 private:
  DESCRIBED(ProductsPanel);
  void created() override;
  void Buy(Upgrade& upgrade);

  std::vector<Upgrade> upgrades_;
  double coins_ = 12400;
  Ref<Frame> frame_;
  Ref<RecyclingList> list_;
  Event<bool> opened_;
  Subscription dismissal_;
};

}  // namespace ladle::room
