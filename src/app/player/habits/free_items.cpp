// He takes what the shop gives away each day, and with shop=videos what a video pays for there.
#include "app/player/errands.hpp"
#include "app/player/player.hpp"
#include "game/shop/free_shop_items.hpp"
#include "kernel/text.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::player {
namespace {

using namespace world;

class FreeItems final : public Habit {
 public:
  explicit FreeItems(Player& player) : watches_(player.choice("shop", {"free", "videos"}) == "videos") {}

 private:
  bool act(Player& player) override {
    auto& items = player.get<FreeShopItemsAccessor>();
    bool hasTaken = false;
    for (const std::string track : {"HC", "DT"}) {
      for (int step = items.GetActiveIndex(track); step < IFreeShopItemsController::StepsPerTrack; ++step) {
        if (!items.HasFreeAmounts(track) || (step > 0 && !wouldWatch(player))) break;
        const std::string button = track + "/Free/" + toText(step + 1) + (step == 0 ? "/Take" : "/Ad/Watch");
        if (!take(player, button, [&] { return items.GetActiveIndex(track) != step; })) return hasTaken;
        player.noteDone("free " + track);
        hasTaken = true;
      }
    }
    if (!wouldWatch(player) || items.IsSCRewardClaimed()) return hasTaken;
    if (!take(player, "SC/Packs/1/Ad/Watch", [&] { return items.IsSCRewardClaimed(); })) return hasTaken;
    player.noteDone("free SC");
    return true;
  }

  bool wouldWatch(const Player& player) const { return watches_ && player.get<zeph::IAdManager>().IsRewardedReady(); }

  /// False while he cannot get into the shop.
  static bool take(Player& player, const std::string& button, const std::function<bool()>& isTaken) {
    if (!openShop(player)) return false;
    player.tapInScrollView("Shop/Panel/Body/List/Rows/" + button);
    player.expect("what " + button + " gives", [&] {
      player.attendToWhatIsUrgent();
      return isTaken();
    });
    return true;
  }

  const bool watches_;
};

const Learned<FreeItems> freeItems{"free items", Turn::Leisure};

}  // namespace
}  // namespace ladle::player
