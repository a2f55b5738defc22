/*
 * Walks the people of a party on their own feet around the party's object, side by side where
 * there is room and in single file where there is not. At each step a member's way is extended
 * towards the object, he goes along it, dodges others, and his place in the world is written back
 * as a pose within the party. Gather must come first, since it fetches the ground and the follower
 * whose speed the steps use. Follow, Stand and Seat then only change ways and flags, and
 * lateUpdate does the moving until everybody is at rest.
 */
#include "game/service_sim/guests/party_formation.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/motion/placement_overlay.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/scene.hpp"
#include "engine/world/box_collider.hpp"
#include "engine/world/path_walker.hpp"
#include "game/agents/animator_manager.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

FIELDS(PartyFormation, gap_, hurry_, turnSpeed_)

namespace {

constexpr float footprint = 0.35f;  // between the points of a way
constexpr float besideChair = 0.85f, hopHeight = 0.28f, hopSpeed = 2.6f;
constexpr float unseenStep = 0.09f;  // seconds
constexpr float tiny = 0.001f;
constexpr float sight = 4.5f;
constexpr float girth = 0.9f;                            // of one who walks
constexpr float elbowRoom = 1.2f, besidePartner = 0.9f;  // between the middles of two who pass

/// The parties of a scene that are on their feet.
struct Afoot {
  explicit Afoot(Scene&) {}
  std::vector<const PartyFormation*> parties;
};

float approach(float from, float to, float most) {
  return from + std::clamp(to - from, -most, most);
}

float turn(float from, float to, float most) {
  return from + std::clamp(turnBetween(from, to), -most, most);
}

}  // namespace

float PartyFormation::Member::WayLength() const {
  float length = 0;
  glm::vec3 from = place;
  // The exchange yields the previous point and moves on to this one, so the legs are added up from
  // his place to the end.
  for (auto& point : way) length += glm::distance(std::exchange(from, point.place), point.place);
  return length;
}

void PartyFormation::Gather(const std::vector<CustomerModel*>& models) {
  follower_ = &need<PathWalker>(object()).follower();
  ground_ = &scene().part<Ground>().grid();
  if (!furniture_) furniture_ = &scene().part<Colliders>().world();
  // The sides come from how the models were first laid out. Later visits keep them, even if Stand
  // has swapped them.
  if (members_.empty()) {
    for (CustomerModel* model : models) {
      members_.push_back({{}, model, model->object().localPosition().x});
      placeAtBottom(model->object(), *this);
    }
  }
  float yaw = yawOf(object().forward());
  for (std::size_t i = 0; i < members_.size(); ++i) {
    glm::vec3 home(members_[i].side, 0, 0);
    // A fresh Member drops the old way, the way back from a chair and any dodge.
    members_[i] = {{.place = object().toWorld(home)}, models.at(i), home.x};
    members_[i].yaw = members_[i].restYaw = yaw;
    models[i]->object().setLocalPosition(home);
    models[i]->object().setLocalEuler({0, 0, 0});
    models[i]->SetWayState({});
  }
  spread_ = 1;
  owed_ = 0;
  isAtRest_ = false;
  isStanding_ = true;
}

void PartyFormation::Follow() {
  isStanding_ = isAtRest_ = false;
  for (Member& member : members_) {
    // Following already: a second call must not add another point.
    if (std::exchange(member.isFollowing, true)) continue;
    // He was seated, so he first hops off the chair and goes round its corner. With no spread they
    // then leave in single file.
    if (!member.wayBack.empty()) {
      member.way.assign(member.wayBack.begin(), member.wayBack.end());
      member.wayBack.clear();
      member.model->SetWayState("Sit");  // until it is his turn
      spread_ = 0;
    }
    member.way.push_back({spread_ > 0 ? member.place : object().position()});
  }
  setEnabled(true);
}

void PartyFormation::Stand() {
  // The swap below spares two people from crossing. With sides -0.4 and 0.4, and the first
  // standing 0.5 to the right of the second, -0.8 * 0.5 is negative, so they trade sides.
  isStanding_ = true;
  for (Member& member : members_) member.EndDodge();
  // Each takes the side that he is nearer to.
  if (members_.size() == 2 &&
      (members_[0].side - members_[1].side) * glm::dot(members_[0].place - members_[1].place, right_) < 0)
    std::swap(members_[0].side, members_[1].side);
}

