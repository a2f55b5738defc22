#pragma once
#include "game/ab_tests/simple_ab_test_importer.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::universe {

/// What is seen of a change of worlds. The overlay opens by itself, when it hears of one.
class IWorldChangeView {
 public:
  virtual ~IWorldChangeView() = default;
  /// 0: the clouds are out of sight; 1: they hide everything.
  virtual void SetClouds(float cover) = 0;
  virtual void CloseOverlay() = 0;
};

/// The clouds behind which one world takes the place of another. Changes take turns.
class WorldChangeClouds final : public Lifetime {
 public:
  enum class Advertise : bool { No, Yes };

  INJECTED(WorldChangeClouds, (IWorldChangeView * view, zeph::IAdManager* ads, const SimpleABTestImporter& switches))
      : view_(view), ads_(ads), switches_(switches) {}

  Task<> Close();
  /// Takes the overlay away, and opens them if they are closed. An advertisement may follow.
  Task<> Open(Advertise advertise);

 private:
  Task<> Move(float from, float to);

  IWorldChangeView* view_;
  zeph::IAdManager* ads_;
  const SimpleABTestImporter& switches_;
  bool isChanging_ = false, isClosed_ = false;
};

}  // namespace ladle::universe
