#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

enum class Gender { MALE, FEMALE };
ENUM(Gender, MALE, FEMALE)

/// What guests can look like, "people/guests.json". All have the same few parts, which get other meshes and colours.
struct Wardrobe {
  /// Skin and hair go together.
  struct Hair {
    Colour skin, hair;
    std::string style;  // "short" is meshes/people/hair/short.json
    bool isHappy = false, canExistWithHat = false;
    DESCRIBED(Hair);
  };
  /// Lists of colours, or of meshes of which "" is none. Those of hair, shoes, shirts and pants must not be empty.
  struct Outfits {
    std::vector<Hair> hairs;
    std::vector<Colour> tShirts, pants, dress, shoes, accents;
    std::vector<std::string> caps, jackets, neckwear, glasses, handbags;
    DESCRIBED(Outfits);
  };

  /// The person is made of prefabs/people/party-member.json.
  void Dress(Object& person, Gender gender, Random& random) const;

  Outfits male, female;
  DESCRIBED(Wardrobe);
};

}  // namespace ladle::world
