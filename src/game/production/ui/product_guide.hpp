#pragma once
#include <string>

#include "game/economy/forward.hpp"
#include "game/presentation/camera/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline ui {

/// Takes the player from any screen to where a product is made: to its row in the pantry, or else to the place of the
/// next line to build, which is offered to him unless it is on its way.
class ProductGuide final {
 public:
  INJECTED(ProductGuide,
           (IUICanvasManager & canvases, const CanvasUIsAccessor& screens, ProductContextAccessor& products,
            ProductLineContextAccessor& lines, const UnlockReadyAccessor& ready, const UnlockTimerAccessor& timers,
            CameraManager& camera, const universe::IWorldManager& world));

  void GoTo(const std::string& product, const std::string& openType);
  /// Lines are built one after the other. None when all stand.
  const ProductLineAccessor* NextLineToBuild() const;

 private:
  void GoToLockedLine(const ProductLineAccessor& line);
  bool IsOnItsWay(const ProductLineAccessor& line) const;

  IUICanvasManager& canvases_;
  const CanvasUIsAccessor& screens_;
  ProductContextAccessor& products_;
  ProductLineContextAccessor& lines_;
  const UnlockReadyAccessor& ready_;
  const UnlockTimerAccessor& timers_;
  CameraManager& camera_;
  const universe::IWorldManager& world_;
};

}  // namespace ladle::world::inline ui