void PartyFormation::Seat(const CustomerModel& model, const Object& chair) {
  auto member = std::ranges::find(members_, &model, [](Member& one) { return one.model.get(); });
  if (member == members_.end()) return;
  glm::vec3 seat = chair.position(), side = chair.right();
  // Takes the side of the chair that faces the party.
  if (glm::dot(side, object().position() - seat) < 0) side = -side;
  glm::vec3 beside = seat + side * besideChair, corner = seat + side * 1.5f + chair.forward() * 0.5f;
  member->isFollowing = isAtRest_ = false;
  member->EndDodge();
  // Added at the end, so he first finishes the way he still has. Then he goes to the corner before
  // the chair, beside it, and hops onto the seat.
  member->way.insert(member->way.end(), {{corner}, {beside}, {seat, true}});
  member->wayBack = {{beside, true}, {corner}};
  member->restYaw = yawOf(chair.forward());
  // Set at once, because SitDown gives the sitting act right after this.
  member->model->SetWayState("Walk");
  setEnabled(true);
}

void PartyFormation::enabled() {
  // Only enabled formations are listed, so a seated party is not seen by those who walk.
  auto& afoot = scene().part<Afoot>().parties;
  afoot.push_back(this);
  afoot_ = &afoot;
  others_ = &ElbowRoom::AllOf(scene());
}

void PartyFormation::disabled() {
  std::erase(scene().part<Afoot>().parties, this);
}

void PartyFormation::destroyed() {
  // Models can be gone before their party; those are skipped.
  for (Member& member : members_)
    if (member.model) takeBack(member.model->object(), *this);
}

void PartyFormation::lateUpdate() {
  if (isAtRest_ || members_.empty()) return;
  float delta = float(Loop::current().clock().delta());
  owed_ += delta;
  // Out of sight, time is saved up: with frames of 0.02 seconds a step comes at every fifth, with
  // a delta of 0.1. In sight it comes each frame, but not while the clock stands still, so Step
  // can divide by its delta.
  if (owed_ > (unseen_ > unseenStep ? unseenStep : 0)) Step(std::exchange(owed_, 0));
  unseen_ += delta;
}

void PartyFormation::Step(float delta) {
  middle_ = object().position();
  glm::quat rotation = object().rotation();
  forward_ = rotation * glm::vec3(0, 0, 1);
  // Level and at a right angle: forward (0, 0, 1) gives right (1, 0, 0).
  right_ = {forward_.z, 0, -forward_.x};
  LookAround();
  UpdateSpread(delta);
  // Holds until one member walks or has not settled.
  isAtRest_ = true;
  float behind = 0;  // the party, for the next one
  for (Member& member : members_) {
    if (member.isFollowing) ExtendWay(member);
    float length = member.WayLength();
    float walked = Walk(member, length - (member.isFollowing ? behind : 0), delta);
    // In single file, a member with 0.2 left to go and a gap of 0.8 keeps the next one 1.0 short
    // of his own goal. Fully spread the factor is 0 and nobody is held back; at half spread it is
    // 0.75.
    behind = (length - walked + gap_) * (1 - spread_ * spread_);
    if (walked > 0 || !Settle(member, delta)) isAtRest_ = false;
    if (walked > 0 && !isStanding_) Dodge(member, delta);
    Show(member, glm::conjugate(rotation));
  }
  if (isAtRest_ && !isStanding_) setEnabled(false);  // seated. Who stands in line stays, to be walked round
}

// Done once a step, for both MeetsOthers and Dodge. The others' middles are those of their own
// last step.
void PartyFormation::LookAround() {
  inSight_.clear();
  for (const PartyFormation* other : *afoot_) {
    glm::vec3 to = other->middle_ - middle_;
    if (other != this && glm::dot(to, to) < (sight + gap_) * (sight + gap_)) inSight_.push_back(other);
  }
}

bool PartyFormation::MeetsOthers() const {
  return std::ranges::any_of(inSight_, [this](const PartyFormation* other) {
    // Above 0.4 the two head less than about 66 degrees apart, so they go along together and do
    // not meet.
    if (other->isStanding_ || glm::dot(other->forward_, forward_) > 0.4f) return false;
    glm::vec3 to = other->middle_ - middle_;
    float ahead = glm::dot(to, forward_);
    return ahead < sight && ahead > -gap_ && std::abs(glm::dot(to, right_)) < 3 * girth;
  });
}

void PartyFormation::UpdateSpread(float delta) {
  auto isFree = [this](float aside) { return ground_->isGround(middle_ + right_ * aside); };
  auto isFreeAhead = [this](float aside) { return ground_->isGround(middle_ + forward_ * 1.3f + right_ * aside); };
  float side = members_[0].side;
  // Room is needed on both sides, here and a little ahead. Only the first member's side is
  // measured, and mirrored for the other.
  bool hasRoom =
      isStanding_ || (!MeetsOthers() && isFree(side) && isFree(-side) && isFreeAhead(side) && isFreeAhead(-side));
  // Closing up from full spread takes 0.4 seconds and opening again a whole one, or a third when
  // standing. The clamp lets it end on 1 itself, which Settle compares with.
  spread_ = hasRoom ? approach(spread_, 1, delta * (isStanding_ ? 3 : 1)) : approach(spread_, 0, delta * 2.5f);
}

