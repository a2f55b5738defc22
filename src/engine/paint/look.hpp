#pragma once
#include "engine/paint/painter.hpp"
#include "engine/paint/text.hpp"

/// The colours of the game's interface, and its usual pieces made of them. Sizes are right for a canvas 1080 wide.
namespace ladle::look {

consteval Colour colour(unsigned rgb) {
  return {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
}

inline constexpr Colour ink = colour(0x4A2B3F), softInk = colour(0x7A5563), white = colour(0xFFFFFF);
inline constexpr Colour paper = colour(0xFFF3DD), card = colour(0xFFFBF2), cardEdge = colour(0xE9D0AA);
inline constexpr Colour chip = colour(0xF4DFBD), track = colour(0x5D3D50), trackGloss = colour(0x7A5568);
inline constexpr Colour mint = colour(0xCFEEE2), canvasShade = colour(0xEAD7C0);
inline constexpr Colour ringTrack = colour(0xEAD7B8);

/// A colour with what light and shade make of it.
struct Hue {
  Colour face, gloss, lip;
};
inline constexpr Hue buy{colour(0x74CF46), colour(0x98E566), colour(0x3F9430)};
inline constexpr Hue claim{colour(0xFFBB33), colour(0xFFD768), colour(0xD9820F)};
inline constexpr Hue info{colour(0x4FABF2), colour(0x82CBFF), colour(0x2A74C4)};
inline constexpr Hue alert{colour(0xF45D50), colour(0xFF8D7C), colour(0xB8352F)};
inline constexpr Hue boost{colour(0xAB7DEE), colour(0xCAA6FF), colour(0x7349B8)};
inline constexpr Hue tooDear{colour(0xCBBFB6), colour(0xDED5CD), colour(0x9D8F87)};
inline constexpr Hue plain{colour(0xFFF3DD), colour(0xFFFFFF), colour(0xDCBF95)};
inline constexpr Hue teal{colour(0x3FBCAE), colour(0x73DCCD), colour(0x24877F)};

/// White with an ink outline on coloured ground, plain ink on paper; both stand in the middle of their room.
TextStyle onColour(float size);
TextStyle onPaper(float size);

ShapeStyle button(const Hue& hue);
/// A flat field with the ink outline and the shadow that everything on the world has.
ShapeStyle plate(const Colour& fill);
/// A row on paper: pale outline, no shadow on the world.
ShapeStyle row();

/// A bar that is full at 1.
enum class Outline { No, Yes };
void bar(Painter& painter, const Rect& area, float share, const Hue& hue = buy, Outline outline = Outline::Yes);
/// The round plus for "can be had now".
void plus(Painter& painter, glm::vec2 middle, float radius, const Hue& hue = buy);
/// Stripes in the hue and in white that hang from the top of the area.
void awning(Painter& painter, const Rect& area, const Hue& hue = alert);
/// What stands above a head or a machine: a white drop with its tip there. With a share, a ring shows how far work has
/// come.
void sign(Painter& painter, glm::vec2 tip, std::string_view icon, std::optional<float> share = {},
          const Hue& hue = buy);

}  // namespace ladle::look
