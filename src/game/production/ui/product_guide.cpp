/*
 * Leads from a product to its row in the pantry, or to the building place of a line that is still
 * locked. GoTo decides between the two by the product's own line. On the locked path the target is
 * the first locked line in the accessor's order, which need not be the product's. The canvas is
 * requested or closed first and the camera is locked after that, because the kind of lock depends
 * on whether the unlock popup is open by then.
 */
#include "game/production/ui/product_guide.hpp"

#include "foundation/scenes/registrator.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

ProductGuide::ProductGuide(IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                           ProductContextAccessor& products, ProductLineContextAccessor& lines,
                           const UnlockReadyAccessor& ready, const UnlockTimerAccessor& timers, CameraManager& camera,
                           const universe::IWorldManager& world)
    : canvases_(canvases),
      screens_(screens),
      products_(products),
      lines_(lines),
      ready_(ready),
      timers_(timers),
      camera_(camera),
      world_(world) {}

void ProductGuide::GoTo(const std::string& product, const std::string& openType) {
  // Product to line identifier to line: the accessor of the line answers whether it is unlocked
  // and names it for the canvas.
  const ProductLineAccessor& line = lines_.Get(products_.Get(product).BelongingProductLine());
  // The result is dereferenced unchecked. This rests on the product's line being among the
  // identifiers that NextLineToBuild walks: as that line is locked, the search finds it or an
  // earlier one.
  if (!line.IsUnlocked()) return GoToLockedLine(*NextLineToBuild());
  canvases_.RequestCanvas(screens_.ProductLineUIIdentifier(),
                          ProductLineContextData{line.Identifier(), openType, product});
}

const ProductLineAccessor* ProductGuide::NextLineToBuild() const {
  // The order of the identifiers is the order of building, so the first locked one wins. The
  // pointer is to the accessor's own entry; the caller does not own it.
  for (const std::string& identifier : lines_.GetAllProductLineIdentifiers())
    if (const ProductLineAccessor& line = lines_.Get(identifier); !line.IsUnlocked()) return &line;
  return nullptr;
}

void ProductGuide::GoToLockedLine(const ProductLineAccessor& line) {
  constexpr float zoom = 12, speed = 5;
  const int index = lines_.GetProductLineIndex(line.Identifier());
  // The name has to match the one under which the scene registers the place: index 2 looks up
  // "productLinePosition2" in the current world.
  zeph::Registrator* place = zeph::Registrator::Get("productLinePosition" + toText(index), world_.WorldIdentifier());
  // Without a registered place nothing happens at all: this comes before the canvases are touched,
  // so the player stays on his screen.
  if (!place) return;
  if (IsOnItsWay(line))
    canvases_.CloseAllCanvases(true);
  else
    canvases_.RequestCanvas(
        screens_.UnlockUIIdentifier(),
        UnlockPopupCanvasData{UnlockableType::ProductLineUnlock, line.Identifier(), index, line.UnlockPrice()});
  // Only the popup ends a stable lock.
  if (canvases_.IsCanvasOpen(screens_.UnlockUIIdentifier()))
    camera_.CameraStableLock(place->object(), zoom, std::nullopt, speed);
  else
    camera_.CameraLockActivated(place->object(), zoom, std::nullopt, speed);
}

bool ProductGuide::IsOnItsWay(const ProductLineAccessor& line) const {
  // Covers both stages after the purchase: the timer still runs, or it has run out and the unlock
  // waits to be collected under its generated key.
  return timers_.IsRunning(UnlockType::ProductLine, line.Identifier()) ||
         ready_.HasIdentifier(UnlockableEventKeyGenerator::Generate(UnlockType::ProductLine, line.Identifier()));
}

}  // namespace ladle::world::inline ui
