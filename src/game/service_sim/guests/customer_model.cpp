/*
 * Turns what a person is told to do into animator triggers and into props shown or hidden. Two
 * states decide what is seen: the act he was last told, and a way state that hides it while he is
 * walking somewhere. Sitting down and putting down the briefcase store the old poses, and
 * ResetPosition uses them up.
 */
#include "game/service_sim/guests/customer_model.hpp"

#include "game/agents/animator_manager.hpp"
#include "game/service_sim/guests/party_formation.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(CustomerModel, gender_, rightFinger_, knife_, fork_, rightMenu_, leftMenu_, briefcase_, frown_,
       orderFirstParameterName_, closeMenuDelayTime_, firstOrder_)

namespace {

// A model may lack some of its props; null ones are skipped.
void show(bool isShown, std::initializer_list<Ref<Object>> props) {
  for (auto& prop : props)
    if (prop) prop->setActive(isShown);
}

}  // namespace

void CustomerModel::created() {
  Animations().SetParameter(orderFirstParameterName_, firstOrder_ ? 0 : 1);
}

AnimatorManager& CustomerModel::Animations() {
  if (!animations_) animations_ = object().get<AnimatorManager>();
  return *animations_;
}

void CustomerModel::Act(std::string_view trigger) {
  // Only a view is kept, so the text must outlive the model, as the literals passed here do.
  act_ = trigger;
  ShowAct();
}

void CustomerModel::SetWayState(std::string_view state) {
  // PartyFormation calls this at each step of a walk. Without the comparison the trigger would be
  // fired again every time. Clearing the state brings back the act given meanwhile.
  if (std::exchange(wayState_, state) != state) ShowAct();
}

void CustomerModel::ShowAct() {
  Animations().SetTrigger(wayState_.empty() ? act_ : wayState_);
}

void CustomerModel::SetSitting(bool isSitting) {
  Animations().SetBool("Sitting", isSitting);
}

// On his feet

void CustomerModel::Walk() {
  show(false, {knife_, fork_});
  show(true, {briefcase_});
  SetSitting(false);
  Act("Walk");
}

void CustomerModel::Stop() {
  show(true, {briefcase_});
  SetSitting(false);
  Act("Idle");
}

void CustomerModel::Dance() {
  Act("Rithm");
}
void CustomerModel::StopDancing() {
  if (act_ == "Rithm") Act("Sit");
}

// At the table

void CustomerModel::SitDown(Object* chair) {
  if (auto* formation = object().getAbove<PartyFormation>(); chair && formation)
    formation->Seat(*this, *chair);
  else if (chair)
    MoveTo(*chair);
  // In a formation he is still on his way now; the way state covers this act until he has arrived.
  SetSitting(true);
  Act("Sit");
}

void CustomerModel::MoveTo(const Object& place) {
  // A second chair must not overwrite the pose he had before the first.
  if (!standing_) standing_ = object().localPose();
  object().setPosition(place.position());
  object().setRotation(lookAlong(place.forward()));
}

void CustomerModel::SitIdle() {
  show(false, {knife_, fork_, briefcase_});
  Act("Sit");
}

Task<> CustomerModel::GiveOrder() {
  show(true, {firstOrder_ ? leftMenu_ : rightMenu_});
  Act("Order");
  co_await seconds(closeMenuDelayTime_);
  show(false, {leftMenu_, rightMenu_});
  // During the wait he may have been told something else, such as to prepare for food, and that
  // must stand.
  if (act_ == "Order") Act("Sit");
}

void CustomerModel::PrepareForFood() {
  if (gender_ == Gender::MALE) show(true, {knife_, fork_});
  Act("Prepare");
}

void CustomerModel::Eat() {
  show(true, {knife_, fork_});
  Act("Eat");
}

void CustomerModel::CantEat() {
  show(true, {knife_, fork_, frown_});
  Act("CantEat");
}

void CustomerModel::ResetPosition() {
  show(false, {knife_, fork_});
  if (auto pose = std::exchange(standing_, {})) object().setLocalPose(*pose);
  if (auto pose = std::exchange(briefcaseInHand_, {})) {
    // The parent comes first, because the stored pose is relative to it.
    briefcase_->setParent(rightFinger_.get());
    briefcase_->setLocalPose(*pose);
  }
}

void CustomerModel::ReleaseBriefcase(const Object& briefcaseParent) {
  // A second release would store the pose on the ground as the one in his hand.
  if (!briefcase_ || briefcaseInHand_) return;
  briefcaseInHand_ = briefcase_->localPose();
  // Beside him in the hierarchy, so that it no longer moves with his hand.
  briefcase_->setParent(object().parent());
  briefcase_->setPosition(briefcaseParent.position());
  briefcase_->setRotation(lookAlong(briefcaseParent.forward()));
}

// From one visit to the next

void CustomerModel::ChangeModelSide() {
  firstOrder_ = !firstOrder_;
  Animations().SetParameter(orderFirstParameterName_, firstOrder_ ? 0 : 1);
}

void CustomerModel::StartAnimations() {
  show(false, {frown_});
  Animations().EnableAnimator();
}

void CustomerModel::StopAnimations() {
  Animations().DisableAnimator();
}

}  // namespace ladle::world
