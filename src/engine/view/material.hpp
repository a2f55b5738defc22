#pragma once
#include <string_view>

#include "engine/scene/component.hpp"
#include "kernel/colour.hpp"

namespace ladle {

/// The look of one MeshView, SpriteView, ImageView or Label, by the names that data gives to its values. A change is
/// the object's own: others that show the same mesh or icon keep theirs.
///
///   Material(*lamp).setColour("_Tint", green);
///
///   "_BaseColor", "_Color", "_FaceColor"   one and the same: the colour of the whole, whose alpha fades it
///   "_Tint"                                a mesh's first tint; of the others, the colour of the whole
///   "_Flash"                               is laid over a mesh as flatly as its alpha says
///   "_Fade"                                a number: 0 is solid, 1 has faded away
///   a MeshView's "valueNames"              up to four numbers that its mesh's surface reads
///
/// A name that means nothing to the renderer is reported, once in a scene; it reads as white, or as 0.
class Material {
 public:
  explicit Material(Component& renderer) : renderer_(renderer) {}

  Colour colour(std::string_view name) const;
  void setColour(std::string_view name, const Colour& colour);
  float number(std::string_view name) const;
  void setNumber(std::string_view name, float number);

 private:
  Component& renderer_;
};

}  // namespace ladle
