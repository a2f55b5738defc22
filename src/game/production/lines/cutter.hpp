#pragma once
#include <string>
#include <vector>

#include "game/agents/agent.hpp"
#include "game/economy/forward.hpp"
#include "game/production/lines/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// Works at the end of one branch. He walks there once, and then shows what happens to each product; stock does not
/// wait for him.
class Cutter : public SingleAgent {
 public:
  INJECT(Cutter, (WorkersContextAccessor & workers, Named<Object&, "CutterSpawnPoint"> spawnPoint));

  void SetProductLine(ProductlineBranch& branch, bool boostActive, bool unpack);
  /// He is not seen until then, so that those who come together walk one behind the other.
  void SetDelay(double seconds) { delay_ = seconds; }
  void Cut(const ProductAccessor& product);
  Object& GetSpawnPoint() const { return *spawnPoint_; }

  virtual void BoostActivated();
  virtual void BoostDeactivated();
  virtual Object& GetCutterPoint() const;
  virtual void StartCutting();

 protected:
  DESCRIBED(Cutter);
  virtual void OnStart();
  ProductlineBranch& Branch() const { return *branch_; }

 private:
  void started() final;
  Task<> Enter();
  void Dress(bool isBoosted);

  Ref<Object> knife_, originalOutfit_, boostOutfit_, aura_;
  std::vector<Ref<MeshView>> lineColoured_;
  std::string speedParameter_, cutParameterString_;
  float boostedSpeedParameter_ = 2;
  Ref<PreparationSounds> sounds_;

  Ref<Object> spawnPoint_;
  Ref<ProductlineBranch> branch_;
  float walkSpeed_ = 0;
  double delay_ = 0;
  bool unpack_ = false;
  Subscriptions listening_;
};

/// A cutter who is only there while the boost lasts, and only for show.
class BoostedCutter final : public Cutter {
 public:
  void BoostActivated() override;
  void BoostDeactivated() override;
  Object& GetCutterPoint() const override;
  void StartCutting() override {}

  Event<> BoostCutterActivated, BoostCutterDeactivated;

 private:
  DESCRIBED(BoostedCutter);
  void OnStart() override;
  bool isBoosted_ = false;
};

}  // namespace ladle::world
