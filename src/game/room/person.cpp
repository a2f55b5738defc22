/*
 * Moves a person about and keeps the animation in step with the walking. Walk() sets the pose
 * before and after the path and TakePlace() builds on it, while Act() remembers the current state
 * so that poses change through one place. Dress() draws a random look from shared data and also a
 * walking speed, which the next Walk() passes to the animation.
 */
#include "game/room/person.hpp"

#include <glm/vec3.hpp>

#include "engine/content/content.hpp"
#include "engine/motion/animator.hpp"
#include "engine/motion/object_tweens.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/world/path_walker.hpp"
#include "kernel/random.hpp"

namespace ladle::room {

FIELDS(Looks::Head, skin, hair, style, (isHappy, "happy"))
FIELDS(Looks, heads, hats, hatChance, stripesChance, clothes, trousers)
FIELDS(Person)

namespace {

template <class T>
const T& pick(const std::vector<T>& all, Random& random) {
  // The list must not be empty, since there would be no element to refer to.
  return all[random.index(all.size())];
}

}  // namespace

void Person::Inject(Content& content) {
  content_ = &content;
}

void Person::created() {
  animator_ = object().get<Animator>();
  walker_ = object().get<PathWalker>();
}

void Person::Act(std::string_view what) {
  // Asking for the current state again doesn't restart its animation. The old trigger is reset
  // first, so that one still pending can't fire after the new one.
  if (what == acting_) return;
  animator_->resetTrigger(acting_);
  acting_ = what;
  animator_->setTrigger(acting_);
}

void Person::Dress(Random& random) {
  // Loaded at the first call and kept for later ones. Without the data the person stays as the
  // prefab made him.
  if (!looks_) looks_ = content_->get<Looks>("people/guests.json");
  if (!looks_) return;
  // Every path used below has to exist in the prefab with a MeshView on it, as neither is checked.
  auto part = [this](std::string_view path) -> MeshView& { return *object().find(path)->get<MeshView>(); };
  auto hair = [](const std::string& style) { return "meshes/people/hair/" + style + ".json"; };

  const Looks::Head& head = pick(looks_->heads, random);
  // Drawn before the hair, because a hat calls for the flatter "under-hat" mesh in place of the
  // head's own style.
  bool hasHat = random.chance(looks_->hatChance);
  part("Body/Head").setMesh(head.isHappy ? "meshes/people/head-happy.json" : "meshes/people/head.json");
  part("Body/Head").setTints({head.skin});
  part("Body/Head/Hair").setMesh(hair(hasHat ? "under-hat" : head.style));
  part("Body/Head/Hair").setTints({head.hair});
  part("Body/Head/Hat").setMesh(hasHat ? "meshes/people/hats/" + pick(looks_->hats, random) + ".json" : "");
  part("Body/Head/Hat").setTints({pick(looks_->clothes, random)});

  const Colour &shirt = pick(looks_->clothes, random), &trousers = pick(looks_->trousers, random);
  part("Body").setTints({shirt});
  part("Body/Stripes").setMesh(random.chance(looks_->stripesChance) ? "meshes/people/stripes.json" : "");
  // The second tint is the skin of the chosen head, so that arms and face match.
  for (auto* arm : {"Body/Right arm", "Body/Left arm"}) part(arm).setTints({shirt, head.skin});
  for (auto* leg : {"Right leg", "Left leg"}) part(leg).setTints({trousers});
  walker_->follower().setSpeed(random.between(2.5f, 3.5f));  // so that nobody walks inside somebody else for long
}

void Person::TurnTo(float yaw) {
  turnLocalTo(object(), {0, yaw, 0}, 0.2);
}

void Person::PutAt(const glm::vec3& place, float yaw) {
  object().setPosition(place);
  object().setRotation(fromEuler({0, yaw, 0}));
}

Task<> Person::Walk(glm::vec3 to) {
  animator_->setFloat("Speed", walker_->follower().speed());
  Act(isCarrying_ ? "Bring" : "Walk");
  co_await walker_->goTo(to);
  // Skipped when the walk is cancelled, so the pose of the newer walk stays. `isCarrying_` is read
  // again, as it may have changed on the way.
  Act(isCarrying_ ? "Hold" : "Idle");
}

Task<> Person::TakePlace(Ref<Object> place) {
  co_await Walk(place->position());
  // The place may have gone during the walk; then he keeps the direction he came in.
  if (place) TurnTo(yawOf(place->forward()));
}

}  // namespace ladle::room
