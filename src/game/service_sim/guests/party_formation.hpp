#pragma once
#include <deque>
#include <vector>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/service_sim/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class PathFollower;
class PathGrid;
}  // namespace ladle

namespace ladle::world {

/// To the rules a party is one point that walks. This lets its people follow that point on their own feet: side by side
/// where there is room, one behind the other where there is not, aside for those they meet, round the table to
/// their chairs and back. It has no part in the rules, and costs nothing while everybody stands or sits.
class PartyFormation final : public Component {
 public:
  /// Everybody stands at his side of the party at once. The first leads.
  void Gather(const std::vector<CustomerModel*>& models);
  /// The party sets off; who sits gets up.
  void Follow();
  /// The party has stopped.
  void Stand();
  void Seat(const CustomerModel& model, const Object& chair);

 private:
  struct Waypoint {
    glm::vec3 place;
    bool isHop = false;  // up on a chair, or down
  };
  struct Member {
    Ref<CustomerModel> model;
    float side = 0;  // to the right of the party's middle
    glm::vec3 place{0};
    float yaw = 0, restYaw = 0;
    std::deque<Waypoint> way{};
    std::vector<Waypoint> wayBack{};  // from his chair
    bool isFollowing = false;         // then the last of his way moves along with the party

    float WayLength() const;
  };

  DESCRIBED(PartyFormation);
  void enabled() override;
  void disabled() override;
  void lateUpdate() override;
  float SideToGiveWay() const;
  void UpdateSpread(float delta);
  void ExtendWay(Member& member) const;
  float Walk(Member& member, float length, float delta) const;
  bool Settle(Member& member, float delta) const;

  float gap_ = 1.15f;      // one behind the other
  float hurry_ = 1.3f;     // how much faster than the party one may catch up
  float turnSpeed_ = 540;  // degrees a second

  std::vector<Member> members_;
  const PathFollower* follower_ = nullptr;
  const PathGrid* ground_ = nullptr;
  glm::vec3 middle_{0}, forward_{0}, right_{0};  // of the party, in this frame
  float sidestep_ = 0;                           // to the right
  float spread_ = 1;                             // side by side; 0 is in single file
  bool isStanding_ = true;
};

}  // namespace ladle::world
