/*
 * Holds the base panel's shared parts and the panels for timed boosts, stock and deliveries, which
 * ask nothing of the player. The popup calls Show with the offer; each panel reads its texts from
 * the visual data in Boosts(), casts the offer to its own kind where it needs more than the base
 * has, and fills its labels and icons. Sample makes an offer of the same kind that Show and
 * GetContent can take. Only the delivery panel goes on listening after Show, so that its
 * ingredient rows follow the stock.
 */
#include <algorithm>
#include <cmath>

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/boosts/offers/boost_offer_types.hpp"
#include "game/boosts/offers/delivery_boost_data_provider.hpp"
#include "game/boosts/ui/offer_panel.hpp"
#include "game/data/values/ingredient.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

/// The panels that only tell.
namespace ladle::world::inline ui {

FIELDS(OfferUIItemMono, offerType_, smallIcon_, adKey_, height_, descriptionText_, rewardDescription_, icon_)

std::string OfferUIItemMono::PercentOff(float multiplier) {
  // Rounds to a tenth of a percent, which also hides the error of a float. A multiplier of 0.7f is
  // slightly less than 0.7 as a double, yet 300.00001 rounds to 300 and gives 30; 0.875 gives
  // 12.5.
  return toText(std::round((1 - double(multiplier)) * 1000) / 10);
}

/// Cook, cutter and jukebox: something goes faster for a time.
class TimedBoostOfferUI final : public OfferUIItemMono {
  struct Looks {
    // References into the visual data of the boosts, not copies. That is why Title can return one
    // from a Looks that is gone by the time the caller reads it. The icon is a copy.
    const std::string &title, &description, &reward;
    std::string icon;
    float speed;
  };
  DESCRIBED(TimedBoostOfferUI);

  Looks GetLooks() const {
    auto of = [](auto& data, std::string icon, float speed) {
      return Looks{data.title, data.description, data.rewardDescription, std::move(icon), speed};
    };
    BoostId id = BoostOfferTypes::GetBoostEnumForBoostString(OfferType());
    auto& boosts = Boosts();
    if (id == BoostId::CutterBoost) return of(boosts.CutterBoostUI(), SmallIcon(), boosts.BoostedCutterCoeff());
    if (id == BoostId::CookBoost)
      return of(boosts.CookBoostUI(), boosts.CookBoostUI().footerIconAddress, boosts.BoostedCookCoeff());
    // Whatever is neither cutter nor cook lands here, so a further timed boost needs its own case
    // above or it will show the jukebox's texts and speed.
    return of(boosts.JukeboxBoostUI(), boosts.JukeboxBoostUI().footerIconAddress, boosts.WaiterSpeedCoeff());
  }
  const std::string& Title() const override { return GetLooks().title; }

  void Show(const IBoostData& offer, Subscriptions&) override {
    Looks looks = GetLooks();
    icon_->SetIcon(looks.icon);
    // The text gets the duration as a whole number, while GetContent reports it unconverted.
    descriptionText_->setKey("World/" + looks.description, {{"BoostTime", toText(saturate<int>(offer.BoostDuration))}});
    rewardDescription_->setKey("World/" + looks.reward);
  }
  std::shared_ptr<IBoostData> Sample() override {
    auto offer = OfferUIItemMono::Sample();
    offer->BoostDuration = Boosts().Get(OfferType()).Duration();
    return offer;
  }
  std::string GetContent(const IBoostData& offer) const override {
    return "Duration: " + toText(offer.BoostDuration) + " Speed: " + toText(GetLooks().speed);
  }
};
FIELDS_OF(TimedBoostOfferUI, OfferUIItemMono)

/// A heap of what has run out.
class StockBoostOfferUI final : public OfferUIItemMono {
  DESCRIBED(StockBoostOfferUI);
  const std::string& Title() const override { return Boosts().StockBoostUI().title; }

  void Show(const IBoostData& offer, Subscriptions&) override {
    // A cast to a reference throws std::bad_cast if the offer is of another kind, so this panel's
    // OfferType must go only with StockBoostData. GetContent has the same condition.
    const auto& stock = dynamic_cast<const StockBoostData&>(offer);
    const StockBoostUIVisualData& looks = Boosts().StockBoostUI();
    const ProductAccessor& product = products_->Get(stock.ProductId);
    TextArguments name{{"Product", "World/" + product.ProductName()}};
    // With no address in the data, the icon keeps what it had.
    if (!looks.footerIconAddress.empty()) icon_->SetIcon(looks.footerIconAddress);
    for (auto* piece : heap_->getAllBelow<zeph::AssetIcon>()) piece->SetIcon(product.IconAddress());
    amountText_->setText("+" + toText(stock.ProductAmount));
    // The product's name is handed over as a key of the world's table, in an argument apart from
    // the plain amounts.
    descriptionText_->setKey("World/" + looks.description, {}, name);
    rewardDescription_->setKey("World/" + looks.rewardDescription, {{"Amount", toText(stock.ProductAmount)}}, name);
  }
  std::shared_ptr<IBoostData> Sample() override {
    auto stock = std::make_shared<StockBoostData>();
    stock->ProductId = products_->Get(0).Identifier();
    stock->ProductAmount = Boosts().StockBoostMinAmount();
    return stock;
  }
  std::string GetContent(const IBoostData& offer) const override {
    const auto& stock = dynamic_cast<const StockBoostData&>(offer);
    return toText(stock.ProductAmount) + " " + stock.ProductId;
  }

