/*
 * Works out the size and place of rectangles from their anchors, pivot, size delta and the room of
 * their parent, and only when asked. size() first lets the parent's arranger run, then goes up
 * through the parents as far as the anchors need it, and keeps the result until the change counter
 * or the scene's tree version moves on. settle() writes the resulting position into the object,
 * and moved() turns a position set there back into an anchored one.
 */
#include "engine/ui/rectangle.hpp"

#include <utility>

#include <glm/glm.hpp>

#include "engine/motion/placement_overlay.hpp"
#include "engine/scene/scene.hpp"
#include "kernel/while.hpp"

namespace ladle {
namespace {
// Starts at 1 because a fresh Moment holds 0, so a new rectangle does not pass for worked out.
unsigned changes = 1;  // in all interfaces of the program; only compared
}

FIELDS(Rectangle, anchorMin_, anchorMax_, pivot_, position_, (sizeDelta_, "size"), anchor_, insets_)

void Rectangle::changed() {
  ++changes;
}
Rectangle::Moment Rectangle::now() const {
  return {changes, scene().treeVersion()};
}

void Rectangle::afterRead() {
  // The anchor goes first: stretch() replaces the anchors but computes the position with the pivot
  // set here.
  if (anchor_) anchorMin_ = anchorMax_ = pivot_ = *anchor_;
  if (insets_) stretch({insets_->x, insets_->y}, {insets_->z, insets_->w});
  anchor_.reset();
  insets_.reset();
  changed();
}

Rectangle* Rectangle::of(const Object& object) {
  return object.get<Rectangle>();
}

void Rectangle::attached() {
  placeAtBottom(object(), *this);
  // A layout or sizer attached earlier found no rectangle to register with, so it is looked up
  // now.
  arranger_ = object().get<Arranger>();
  sizer_ = object().get<Sizer>();
  changed();
}

void Rectangle::detached() {
  takeBack(object(), *this);
  changed();
}

Rectangle* Rectangle::above() const {
  Object* parent = object().parent();
  return parent ? of(*parent) : nullptr;
}

// What can be set

void Rectangle::setAnchors(glm::vec2 min, glm::vec2 max) {
  if (min == anchorMin_ && max == anchorMax_) return;
  anchorMin_ = min;
  anchorMax_ = max;
  changed();
}
void Rectangle::setPivot(glm::vec2 pivot) {
  if (pivot == pivot_) return;
  pivot_ = pivot;
  changed();
}
void Rectangle::setAnchoredPosition(glm::vec2 position) {
  // No changed() here, since no size depends on the position.
  position_ = position;
}
void Rectangle::setSizeDelta(glm::vec2 size) {
  if (size == sizeDelta_) return;
  sizeDelta_ = size;
  changed();
}

void Rectangle::setSize(glm::vec2 size) {
  // In a parent 400 wide, anchors at 0 and 0.5 lie 200 apart, so a size of 250 needs a delta of
  // 50.
  glm::vec2 between = above() ? above()->size() * (anchorMax_ - anchorMin_) : glm::vec2(0);
  setSizeDelta(size - between);
}

glm::vec2 Rectangle::offsetMin() const {
  return position_ - sizeDelta_ * pivot_;
}
glm::vec2 Rectangle::offsetMax() const {
  return position_ + sizeDelta_ * (1.f - pivot_);
}
void Rectangle::setOffsets(glm::vec2 min, glm::vec2 max) {
  // The size must be set first, because the position is computed from the new delta.
  setSizeDelta(max - min);
  setAnchoredPosition(min + sizeDelta_ * pivot_);
}

void Rectangle::stretch(glm::vec2 leftBottom, glm::vec2 rightTop) {
  setAnchors({0, 0}, {1, 1});
  setOffsets(leftBottom, -rightTop);
}

void Rectangle::setArranger(Arranger* arranger) {
  arranger_ = arranger;
  changed();
}
void Rectangle::setSizer(const Sizer* sizer) {
  sizer_ = sizer;
  changed();
}

// What follows

void Rectangle::arrangeAbove() const {
  Rectangle* parent = above();
  // The flag stops a second run when the arranger itself asks for the size of a child.
  if (!parent || !parent->arranger_ || parent->arrangedAt_ == now() || parent->isArranging_) return;
  While arranging(parent->isArranging_);
  parent->arranger_->arrange();
  // Taken after arranging, because the arranger's own setters count as changes; an earlier moment
  // would be outdated at once.
  parent->arrangedAt_ = now();
}

glm::vec2 Rectangle::ownSize() const {
  glm::vec2 size = glm::abs(sizeDelta_);
  return sizer_ ? sizer_->sizeFor(size) : size;
}

glm::vec2 Rectangle::size() const {
  arrangeAbove();
  // Looked at only after arrangeAbove(), which may have given this rectangle another delta.
  if (sizedAt_ == now()) return size_;
  glm::vec2 size = sizeDelta_;
  if (Rectangle* parent = above(); parent && anchorMin_ != anchorMax_)
    size += parent->size() * (anchorMax_ - anchorMin_);
  // Anchors at 0.75 and 0.25 in a parent 300 wide give -150, which becomes 150.
  size_ = glm::abs(size);
  if (sizer_) size_ = sizer_->sizeFor(size_);
  sizedAt_ = now();
  return size_;
}

Rect Rectangle::rect() const {
  glm::vec2 size = this->size();
  return {-size * pivot_, size};
}

/// Where the pivot lies when the anchored position is 0, in the parent's space.
glm::vec2 Rectangle::anchorPoint() const {
  Rectangle* parent = above();
  if (!parent) return {0, 0};
  Rect room = parent->rect();
  // The pivot picks the point between the two anchors: at 0.5 with anchors 0 and 1 it is the
  // middle of the parent.
  return room.corner + room.size * (anchorMin_ + (anchorMax_ - anchorMin_) * pivot_);
}

void Rectangle::settle(Object& object) {
  // The arranger may set position_, so it has to run before that is read.
  arrangeAbove();
  glm::vec3 now = object.localPosition();
  glm::vec3 place(anchorPoint() + position_, now.z);
  if (place != now) object.setLocalPosition(place);
}

void Rectangle::moved(Object&, const glm::vec3& position) {
  setAnchoredPosition(glm::vec2(position) - anchorPoint());
}

Rect Rectangle::rectIn(const Object& canvas) const {
  Rect own = rect();
  glm::mat4 toCanvas = glm::inverse(canvas.matrix()) * object().matrix();
  glm::vec2 low(1e30f), high(-1e30f);
  // The two bits of i choose right or left and top or bottom. All four corners are needed, as
  // under rotation any of them may be the outermost.
  for (int i = 0; i < 4; ++i) {
    glm::vec2 corner(i & 1 ? own.end().x : own.corner.x, i & 2 ? own.end().y : own.corner.y);
    glm::vec2 there(toCanvas * glm::vec4(corner, 0, 1));
    low = glm::min(low, there);
    high = glm::max(high, there);
  }
  return {low, high - low};
}

}  // namespace ladle
