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

void PartyFormation::lateUpdate() {
  float delta = float(Loop::current().clock().delta());
  if (members_.empty() || delta <= 0) return;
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

void PartyFormation::UpdateSpread(float delta) {
  glm::vec3 middle = object().position(), ahead = middle + object().forward() * 1.3f;
  glm::vec3 side = object().right() * members_[0].side;
  bool hasRoom = isStanding_ || (ground_->isGround(middle + side) && ground_->isGround(middle - side) &&
                                 ground_->isGround(ahead + side) && ground_->isGround(ahead - side));
  spread_ = hasRoom ? approach(spread_, 1, delta * (isStanding_ ? 3 : 1)) : approach(spread_, 0, delta * 2.5f);
}

void PartyFormation::ExtendWay(Member& member) const {
  glm::vec3 goal = object().toWorld({member.side * spread_, 0, 0});
  auto& way = member.way;
  if (way.empty() || (way.size() > 1 ? glm::distance(way[way.size() - 2].place, way.back().place)
                                     : glm::distance(member.place, way.back().place)) > footprint)
    way.push_back({goal});
  else
    way.back().place = goal;
  member.restYaw = yawOf(object().forward());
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
