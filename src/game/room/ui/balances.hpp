#pragma once
#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

/// What the player has, at the top of the screen. Shown without a world, it stays as its prefab says.
namespace ladle::room {

class CurrencyCounterView final : public Component {
 public:
  INJECT(CurrencyCounterView,
         (world::EconomyContextAccessor * economy, world::CurrencyDefinitionAccessor* definitions));

 private:
  DESCRIBED(CurrencyCounterView);
  void created() override;

  world::DefinedCurrency currency_ = world::DefinedCurrency::SoftCurrency;
  Ref<Label> amount_;
  world::EconomyContextAccessor* economy_ = nullptr;
  world::CurrencyDefinitionAccessor* definitions_ = nullptr;
  Subscription listening_;
};

class LevelCounterView final : public Component {
 public:
  INJECT(LevelCounterView, (world::LevelAccessor * level));

 private:
  DESCRIBED(LevelCounterView);
  void created() override;
  void Show();

  Ref<Bar> progress_;
  Ref<Label> experience_, number_;
  world::LevelAccessor* level_ = nullptr;
  Subscription listening_;
};

}  // namespace ladle::room
