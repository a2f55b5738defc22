#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec3.hpp>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::room {

/// What guests can look like, as data. Skin and hair go together; clothes go with everything.
struct Looks {
  struct Head {
    Colour skin, hair;
    std::string style;  // "short" is meshes/people/hair/short.json
    bool isHappy = false;
    DESCRIBED(Head);
  };
  std::vector<Head> heads;
  std::vector<std::string> hats;
  float hatChance = 0, stripesChance = 0;
  std::vector<Colour> clothes, trousers;
  DESCRIBED(Looks);
};

/// Somebody who walks through the room and shows what he does. The prefab is prefabs/people/person.json, or extends it.
class Person : public Component {
 public:
  INJECT(Person, (Content & content));

  /// The name of a state in animations/person.json.
  void Act(std::string_view what);
  void Dress(Random& random);
  void TurnTo(float yaw);
  void PutAt(const glm::vec3& place, float yaw);
  /// Ends there, or with OperationCancelled when he is sent elsewhere meanwhile.
  Task<> Walk(glm::vec3 to);
  /// And turns as the place does.
  Task<> TakePlace(Ref<Object> place);

 protected:
  DESCRIBED(Person);
  void created() override;
  /// Waiters with a tray in their hands walk and stand differently.
  bool isCarrying_ = false;

 private:
  Content* content_ = nullptr;
  Animator* animator_ = nullptr;
  PathWalker* walker_ = nullptr;
  std::string acting_ = "Idle";
  std::shared_ptr<const Looks> looks_;
};

}  // namespace ladle::room
