#pragma once
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/paint/rect.hpp"
#include "kernel/colour.hpp"

namespace ladle {

class Atlas;
class Icons;
class Sheet;
class TextLayout;
struct DrawTarget;
struct Image;
struct TextStyle;

/// How a shape is filled and edged. Outline and shadow lie outside the shape, the lip inside it, at the bottom.
struct ShapeStyle {
  Colour fill{};
  std::optional<Colour> fillBelow{};  ///< makes `fill` run into this one from top to bottom
  Colour gloss{0, 0, 0, 0};           ///< a lighter field on the upper part, on boxes only
  float lip = 0;                      ///< its height
  Colour lipColour{};
  float outline = 0;
  Colour outlineColour{};
  float shadow = 0;      ///< how far down it falls
  float shadowBlur = 0;  ///< 0 gives it a hard edge
  Colour shadowColour{0.23f, 0.11f, 0.18f, 0.28f};
};

struct RayStyle {
  int count = 12;
  float turn = 0;  ///< clockwise
  float radius = 1e4f;
  float corner = 0;  ///< the radius of the area's corners
};

struct ImageStyle {
  /// From which side `amount` of the image is shown; Clockwise starts at the top.
  enum class Fill { Left, Right, Bottom, Top, Clockwise, Counterclockwise };

  Colour tint{};
  Fill fill = Fill::Left;
  float amount = 1;
  // For icons: a white rim for coloured ground, and a flat shadow.
  float rim = 0;
  Colour rimColour{};
  float shadow = 0;
  Colour shadowColour{0.23f, 0.11f, 0.18f, 0.32f};
};

/// Paints interfaces: shapes, pictures and text, each over what was painted before. It first collects a whole canvas
/// and then draws it in few calls; only drawing needs an open window. Lengths are canvas units, with the origin in the
/// bottom left corner and y up; angles are degrees.
class Painter {
 public:
  Painter(Atlas& atlas, Icons& icons);
  ~Painter();

  /// Starts an empty canvas of this size.
  void begin(glm::vec2 canvas);
  /// Draws all of it over what the target holds, stretched to its size. Leaves blending on and depth tests off. The
  /// window that is open at the first drawing must stay so as long as this is used.
  void draw(const DrawTarget& target);

  /// Ends, together with itself, everything below that was set since it began.
  class Scope {
   public:
    explicit Scope(Painter& painter);
    ~Scope();
    Scope(const Scope&) = delete;

   private:
    Painter& painter_;
  };
  void move(glm::vec2 by);
  void turn(float counterclockwise);
  void scale(glm::vec2 factors);
  void fade(float opacity);
  void grey();
  /// Shows only what lies within the rectangle and all earlier ones. In a turned scope it covers the turned
  /// rectangle's upright frame.
  void clip(const Rect& area, float radius = 0);

  void box(const Rect& area, float radius, const ShapeStyle& style);
  /// A box with its own radius for the upper and the lower corners.
  void box(const Rect& area, float radiusAbove, float radiusBelow, const ShapeStyle& style);
  /// A box with a tail that ends at `tip`, or beside it where that lies too near to the box's corners. With a full
  /// radius it is a drop.
  void bubble(const Rect& area, float radius, glm::vec2 tip, const ShapeStyle& style);
  void disc(glm::vec2 middle, float radius, const ShapeStyle& style);
  /// A part of a ring with round ends, clockwise from the top. `width` runs inwards from the radius.
  void ring(glm::vec2 middle, float radius, float width, const Colour& colour, float start = 0, float degrees = 360);
  void star(glm::vec2 middle, float radius, const ShapeStyle& style);
  /// A star with four thin points.
  void sparkle(glm::vec2 middle, float radius, const Colour& colour);
  /// Wedges from the middle of the area, as wide as the gaps between them. They end at the radius or at the area's
  /// edge.
  void rays(const Rect& area, const Colour& colour, const RayStyle& style);
  /// Stripes that hang from the top of the area and end in half circles.
  void awning(const Rect& area, int stripes, const ShapeStyle& odd, const ShapeStyle& even);

  /// Fills the area; an image with borders keeps them unstretched.
  void image(const Image& image, const Rect& area, const ImageStyle& style = {});
  /// An icon as large as a square of this size.
  void icon(std::string_view name, glm::vec2 middle, float size, const ImageStyle& style = {});

  /// The corner is the bottom left one of the text's room. Fewer characters show the text as far as it is spoken.
  void text(const TextLayout& layout, glm::vec2 corner, int characters = std::numeric_limits<int>::max());
  /// A short text in the area, laid out anew at each call.
  void text(std::string_view text, const Rect& area, const TextStyle& style);

  /// What was collected since begin().
  int quads() const;
  int drawCalls() const { return int(batches_.size()); }
  /// Boxes that nothing shines through fill the canvas: whatever lies under the interface cannot be seen.
  bool coversAll() const { return coveredTo_ >= canvas_.y; }

 private:
  enum class Kind : std::uint8_t { Box, Star, Sparkle, Rays, Ring, Glyph, Image };
  struct Quad;
  struct State {
    glm::vec2 x{1, 0}, y{0, 1}, origin{0, 0};  ///< where the axes and the origin lie on the canvas
    glm::vec4 clip{0, 0, 0, 0};                ///< left, bottom, right, top
    glm::vec4 clipRadii{0, 0, 0, 0};           ///< bottom left, bottom right, top right, top left
    float opacity = 1;
    bool grey = false;
  };
  /// Quads that one call draws, since they use the same sheets.
  struct Batch {
    Sheet* distances;
    Sheet* colours;
    int end;
  };
  struct Device;

  Quad* add(Kind kind, const Rect& area, float margin);
  void noteCover(const Quad& box);
  Quad* addShape(Kind kind, const Rect& area, const ShapeStyle& style);
  void addPart(const Image& image, const Rect& area, glm::vec4 part, const ImageStyle& style);
  void addSilhouette(Sheet* sheet, glm::vec4 part, const Rect& area, glm::vec4 edge, std::uint32_t colour);
  void useSheets(Sheet* distances, Sheet* colours);

  Atlas& atlas_;
  Icons& icons_;
  glm::vec2 canvas_{0, 0};
  State state_;
  std::vector<State> saved_;
  std::vector<Quad> quads_;
  std::vector<Batch> batches_;
  float coveredTo_ = 0;  ///< from the canvas's lower edge up
  std::unique_ptr<Device> device_;
};

}  // namespace ladle