  Ref<Object> heap_;
  Ref<Label> amountText_;
  ProductContextAccessor* products_ = nullptr;
  WANTS(StockBoostOfferUI, products_);
};
FIELDS_OF(StockBoostOfferUI, OfferUIItemMono, heap_, amountText_)

/// One ingredient of a delivery: how much all its dishes take, and how much there is.
class DeliveryIngredientUI final : public Component {
 public:
  // count is for the whole delivery, not for one dish. The stock is read anew at each call, so
  // calling this again is all it takes to refresh the row.
  void Activate(int count, const ProductAccessor& product) {
    const int stock = product.InStock();
    // A stock that just suffices is not lacking: 10 in stock for 10 required shows enough_.
    bool isLacking = stock < count;
    object().setActive(true);
    icon_->SetIcon(product.IconAddress());
    requiredAmountText_->setText("×" + toText(count));
    for (auto& text : stockTexts_) text->setText(toText(stock));
    lacking_->setActive(isLacking);
    enough_->setActive(!isLacking);
    ppmText_->setText(toText(product.CurrentLevelState()));
  }
  void Deactivate() { object().setActive(false); }

 private:
  DESCRIBED(DeliveryIngredientUI);
  Ref<zeph::AssetIcon> icon_;
  Ref<Object> lacking_, enough_;
  Ref<Label> requiredAmountText_, ppmText_;
  std::vector<Ref<Label>> stockTexts_;
};
FIELDS(DeliveryIngredientUI, icon_, lacking_, enough_, requiredAmountText_, stockTexts_, ppmText_)

/// What a delivery pays, and whether the pantry can serve it.
class DeliveryBoostOfferUI final : public OfferUIItemMono {
  DESCRIBED(DeliveryBoostOfferUI);
  const std::string& Title() const override { return Boosts().DeliveryBoostUI().title; }
  // Counts the rows that are switched on, so it is right only after Show has set them. With the
  // default sizes, three ingredients give 1020 + 3 * 100 = 1320.
  float Height() const override {
    auto rows = std::ranges::count_if(ingredientUis_, [](auto& row) { return row->object().isOn(); });
    return OfferUIItemMono::Height() + rowHeight_ * float(rows);
  }

  void Show(const IBoostData& offer, Subscriptions& whileOpen) override {
    const auto& delivery = dynamic_cast<const DeliveryBoostData&>(offer);
    const DeliveryBoostUIVisualData& looks = Boosts().DeliveryBoostUI();
    const RecipeAccessor& recipe = recipes_->Get(delivery.DeliveryId);
    std::string amount = toText(delivery.DeliveryAmount);
    // The price is multiplied as a currency value and made readable only afterwards, so any
    // shortening of the number applies to the total.
    std::string earned =
        (recipe.GetFinalOrderPriceWithBoosts(VipPrice::No) * float(delivery.DeliveryAmount)).Amount().GetReadableName();
    icon_->SetIcon(recipe.IconAddress());
    amountText_->setText("×" + amount);
    earnedAmountText_->setText(earned);
    infoBoxText_->setArguments({{"Amount", earned}});
    descriptionText_->setKey("World/" + looks.description, {{"Amount", amount}},
                             {{"Recipe", "World/" + recipe.RecipeName()}});
    requiredProductsTitle_->setKey("World/" + looks.requiredProductTitle);
    availableProductStockTitle_->setKey("World/" + looks.availableProductTitle);
    productLevelTitle_->setKey("World/" + looks.productLevelTitle);
    SetDeliveryPopupVisuals(recipe.IngredientProducts(), delivery.DeliveryAmount, whileOpen);
  }
  void SetDeliveryPopupVisuals(const std::vector<Ingredient>& ingredients, int dishes, Subscriptions& whileOpen) {
    for (std::size_t i = 0; i < ingredientUis_.size(); ++i) {
      // Rows left over from a delivery with more ingredients must be switched off, or they would
      // stay visible and add to Height.
      if (i >= ingredients.size()) {
        ingredientUis_[i]->Deactivate();
        continue;
      }
      ProductAccessor& product = products_->Get(ingredients[i].productIdentifier);
      // The count is fixed here: 2 of an ingredient per dish and 5 dishes make 10. The product is
      // held by reference and must outlive the subscriptions, while the row is tested at each call
      // in case it is gone.
      auto show = [row = ingredientUis_[i], count = ingredients[i].amount * dishes, &product](const std::string&) {
        if (row) row->Activate(count, product);
      };
      // Draws the row at once. The string that the signals pass is ignored, since Activate asks
      // the product itself.
      show("");
      // Both subscriptions belong to the opening, so a later delivery does not have its rows
      // overwritten with the counts of this one.
      whileOpen += product.RegisterToStockChange(show);
      whileOpen += product.RegisterToBoostedStockChange(show);
    }
  }
  std::shared_ptr<IBoostData> Sample() override {
    auto delivery = std::make_shared<DeliveryBoostData>();
    deliveries_->Fill(*delivery);
    return delivery;
  }
  std::string GetContent(const IBoostData& offer) const override {
    const auto& delivery = dynamic_cast<const DeliveryBoostData&>(offer);
    return toText(delivery.DeliveryAmount) + " " + delivery.DeliveryId;
  }

  std::vector<Ref<DeliveryIngredientUI>> ingredientUis_;
  float rowHeight_ = 100;
  Ref<Label> amountText_, earnedAmountText_, infoBoxText_;
  Ref<Label> requiredProductsTitle_, availableProductStockTitle_, productLevelTitle_;
  RecipeContextAccessor* recipes_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  DeliveryBoostDataProvider* deliveries_ = nullptr;
  WANTS(DeliveryBoostOfferUI, recipes_, products_, deliveries_);
};
FIELDS_OF(DeliveryBoostOfferUI, OfferUIItemMono, ingredientUis_, rowHeight_, amountText_, earnedAmountText_,
          infoBoxText_, requiredProductsTitle_, availableProductStockTitle_, productLevelTitle_)

}  // namespace ladle::world::inline ui