void PartyFormation::ExtendWay(Member& member) const {
  glm::vec3 goal = middle_ + right_ * (member.side * spread_);
  auto& way = member.way;
  // The last point slides along with the goal until its leg is longer than a footprint; then it
  // stays and a new one begins. So the way keeps the party's turns, and those behind walk round
  // the same corners.
  if (way.empty() || (way.size() > 1 ? glm::distance(way[way.size() - 2].place, way.back().place)
                                     : glm::distance(member.place, way.back().place)) > footprint)
    way.push_back({goal});
  else
    way.back().place = goal;
  if (isStanding_) member.restYaw = yawOf(forward_);
}

/// Answers how much of the length he has walked.
float PartyFormation::Walk(Member& member, float length, float delta) const {
  auto& way = member.way;
  bool isHopping = !way.empty() && way.front().isHop;
  // Never beyond the length he is given. The hurry factor scales the follower's speed.
  float step = std::min(length, (isHopping ? hopSpeed : follower_->speed() * hurry_) * delta);
  member.velocity = glm::vec3(0);
  // The length is negative when he is closer than his place in the file allows; he waits.
  if (step < tiny * 0.1f) return 0;

  glm::vec3 from = member.place;
  // One step can use up several points: 0.3 over legs of 0.1 and 0.5 drops the first and goes 0.2
  // along the second.
  for (float left = step; !way.empty(); way.pop_front()) {
    float leg = glm::distance(member.place, way.front().place);
    if (leg > left + tiny) {
      member.place += (way.front().place - member.place) * (left / leg);
      break;
    }
    member.place = way.front().place;
    left -= leg;
  }
  // Seat fills the way back and Follow empties it, which tells hopping on from hopping off.
  bool sitsDown = isHopping && !member.wayBack.empty();
  // For the last bit into place he keeps facing as the party does, instead of turning towards each
  // small step.
  bool shuffles = isStanding_ && member.isFollowing && length < 0.5f;
  member.yaw = turn(member.yaw, sitsDown || shuffles ? member.restYaw : yawOf(member.place - from), turnSpeed_ * delta);
  member.model->SetWayState(sitsDown ? "Sit" : "Walk");
  member.velocity = (member.place - from) / delta;
  // The animator is told only of a change that can be noticed, and never of less than 1.5.
  if (float pace = std::max(step / delta, 1.5f); std::abs(pace - member.pace) > 0.05f)
    member.model->Animations().SetParameter("Speed", member.pace = pace);
  return step;
}

void PartyFormation::Dodge(Member& member, float delta) const {
  if (!member.way.empty() && member.way.front().isHop) return member.EndDodge();
  glm::vec3 wanted(0);
  for (const Member& partner : members_)
    if (&partner != &member) wanted += member.DodgeFor(partner, besidePartner);
  // One on his way to a chair minds only his partners; strangers do not push him off it.
  if (member.isFollowing) {
    for (const PartyFormation* party : inSight_)
      for (const Member& other : party->members_) wanted += member.DodgeFor(other, elbowRoom);
    for (const ElbowRoom* other : *others_) wanted += member.DodgeFor(other->Self(), other->Room());
  }
  member.Walker::Dodge(wanted, *ground_, *furniture_, delta);
}

/// True when he has come to rest.
bool PartyFormation::Settle(Member& member, float delta) const {
  // A follower rests only when the party stands and has spread out fully, since until then his
  // goal still moves.
  if (member.isFollowing && !(isStanding_ && spread_ == 1)) return false;
  // He has arrived, so the act he was told meanwhile is shown.
  member.model->SetWayState({});
  member.yaw = turn(member.yaw, member.restYaw, turnSpeed_ * delta);
  return std::abs(turnBetween(member.yaw, member.restYaw)) < 0.01f;
}

void PartyFormation::Show(const Member& member, const glm::quat& intoParty) const {
  glm::vec3 off = member.place + member.dodge - middle_;
  if (!member.way.empty() && member.way.front().isHop) {
    // The share runs from 1 at take-off to 0 on landing, so the sine is 0 at both ends. Halfway,
    // 0.425 of 0.85, he is 0.28 up.
    float share = std::min(glm::distance(member.place, member.way.front().place) / besideChair, 1.f);
    off.y += hopHeight * std::sin(share * std::numbers::pi_v<float>);
  }
  Object& person = member.model->object();
  // Taken apart along the party's own axes, which cancels the object's movement: he moves through
  // the world only by his own steps.
  person.setLocalPosition({glm::dot(off, right_), off.y, glm::dot(off, forward_)});
  person.setLocalRotation(intoParty * fromEuler({0, member.yaw, 0}));
}

}  // namespace ladle::world
