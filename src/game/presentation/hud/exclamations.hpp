#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/interfaces/news.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world {
class IClosingWorld;
}

namespace ladle::world::inline ui {

/// The look of a badge that calls the player to something: its `badge` pops up and throbs. The components below stand
/// beside it and say when.
class ExclamationAnimation final : public Component {
 public:
  void StartAnimation() { Show(true); }
  void StopAnimation() { Show(false); }
  void Show(bool isShown);

 private:
  DESCRIBED(ExclamationAnimation);
  Ref<Object> badge_;
  bool throbs_ = true;
  bool isShown_ = false;
};

class Exclamation : public Component {
 protected:
  void Show(bool isShown);
  Subscriptions listening_;
};

/// A spot of the restaurant waits for new looks, and they are still sold.
class DecorationExclamation final : public Exclamation {
  DESCRIBED(DecorationExclamation);
  void started() override;
  Task<> CloseWithTheWorld();
  INewDecorationSpots* spots_ = nullptr;
  const IClosingWorld* world_ = nullptr;
  WANTS(DecorationExclamation, spots_, maybe(world_));
};

/// The shop gives something away.
class ShopExclamation final : public Exclamation {
  DESCRIBED(ShopExclamation);
  void started() override;
  IFreeShopItems* items_ = nullptr;
  WANTS(ShopExclamation, items_);
};

/// The first of the locked recipes can be bought. The others don't count.
class MenuExclamation final : public Exclamation {
  DESCRIBED(MenuExclamation);
  void started() override { Refresh(); }
  void Refresh();
  RecipeContextAccessor* recipes_ = nullptr;
  SignalBus* signals_ = nullptr;
  const RecipeAccessor* watched_ = nullptr;
  WANTS(MenuExclamation, recipes_, signals_);
};

/// A product can be bought, on one of the lines that were unlocked when the world was loaded.
class ProductLineExclamation : public Exclamation {
 protected:
  DESCRIBED(ProductLineExclamation);
  void started() override { Watch(); }
  void Watch();
  /// Asked once: whether it can bring the badge, and not only keep it.
  virtual bool MayCall(const ProductAccessor& product) const;
  virtual bool CanBeBought(const ProductAccessor& product) const;

 private:
  void HideUnlessAny();
  ProductContextAccessor* products_ = nullptr;
  ProductLineContextAccessor* lines_ = nullptr;
  SignalBus* signals_ = nullptr;
  WANTS(ProductLineExclamation, products_, lines_, signals_);
};

/// The same over one line in the restaurant, also when that was unlocked later.
class ProductlineWorldExclamation final : public ProductLineExclamation {
 public:
  void WatchLine(std::string line);

 private:
  DESCRIBED(ProductlineWorldExclamation);
  void started() override {}
  bool MayCall(const ProductAccessor&) const override { return true; }
  bool CanBeBought(const ProductAccessor& product) const override;
  std::string line_;
};

/// A world has been unlocked, and the player has not seen that on the map.
class WorldExclamation final : public Exclamation {
  DESCRIBED(WorldExclamation);
  void started() override;
  SignalBus* signals_ = nullptr;
  const Preferences* preferences_ = nullptr;
  WANTS(WorldExclamation, signals_, preferences_);
};

}  // namespace ladle::world::inline ui
