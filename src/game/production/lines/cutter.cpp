/*
 * Brings a cutter into the room, leads it to its branch and lets it cut in time with the products.
 * SetProductLine() has to come before started(), which begins nothing without a branch. An
 * ordinary cutter grows in and walks to its place once, and a boost changes just its outfit and
 * speed; a boosted one comes and goes with the boost. Both end up in StartCutting(), from where
 * the cut event of the branch drives animation and sound.
 */
#include "game/production/lines/cutter.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/view/mesh_view.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/agents/behaviour_agent.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/production/lines/branch.hpp"
#include "game/production/lines/pieces/preparation_sounds.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS_OF(Cutter, SingleAgent, knife_, originalOutfit_, boostOutfit_, aura_, lineColoured_, speedParameter_,
          cutParameterString_, boostedSpeedParameter_, sounds_)
FIELDS_OF(BoostedCutter, Cutter)

namespace {

class CutterBehaviour final : public BaseBehaviour {
 public:
  explicit CutterBehaviour(Cutter& cutter) : cutter_(cutter) {}
  InterruptibleType GetInterruptibleType() const override { return InterruptibleType::NotInterruptible; }
  BehaviourType GetBehaviourType() const override { return BehaviourType::Cutter; }

 private:
  void OnStart() override { GoToWork().forget(); }
  Task<> GoToWork() {
    co_await MoveTo(CancellationToken(), cutter_->GetCutterPoint());
    // Tested again, since the cutter may be gone by the end of the walk.
    if (cutter_) cutter_->StartCutting();
  }

  Ref<Cutter> cutter_;
};

// Stays in force for later boosts: at the start of one the cutter walks out and begins to cut, and
// at the end it walks back and is switched off at the spawn point.
class BoostedCutterBehaviour final : public BaseBehaviour {
 public:
  explicit BoostedCutterBehaviour(BoostedCutter& cutter) : cutter_(cutter) {}
  InterruptibleType GetInterruptibleType() const override { return InterruptibleType::NotInterruptible; }
  BehaviourType GetBehaviourType() const override { return BehaviourType::BoostedCutter; }

 private:
  void OnStart() override {
    listening_ += cutter_->BoostCutterActivated.add(
        [this] { Go("Move", cutter_->GetCutterPoint(), [this] { cutter_->StartCutting(); }); });
    listening_ += cutter_->BoostCutterDeactivated.add(
        [this] { Go("KnivesBack", cutter_->GetSpawnPoint(), [this] { cutter_->object().setActive(false); }); });
  }
  void Go(std::string_view trigger, Object& target, std::function<void()> arrived) {
    cutter_->GetAnimatorManager().SetTrigger(trigger);
    auto stop = [this, arrived = std::move(arrived)] {
      cutter_->GetAnimatorManager().SetTrigger("StopMoving");
      arrived();
    };
    // The walk and idle animations are turned off because the triggers set in here drive the
    // animator instead.
    MoveTo(CancellationToken(), target, {.walkAnimation = false, .idleAnimation = false, .stopAction = stop}).forget();
  }

  Ref<BoostedCutter> cutter_;
  Subscriptions listening_;
};

void beginLife(Cutter& cutter, std::shared_ptr<IBehaviour> behaviour) {
  Ref<BehaviourAgent> agent = cutter.object().get<BehaviourAgent>();
  agent->AddNewBehaviour(std::move(behaviour), InterruptionType::ForceInterrupt);
}

}  // namespace

void Cutter::Inject(WorkersContextAccessor& workers, Named<Object&, "CutterSpawnPoint"> spawnPoint) {
  walkSpeed_ = workers.GetCutterWalkingSpeed();
  spawnPoint_ = spawnPoint.value;
}

void Cutter::SetProductLine(ProductlineBranch& branch, bool boostActive, bool unpack) {
  branch_ = branch;
  unpack_ = unpack;
  GetAnimatorManager().SetParameter(cutParameterString_, unpack);
  for (auto& garment : lineColoured_) garment->setTints({branch.GetColour()});
  object().setPosition(spawnPoint_->position());
  object().setRotation(spawnPoint_->rotation());
  if (boostActive) BoostActivated();
}

void Cutter::started() {
  SetSpeed(walkSpeed_, 1);
  // Without a branch there is no point to walk to, so the cutter's life does not begin.
  if (branch_) OnStart();
}

void Cutter::OnStart() {
  Enter().forget();
}

Task<> Cutter::Enter() {
  const glm::vec3 size = object().localScale();
  // The size is read first so that the tween can bring back whatever scale the object had: one of
  // 2 starts at 0.002.
  object().setLocalScale(size * 0.001f);
  co_await seconds(delay_);
  co_await scaleTo(object(), size, 0.25).ease(Ease::OutBack).ended();
  beginLife(*this, makeBehaviour<CutterBehaviour>(*this));
}

Object& Cutter::GetCutterPoint() const {
  return unpack_ ? branch_->CutterUnpackPoint() : branch_->CutterPoint();
}

void Cutter::StartCutting() {
  knife_->setActive(!unpack_);
  // A boosted cutter comes here with each boost; without the clearing, its second turn would
  // answer every cut twice.
  listening_.clear();
  listening_ += branch_->RegisterToProductCutEvent([this](const ProductAccessor& product) { Cut(product); });
  listening_ += sounds_->RegisterToIdle([this] { GetAnimatorManager().SetTrigger("Idle"); });
}

void Cutter::Cut(const ProductAccessor& product) {
  GetAnimatorManager().SetTrigger("Cut");
  sounds_->OnCut(product);
}

void Cutter::BoostActivated() {
  StartBoostLook();
  Dress(true);
}

void Cutter::BoostDeactivated() {
  EndBoostLook();
  Dress(false);
}

void Cutter::Dress(bool isBoosted) {
  GetAnimatorManager().SetParameter(speedParameter_, isBoosted ? boostedSpeedParameter_ : 1);
  originalOutfit_->setActive(!isBoosted);
  boostOutfit_->setActive(isBoosted);
  aura_->setActive(isBoosted);
}

// The boosted one

void BoostedCutter::OnStart() {
  // The behaviour has to be listening before the event below is raised. A boost that began earlier
  // found no behaviour to hear it, and isBoosted_ makes up for that here.
  beginLife(*this, makeBehaviour<BoostedCutterBehaviour>(*this));
  if (isBoosted_)
    BoostCutterActivated();
  else
    object().setActive(false);
}

void BoostedCutter::BoostActivated() {
  isBoosted_ = true;
  // Switched on before the event that sends it walking. BoostDeactivated() leaves it on, since it
  // still has to walk back.
  object().setActive(true);
  BoostCutterActivated();
}

void BoostedCutter::BoostDeactivated() {
  isBoosted_ = false;
  BoostCutterDeactivated();
}

Object& BoostedCutter::GetCutterPoint() const {
  // Unlike the ordinary cutter, it stands at this point even when the branch unpacks.
  return Branch().CutterPoint();
}

}  // namespace ladle::world
