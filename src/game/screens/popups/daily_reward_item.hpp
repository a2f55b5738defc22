/*
 * Declares the cell that shows one daily reward and the kinds of reward it can show. The popup
 * loads a cell's content and sets its look, and on a claim plays the check mark last.
 */
#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

// The popup parses a reward's type string into these names, so renaming one breaks the match with
// the data.
enum class DailyRewardTypes { Currency, Mystery, Decoration };
ENUM(DailyRewardTypes, Currency, Mystery, Decoration)

/// One day of the calendar.
class DailyRewardItem final : public Component {
 public:
  enum class Look { Open, Highlighted, Claimed };

  void LoadRewardData(const DailyLoginReward& reward, DailyRewardTypes type, int day);
  void SetLook(Look look);
  void PlayCheckAnim();
  // The flight of a claimed reward starts from this picture.
  ImageView& GetImage() const { return *dailyRewardImage_; }

 private:
  DESCRIBED(DailyRewardItem);
  void ShowCurrency(const CurrencyValue& value);

  Ref<Label> dayCountText_, dailyRewardText_;
  Ref<ImageView> dailyRewardImage_;
  Ref<CanvasGroup> prize_;  // pales when it is taken
  Ref<Object> highlight_, fadeOut_, check_;
  std::string localizationTableName_;  // of what decorations are called

  EconomyContextAccessor* economy_ = nullptr;
  WANTS(DailyRewardItem, economy_);
};

}  // namespace ladle::world::inline ui
