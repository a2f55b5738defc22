/*
 * Fills one cell of the calendar. LoadRewardData sets the day, picture and text by the kind of
 * reward, while SetLook sets the marks, paleness and size, so the two can be called independently.
 * PlayCheckAnim belongs after SetLook, which would otherwise decide anew whether the check mark is
 * visible.
 */
#include "game/screens/popups/daily_reward_item.hpp"

#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/data/universe_data.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(DailyRewardItem, dayCountText_, dailyRewardText_, dailyRewardImage_, prize_, highlight_, fadeOut_, check_,
       localizationTableName_)

void DailyRewardItem::LoadRewardData(const DailyLoginReward& reward, DailyRewardTypes type, int day) {
  dayCountText_->setArguments({{"amount", toText(day)}});
  // The kind comes from the caller and may differ from reward.type, as for a mystery that has been
  // opened.
  switch (type) {
    case DailyRewardTypes::Currency:
      return ShowCurrency(reward.currencyValue);
    case DailyRewardTypes::Mystery:
      dailyRewardImage_->setIcon("Gift");
      return dailyRewardText_->setText("?");
    case DailyRewardTypes::Decoration:
      dailyRewardImage_->setIcon(reward.decorationSkinID);
      return dailyRewardText_->setKey(localizationTableName_ + "/" + reward.decotExplanation);
  }
}

void DailyRewardItem::ShowCurrency(const CurrencyValue& value) {
  dailyRewardImage_->setIcon(economy_->Get(value.Identifier()).GetIconForAmountThreshold(value.Amount()));
  dailyRewardText_->setText((value.Identifier() == "BT" ? "×" : "") + value.Amount().GetReadableName());
}

// Sets each of its parts whatever the look, so a cell can go from one look to another without a
// reset.
void DailyRewardItem::SetLook(Look look) {
  highlight_->setActive(look == Look::Highlighted);
  fadeOut_->setActive(look == Look::Claimed);
  check_->setActive(look == Look::Claimed);
  prize_->setAlpha(look == Look::Claimed ? 0.55f : 1);
  prize_->object().setLocalScale(glm::vec3(look == Look::Highlighted ? 1.08f : 1));
}

void DailyRewardItem::PlayCheckAnim() {
  // SetLook(Look::Claimed) has switched the mark on; it is hidden again for PopIn to bring in.
  check_->setActive(false);
  PopIn(*check_, 0.35);
}

}  // namespace ladle::world::inline ui
