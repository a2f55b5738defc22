#include "game/service_sim/special_guests/gourmet_customer.hpp"

#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/agents/casting.hpp"
#include "game/agents/movement.hpp"
#include "game/boosts/offers/state_delayers.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/service_sim/guests/table.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

using enum BoostStateEnum;

FIELDS_OF(GourmetCustomer, SpecialGuest)
FIELDS(GourmetCustomerManager)

namespace {

constexpr double popTime = 0.3;

class GourmetBehaviour final : public SpecialGuestBehaviour {
 public:
  explicit GourmetBehaviour(GourmetCustomer& gourmet)
      : gourmet_(gourmet), listening_(gourmet.GourmetArrived.add([this] {
          std::exchange(visit_, {}).cancel();
          Visit(visit_.token()).forget();
        })) {}
  BehaviourType GetBehaviourType() const override { return BehaviourType::GourmetCustomer; }

 private:
  Task<> Visit(CancelToken visit) {
    gourmet_->StartWalking();
    co_await PassForecourt();
    co_await GoToTable(gourmet_.get());
    co_await Dine(gourmet_.get());
    auto order = gourmet_->Order();
    gourmet_->OfferProposed(order ? FoodList(order->Foods.rbegin(), order->Foods.rend()) : FoodList());
    co_await when([this] { return gourmet_ && gourmet_->GourmetReadyToLeave(); }, visit);
    co_await Leave(visit);
  }

  Task<> Leave(CancelToken visit) {
    gourmet_->LeaveRestaurant();
    gourmet_->StartWalking();
    co_await PassForecourt();
    visit.throwIfCancelled();
    co_await WalkTo(gourmet_->SpawnPlace());
    visit.throwIfCancelled();
    scaleTo(gourmet_->object(), glm::vec3(0.01f), popTime).ease(Ease::InBack);
    co_await seconds(popTime, visit);
    if (gourmet_) gourmet_->object().setActive(false);
  }

  Task<> PassForecourt() { return WalkTo(gourmet_->RestaurantExits().at(0), {.continueBeforeReach = true}); }

  Ref<GourmetCustomer> gourmet_;
  CancelSource visit_;
  Subscription listening_;
};

}  // namespace

void GourmetCustomer::OnAwake() {
  type_ = CustomerType::GOURMET;
  need<BehaviourAgent>(object()).AddNewBehaviour(makeBehaviour<GourmetBehaviour>(*this),
                                                 InterruptionType::ForceInterrupt);
}

void GourmetCustomer::Ready(Table& table) {
  object().setActive(true);
  GetMovement().TeleportToLocation(*spawnPlace_);
  object().setLocalScale(glm::vec3(1));
  StandReady();
  SetTable(table);
  readyToLeave_ = false;
  GourmetArrived();
}

// The manager

void GourmetCustomerManager::Inject(BoostContextAccessor& boosts, Owned<zeph::ITrackableAssetProvider> assets,
                                    RecipeContextAccessor& recipes, RestaurantBoostOfferManager& offers,
                                    OfferOfferedStateDelayerSystem& answers, const IVisualAccessor& visuals,
                                    SignalBus& signals, universe::InitialLoaderRegistry& loaders,
                                    zeph::IZephLogger& logger) {
  address_ = boosts.GourmetBoostCustomerPrefabAddress();
  assets_ = std::move(assets);
  recipes_ = &recipes;
  offers_ = &offers;
  answers_ = &answers;
  visuals_ = &visuals;
  signals_ = &signals;
  logger_ = &logger;
  loaders.Add(*this);
}

void GourmetCustomerManager::SetCustomerTable(Table& table) {
  table_ = table;
}

void GourmetCustomerManager::Load() {
  gourmetCustomer_ = LoadHiddenActor<GourmetCustomer>(*assets_, address_, object(), *logger_);
  if (!gourmetCustomer_) return;
  listening_ += gourmetCustomer_->OfferProposed.add([this](FoodList foods) {
    offeredFoods_ = std::move(foods);
    isAwaited_ = false;
  });
  listening_ += signals_->on<GourmetOfferAcceptedEvent>(
      [this](const GourmetOfferAcceptedEvent& event) { BoostRecipes(event.FoodId); });
  listening_ += offers_->RegisterToGourmetBoost(
      *this, {BoostPreparingToOffer, BoostOffered, BoostOfferAccepting, BoostActive, BoostOfferRejecting});
}

void GourmetCustomerManager::StateStarted(BoostStateEnum state, const GourmetBoostData& boostData) {
  if (state == BoostPreparingToOffer && table_) PrepareGourmet();
  if (state == BoostOffered && !boostData.IsAccepted && HasNothingToSell())
    answers_->RejectClicked(BoostId::GourmetBoost);
  else if (state == BoostOffered && table_)
    GourmetOffers();
  if (state == BoostOfferAccepting || state == BoostOfferRejecting) gourmetCustomer_->GoBack();
}

void GourmetCustomerManager::StateEnded(BoostStateEnum state, const GourmetBoostData&) {
  if (state == BoostActive || state == BoostOfferRejecting) BoostRecipes({});
}

Task<> GourmetCustomerManager::ReadyToContinue(int, BoostStateEnum state) {
  if (state == BoostPreparingToOffer) co_await when([this] { return !isAwaited_; });
}

void GourmetCustomerManager::PrepareGourmet() {
  signals_->fire(GourmetIsComingEvent());
  isAwaited_ = true;
  gourmetCustomer_->Ready(*table_);
}

void GourmetCustomerManager::GourmetOffers() {
  GourmetOfferedEvent offer;
  for (auto& food : offeredFoods_) {
    offer.FoodVisualData.push_back(visuals_->GetRecipeVisualData(food->Identifier));
    offer.FoodAccessors.push_back(&recipes_->Get(food->Identifier));
    offer.FoodStatus.push_back(food->Status() == FoodStatus::Completed);
  }
  signals_->fire(offer);
}

bool GourmetCustomerManager::HasNothingToSell() const {
  auto isFinished = [this](auto& food) { return recipes_->Get(food->Identifier).ReachedMaxUpgrade(); };
  return !offeredFoods_.empty() && std::ranges::all_of(offeredFoods_, isFinished);
}

void GourmetCustomerManager::BoostRecipes(std::vector<std::string> identifiers) {
  for (auto& recipe : boostedRecipes_) recipes_->Get(recipe).GourmetBoostChanged(false);
  boostedRecipes_ = std::move(identifiers);
  for (auto& recipe : boostedRecipes_) recipes_->Get(recipe).GourmetBoostChanged(true);
}

}  // namespace ladle::world
