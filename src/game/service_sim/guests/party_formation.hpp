#pragma once
#include <deque>
#include <utility>
#include <vector>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/agents/elbow_room.hpp"
#include "game/service_sim/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle {
class PathFollower;
}  // namespace ladle

namespace ladle::world {

/// To the rules a party is one point that walks. This lets its people follow that point on their own feet: side by side
/// where there is room, one behind the other where there is not, aside for those they meet, round the table to
/// their chairs and back. It has no part in the rules, and costs nothing while everybody stands or sits.
/// While nobody looks, they take fewer and longer steps.
class PartyFormation final : public Component, private Placement {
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
  struct Member : Walker {
    Ref<CustomerModel> model;
    float side = 0;  // to the right of the party's middle
    float yaw = 0, restYaw = 0;
    float pace = 0;  // as his animator knows it
    std::deque<Waypoint> way{};
    std::vector<Waypoint> wayBack{};  // from his chair
    bool isFollowing = false;         // then the last of his way moves along with the party

    float WayLength() const;
    /// He walks on from where he is seen.
    void EndDodge() { place += std::exchange(dodge, glm::vec3(0)); }
  };

  DESCRIBED(PartyFormation);
  void enabled() override;
  void disabled() override;
  void destroyed() override;
  void lateUpdate() override;
  void settle(Object&) override { unseen_ = 0; }
  void moved(Object&, const glm::vec3&) override {}
  void Step(float delta);
  void LookAround();
  bool MeetsOthers() const;
  void UpdateSpread(float delta);
  void ExtendWay(Member& member) const;
  float Walk(Member& member, float length, float delta) const;
  void Dodge(Member& member, float delta) const;
  bool Settle(Member& member, float delta) const;
  void Show(const Member& member, const glm::quat& intoParty) const;

  float gap_ = 1.15f;      // one behind the other
  float hurry_ = 1.3f;     // how much faster than the party one may catch up
  float turnSpeed_ = 540;  // degrees a second

  std::vector<Member> members_;
  const std::vector<const PartyFormation*>* afoot_ = nullptr;  // all of the scene that are on their feet
  const std::vector<const ElbowRoom*>* others_ = nullptr;      // and all who are no guests
  std::vector<const PartyFormation*> inSight_;                 // of these, in this frame
  const PathFollower* follower_ = nullptr;
  const PathGrid* ground_ = nullptr;
  const CollisionWorld* furniture_ = nullptr;    // as fresh as the ground, whose scans bring it up to date
  glm::vec3 middle_{0}, forward_{0}, right_{0};  // of the party, in this frame
  float spread_ = 1;                             // side by side; 0 is in single file
  bool isStanding_ = true, isAtRest_ = false;
  float unseen_ = 0;  // seconds since somebody asked for the place of one of them
  float owed_ = 0;    // seconds that they have yet to walk
};

}  // namespace ladle::world
