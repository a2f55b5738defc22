#include "game/service_sim/guests/party_formation.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include <glm/geometric.hpp>

#include "engine/scene/scene.hpp"
#include "engine/world/path_walker.hpp"
#include "game/service_sim/agents/animator_manager.hpp"
#include "game/service_sim/guests/customer_model.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

FIELDS(PartyFormation, gap_, hurry_, turnSpeed_)

namespace {

constexpr float footprint = 0.35f;  // between the points of a way
constexpr float besideChair = 0.85f, hopHeight = 0.28f, hopSpeed = 2.6f;
constexpr float tiny = 0.001f;
constexpr float elbowRoom = 0.55f, sight = 4.5f;

/// The parties of a scene that are on their way.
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
  for (auto& point : way) length += glm::distance(std::exchange(from, point.place), point.place);
  return length;
}

void PartyFormation::Gather(const std::vector<CustomerModel*>& models) {
  follower_ = &object().get<PathWalker>()->follower();
  ground_ = &scene().part<Ground>().grid();
  if (members_.empty())
    for (CustomerModel* model : models) members_.push_back({model, model->object().localPosition().x});
  float yaw = yawOf(object().forward());
  for (std::size_t i = 0; i < members_.size(); ++i) {
    glm::vec3 home(members_[i].side, 0, 0);
    members_[i] = {.model = models.at(i), .side = home.x, .place = object().toWorld(home), .yaw = yaw, .restYaw = yaw};
    models[i]->object().setLocalPosition(home);
    models[i]->object().setLocalEuler({0, 0, 0});
    models[i]->SetWayState({});
  }
  spread_ = 1;
  sidestep_ = 0;
  isStanding_ = true;
}

void PartyFormation::Follow() {
  isStanding_ = false;
  for (Member& member : members_) {
    if (std::exchange(member.isFollowing, true)) continue;
    if (!member.wayBack.empty()) {
      member.way.assign(member.wayBack.begin(), member.wayBack.end());
      member.wayBack.clear();
      member.model->SetWayState("Sit");  // until it is his turn
      spread_ = 0;
    }
    member.way.push_back({object().position()});
  }
  setEnabled(true);
}

void PartyFormation::Stand() {
  isStanding_ = true;
}

void PartyFormation::Seat(const CustomerModel& model, const Object& chair) {
  auto member = std::ranges::find(members_, &model, [](Member& one) { return one.model.get(); });
  if (member == members_.end()) return;
  glm::vec3 seat = chair.position(), side = chair.right();
  if (glm::dot(side, object().position() - seat) < 0) side = -side;
  glm::vec3 beside = seat + side * besideChair, corner = seat + side * 1.5f + chair.forward() * 0.5f;
  member->isFollowing = false;
  member->way.insert(member->way.end(), {{corner}, {beside}, {seat, true}});
  member->wayBack = {{beside, true}, {corner}};
  member->restYaw = yawOf(chair.forward());
  member->model->SetWayState("Walk");
  setEnabled(true);
}

void PartyFormation::enabled() {
  scene().part<Afoot>().parties.push_back(this);
}

void PartyFormation::disabled() {
  std::erase(scene().part<Afoot>().parties, this);
}

void PartyFormation::lateUpdate() {
  float delta = float(Loop::current().clock().delta());
  if (members_.empty() || delta <= 0) return;
  middle_ = object().position();
  forward_ = object().forward();
  right_ = {forward_.z, 0, -forward_.x};
  UpdateSpread(delta);
  bool isAtRest = true;
  float behind = 0;  // the party, for the next one
  for (Member& member : members_) {
    if (member.isFollowing) ExtendWay(member);
    float length = member.WayLength();
    float walked = Walk(member, length - (member.isFollowing ? behind : 0), delta);
    behind = (length - walked + gap_) * (1 - spread_ * spread_);
    if (walked > 0 || !Settle(member, delta)) isAtRest = false;

    glm::vec3 place = member.place;
    if (!member.way.empty() && member.way.front().isHop) {
      float share = std::min(glm::distance(place, member.way.front().place) / besideChair, 1.f);
      place.y += hopHeight * std::sin(share * std::numbers::pi_v<float>);
    }
    member.model->object().setPosition(place);
    member.model->object().setRotation(fromEuler({0, member.yaw, 0}));
  }
  if (isAtRest) setEnabled(false);
}

/// 1 to the right, -1 to the left, 0 while nobody comes towards them.
float PartyFormation::SideToGiveWay() const {
  for (const PartyFormation* other : scene().part<Afoot>().parties) {
    float alike = glm::dot(other->forward_, forward_);
    if (other->isStanding_ || alike > 0.4f) continue;
    glm::vec3 to = other->middle_ - middle_;
    float ahead = glm::dot(to, forward_), aside = glm::dot(to, right_);
    if (ahead > sight || ahead < -gap_ || std::abs(aside) > 5 * elbowRoom) continue;
    return sidestep_ != 0 ? std::copysign(1.f, sidestep_) : alike < -0.9f && aside > elbowRoom ? -1 : 1;
  }
  return 0;
}

void PartyFormation::UpdateSpread(float delta) {
  auto isFree = [this](float aside) { return ground_->isGround(middle_ + right_ * aside); };
  auto isFreeAhead = [this](float aside) { return ground_->isGround(middle_ + forward_ * 1.3f + right_ * aside); };
  float giveWay = isStanding_ ? 0 : SideToGiveWay() * elbowRoom, side = members_[0].side;
  sidestep_ = approach(sidestep_, giveWay != 0 && isFree(giveWay * 0.85f) ? giveWay : 0, delta * 2);

  bool hasRoom =
      isStanding_ || (giveWay == 0 && isFree(side) && isFree(-side) && isFreeAhead(side) && isFreeAhead(-side));
  spread_ = hasRoom ? approach(spread_, 1, delta * (isStanding_ ? 3 : 1)) : approach(spread_, 0, delta * 2.5f);
}

void PartyFormation::ExtendWay(Member& member) const {
  glm::vec3 goal = middle_ + right_ * (member.side * spread_ + sidestep_);
  auto& way = member.way;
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
  float step = std::min(length, (isHopping ? hopSpeed : follower_->speed() * hurry_) * delta);
  if (step < tiny * 0.1f) return 0;

  glm::vec3 from = member.place;
  for (float left = step; !way.empty(); way.pop_front()) {
    float leg = glm::distance(member.place, way.front().place);
    if (leg > left + tiny) {
      member.place += (way.front().place - member.place) * (left / leg);
      break;
    }
    member.place = way.front().place;
    left -= leg;
  }
  bool sitsDown = isHopping && !member.wayBack.empty();
  bool shuffles = isStanding_ && member.isFollowing && length < 0.5f;
  member.yaw = turn(member.yaw, sitsDown || shuffles ? member.restYaw : yawOf(member.place - from), turnSpeed_ * delta);
  member.model->SetWayState(sitsDown ? "Sit" : "Walk");
  member.model->Animations().SetParameter("Speed", std::max(step / delta, 1.5f));
  return step;
}

/// True when he has come to rest.
bool PartyFormation::Settle(Member& member, float delta) const {
  if (member.isFollowing && !(isStanding_ && spread_ == 1)) return false;
  member.model->SetWayState({});
  member.yaw = turn(member.yaw, member.restYaw, turnSpeed_ * delta);
  return std::abs(turnBetween(member.yaw, member.restYaw)) < 0.01f;
}

}  // namespace ladle::world
