#include "game/service_sim/guests/wardrobe.hpp"

#include "engine/scene/object.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/console.hpp"
#include "kernel/random.hpp"

namespace ladle::world {

FIELDS(Wardrobe::Hair, skin, hair, style, (isHappy, "happy"), canExistWithHat)
FIELDS(Wardrobe::Outfits, hairs, tShirts, pants, dress, shoes, accents, caps, jackets, neckwear, glasses, handbags)
FIELDS(Wardrobe, male, female)

void Wardrobe::Dress(Object& person, Gender gender, Random& random) const {
  const Outfits& outfits = gender == Gender::MALE ? male : female;
  auto pick = [&]<class T>(const std::vector<T>& all) { return all.empty() ? T() : all[random.index(all.size())]; };
  // A part that the body lacks is not worn; the guest comes all the same.
  auto view = [&](std::string_view path) {
    Object* part = person.find(path);
    MeshView* found = part ? part->get<MeshView>() : nullptr;
    if (!found) console::error(person.path() + " has no MeshView at " + std::string(path));
    return found;
  };
  auto tint = [&](std::string_view path, std::vector<Colour> tints) {
    if (MeshView* part = view(path)) part->setTints(std::move(tints));
  };
  auto wear = [&](std::string_view path, const std::string& mesh, Colour colour) {
    MeshView* part = view(path);
    if (!part) return;
    part->object().setActive(!mesh.empty());
    if (!mesh.empty()) part->setMesh("meshes/people/" + mesh + ".json");
    part->setTints({colour});
  };
  auto wearAny = [&](std::string_view path, const std::vector<std::string>& meshes) {
    std::string mesh = pick(meshes);
    wear(path, mesh, pick(outfits.accents));
  };

  Hair head = pick(outfits.hairs);
  bool hasCap = head.canExistWithHat && !outfits.caps.empty() && random.chance(0.5);
  wear("Body/Head", head.isHappy ? "head-happy" : "head", head.skin);
  wear("Body/Head/Hair", "hair/" + (hasCap ? "under-hat" : head.style), head.hair);
  wearAny("Body/Head/Hat", hasCap ? outfits.caps : std::vector<std::string>());
  wear("Body/Head/Glasses", pick(outfits.glasses), Colour::parse("#4B4458"));

  bool hasDress = !outfits.dress.empty() && random.chance(0.5);
  Colour top = pick(hasDress ? outfits.dress : outfits.tShirts);
  Colour legs = hasDress ? head.skin : pick(outfits.pants), shoes = pick(outfits.shoes);
  tint("Body", {top});
  wear("Body/Skirt", hasDress ? "skirt" : "", top);
  wearAny("Body/Jacket", hasDress ? std::vector<std::string>() : outfits.jackets);
  wearAny("Body/Neckwear", outfits.neckwear);
  wearAny("Body/Handbag", outfits.handbags);
  for (auto* arm : {"Body/Right arm", "Body/Left arm"}) tint(arm, {top, head.skin});
  for (auto* leg : {"Right leg", "Left leg"}) tint(leg, {legs, shoes});
}

}  // namespace ladle::world
