// He watches a video for the boosts that are offered, and else gives a ticket: boosts=never, random or always.
#include <set>

#include "app/player/errands.hpp"
#include "app/player/player.hpp"
#include "game/boosts/ui/offers_ui.hpp"
#include "game/economy/accessors/vip_boost_accessor.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/production/signs/boost_world_ui_shower.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::player {
namespace {

using namespace world;

class Boosts final : public Habit {
 public:
  explicit Boosts(Player& player) {
    const std::string choice = player.choice("boosts", {"never", "random", "always"});
    chance_ = choice == "always" ? 1 : choice == "random" ? 0.5 : 0;
  }

 private:
  bool act(Player& player) override {
    return chance_ > 0 && (answerButtons(player) || answerGourmet(player) || buyVipTable(player));
  }

  /// True once for an offer at most.
  bool wants(Player& player, BoostId boost, bool isOffered) {
    if (!isOffered) answered_.erase(boost);
    return isOffered && answered_.insert(boost).second && player.random().chance(chance_) &&
           (hasVideo(player) || hasTicket(player));
  }
  static bool hasVideo(Player& player) { return !player.get<zeph::IAdManager>().IsMaxRewardedWatched(); }
  static bool hasTicket(Player& player) {
    auto& ticket = player.get<CurrencyDefinitionAccessor>().GetDefinedCurrency(DefinedCurrency::GeneralBoostCurrency);
    return player.get<EconomyContextAccessor>().CanAfford({ticket, 1});
  }

  bool answerButtons(Player& player) {
    const Object* column = player.shown("InGame/Sides/Offers");
    if (!column) return false;
    for (OfferButton* offer : column->getAllBelow<OfferButton>()) {
      if (!wants(player, offer->GetBoostID(), offer->isActive())) continue;
      player.wait(0.5);  // its column makes room for it
      player.tap(offer->object());
      accept(player, offer->GetBoostID());
      return true;
    }
    return false;
  }

  /// He has only his sign.
  bool answerGourmet(Player& player) {
    Object* sign = nullptr;
    for (auto* one : player.all<BoostWorldUIShower>())
      if (one->object().parent()->name() == "Gourmet" && one->object().getBelow<Pressable>(Object::Inactive::Skip))
        sign = &one->object();
    if (!wants(player, BoostId::GourmetBoost, sign)) return false;
    player.tapInTheWorld(*sign);
    accept(player, BoostId::GourmetBoost);
    return true;
  }

  static void accept(Player& player, BoostId boost) {
    const std::string name(enumName(boost));
    player.expect("the offer of " + name, [&] { return player.uppermost(); });
    const std::string screen = player.uppermost()->name();
    player.wait(0.5);
    for (auto* dish : {"First", "Second"})
      if (Object* choice = player.shown(screen + "/Panel/Body/Gourmet/" + dish); player.canTap(choice))
        player.tap(*choice);
    const bool watches = hasVideo(player);
    player.tap(screen + "/Panel/Body/Buttons/" + (watches ? "Video" : "Ticket"));
    if (watches) player.expect("a video for " + name, [&] { return player.isUppermost("advertisement"); });
    player.noteDone(name);
  }

  /// Some offers need it, and nothing else does.
  static bool buyVipTable(Player& player) {
    auto& table = player.get<VIPBoostAccessor>();
    const CurrencyValue& price = table.UnlockCost();
    auto& purse = player.get<EconomyContextAccessor>().Get(price.Identifier());
    if (table.IsUnlocked() || !purse.CanAffordPurchase(price.Amount() * 10.0) ||
        !isOffered(player, UnlockableType::VIPTable))
      return false;
    buyAtPlus(player, UnlockableType::VIPTable, "VIP table");
    return true;
  }

  double chance_ = 0;
  std::set<BoostId> answered_;  // of the offers that stand
};

const Learned<Boosts> boosts{"boosts", Turn::Chore};

}  // namespace
}  // namespace ladle::player
