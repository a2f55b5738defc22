/*
 * Pops a bubble open, closes the others on its canvas and starts a timer that closes it again.
 * Open and Close both flip isOpen_ before anything else, so a repeated call does nothing.
 */
#include "game/presentation/panels/shop_info_box.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/canvas.hpp"
#include "game/presentation/panels/pop.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(ShopInfoBox, openDuration_, disableAnimationDuration_)
METHODS(ShopInfoBox, Open, Close)

void ShopInfoBox::Open() {
  if (std::exchange(isOpen_, true)) return;
  if (auto* screen = object().getAbove<Canvas>())
    for (ShopInfoBox* other : screen->object().getAllBelow<ShopInfoBox>())
      if (other != this) other->Close();
  PopIn(object());
  staying_ = {};
  CloseLater(staying_.token()).forget();
}

void ShopInfoBox::Close() {
  if (!std::exchange(isOpen_, false)) return;
  // Ends the timer of this opening, which could otherwise close the bubble early after it has
  // opened anew.
  staying_.cancel();
  PopOut(object(), disableAnimationDuration_);
}

Task<> ShopInfoBox::CloseLater(CancelToken token) {
  if (co_await seconds(openDuration_, token).quietly()) Close();
}

void ShopInfoBox::disabled() {
  if (!isEnding()) Close();  // or it would still be there when its screen comes again
}

}  // namespace ladle::world::inline ui
