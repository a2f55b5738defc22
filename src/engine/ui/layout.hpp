#pragma once
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/scene/component.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/rectangle.hpp"
#include "kernel/describe.hpp"

namespace ladle {

/// What the layouts have in common. They place the children that are switched on and have a rectangle, whenever
/// somebody asks where one of those is. Switched off, a layout leaves them where they are. All components of this file
/// need a Rectangle beside them.
class Layout : public Component, public Arranger, public Sized {
 public:
  /// Left, bottom, right, top.
  const glm::vec4& padding() const { return padding_; }
  glm::vec2 spacing() const { return spacing_; }

  /// At once, also while it is switched off.
  void rebuild() { place(); }
  void afterRead() { Rectangle::changed(); }

 protected:
  DESCRIBED(Layout);
  virtual void place() = 0;
  std::vector<Rectangle*> items() const;
  Rectangle& own() const { return need<Rectangle>(object()); }
  /// The corner is measured from the upper left one of the layout's room.
  static void put(Rectangle& item, glm::vec2 corner, glm::vec2 size);

  glm::vec4 padding_{0, 0, 0, 0};
  glm::vec2 spacing_{0, 0};
  glm::vec2 align_{0, 1};  // where the content stands in the room that is left: shares from the left and the bottom

 private:
  void arrange() final {
    if (isEnabled()) place();
  }
  void attached() final;
  void detached() final;
  void disabled() final;
};

/// How large a row or column makes its items in one direction: as they are, as large as their content, or all alike so
/// that they fill the room. Snug is Content, but texts give way where the line would grow longer than its room.
enum class ItemSize { Own, Content, Share, Snug };
ENUM(ItemSize, Own, Content, Share, Snug)

/// The children side by side: Row from left to right, Column from top to bottom.
class Lineup : public Layout {
 public:
  glm::vec2 contentSize(float width) const override;

 protected:
  explicit Lineup(int axis) : axis_(axis) {}
  DESCRIBED(Lineup);

 private:
  void place() override;
  /// Of all items, when there is so much room for them; endless where it does not matter yet.
  std::vector<glm::vec2> measure(const std::vector<Rectangle*>& items, glm::vec2 room) const;

  int axis_;
  ItemSize widths_ = ItemSize::Own, heights_ = ItemSize::Own;
  bool isReversed_ = false;
};
class Row final : public Lineup {
 public:
  Row() : Lineup(0) {}

 private:
  DESCRIBED(Row);
};
class Column final : public Lineup {
 public:
  Column() : Lineup(1) {}

 private:
  DESCRIBED(Column);
};

/// The children in rows of cells that are all alike, from the upper left.
class Grid final : public Layout {
 public:
  /// A width or height of 0 is chosen so that the columns, or the rows, fill the room.
  void setCell(glm::vec2 size);
  glm::vec2 cell() const { return cell_; }
  /// 0 takes as many as there is room for.
  void setRows(int rows);
  int columns() const { return columns_; }
  int rows() const { return rows_; }

  glm::vec2 contentSize(float width) const override;

 private:
  DESCRIBED(Grid);
  void place() override;
  int columnsIn(float width, int items) const;
  glm::vec2 cellIn(glm::vec2 room, int columns, int rows) const;

  glm::vec2 cell_{100, 100};
  int columns_ = 0, rows_ = 0;
};

/// Changes what a row or column does with this one of its children.
class LayoutItem final : public Component {
 public:
  bool isIgnored() const { return isIgnored_; }
  void setIgnored(bool ignored);
  /// How much it gets of the length that is shared out; with 0, what its content needs.
  float share() const { return share_; }
  void afterRead() { Rectangle::changed(); }

 private:
  DESCRIBED(LayoutItem);
  bool isIgnored_ = false;
  float share_ = 1;
};

/// Makes its rectangle as large as the text or layout beside it needs, in one direction or both.
class Fit final : public Component, public Sizer {
 public:
  void afterRead() { Rectangle::changed(); }

 private:
  DESCRIBED(Fit);
  void attached() override;
  void detached() override;
  glm::vec2 sizeFor(glm::vec2 given) const override;
  bool width_ = false, height_ = false;
};

/// Keeps its rectangle in a shape, width divided by height, whatever room it gets.
class AspectRatio final : public Component, public Sizer {
 public:
  enum class Keeps { Width, Height, Inside, Around };  // the last two fit into the room, or cover it
  friend ENUM(Keeps, Width, Height, Inside, Around);
  float ratio() const { return ratio_; }
  void setRatio(float ratio);
  void afterRead() { Rectangle::changed(); }

 private:
  DESCRIBED(AspectRatio);
  void attached() override;
  void detached() override;
  glm::vec2 sizeFor(glm::vec2 given) const override;
  float ratio_ = 1;
  Keeps keeps_ = Keeps::Inside;
};

}  // namespace ladle
