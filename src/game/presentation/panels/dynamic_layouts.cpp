/*
 * Fits rectangles to the screen and to each other with three independent components.
 * DynamicRectTransform blends between reference rectangles by the screen's height to width, and
 * HorizontalLayoutBaker runs a Row and then switches it off; both act when the screen size differs
 * from the last one they saw. DynamicAligner instead compares its edges with its neighbours' on
 * every update.
 */
#include "game/presentation/panels/dynamic_layouts.hpp"

#include <stdexcept>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/layout.hpp"
#include "engine/ui/rectangle.hpp"

namespace ladle::world::inline ui {

FIELDS(RectValuePair, resolution, referenceTransform)
FIELDS(DynamicRectTransform, references_)
FIELDS(DynamicAligner, leftRectTransform_, upRectTransform_, rightRectTransform_, downRectTransform_)
FIELDS(HorizontalLayoutBaker)

// Between references

void DynamicRectTransform::created() {
  // Both demands are checked once here; FixRectTransform later dereferences the references without
  // a test.
  if (!Rectangle::of(object())) throw std::invalid_argument("RectTransform is required on object");
  for (const RectValuePair& reference : references_)
    if (!reference.referenceTransform) throw std::invalid_argument("Reference transform is required");
}

void DynamicRectTransform::update() {
  // lastResolution_ starts at zero, so the first update already lays out.
  if (std::exchange(lastResolution_, scene().screen()) != scene().screen()) FixRectTransform();
}

std::pair<const RectValuePair*, const RectValuePair*> DynamicRectTransform::GetTwoTargets(float aspectRatio) const {
  const RectValuePair *first = nullptr, *second = nullptr;
  for (const RectValuePair& reference : references_) {
    float ratio = reference.Ratio();
    // A reference of exactly the screen's ratio passes both tests and becomes first and second. Of
    // several with equal ratios, the earliest wins.
    if (ratio <= aspectRatio && (!first || ratio > first->Ratio())) first = &reference;
    if (ratio >= aspectRatio && (!second || ratio < second->Ratio())) second = &reference;
  }
  return {first, second};
}

void DynamicRectTransform::FixRectTransform() {
  float ratio = scene().screen().y / scene().screen().x;
  auto [first, second] = GetTwoTargets(ratio);
  Rectangle* own = Rectangle::of(object());
  if (!own || (!first && !second)) return;
  // Outside the range of the references one side is missing, and the nearest reference is used
  // unblended.
  if (!first) first = second;
  if (!second) second = first;
  float apart = second->Ratio() - first->Ratio();
  // For a 1000 by 1500 screen between references of 1536 by 2048 and 1080 by 1920, this is (1.5 -
  // 1.333) / 0.444 = 0.375. If both are the same reference, the test avoids a division by zero,
  // and any share gives the same result.
  float value = apart < 0.0001f ? 0.5f : (ratio - first->Ratio()) / apart;
  LerpRectTransform(*own, *first->referenceTransform, *second->referenceTransform, value);
}

void DynamicRectTransform::LerpRectTransform(Rectangle& target, const Rectangle& first, const Rectangle& second,
                                             float value) {
  // glm::lerp for quaternions accepts only shares from 0 to 1.
  float t = glm::clamp(value, 0.f, 1.f);
  auto blend = [&](auto get) { return glm::mix((first.*get)(), (second.*get)(), t); };
  target.setPivot(blend(&Rectangle::pivot));
  target.setAnchors(blend(&Rectangle::anchorMin), blend(&Rectangle::anchorMax));
  target.setOffsets(blend(&Rectangle::offsetMin), blend(&Rectangle::offsetMax));
  glm::quat from = first.object().localRotation(), to = second.object().localRotation();
  // A quaternion and its negative are the same rotation, so the sign is chosen for the shorter
  // way. Blending linearly shortens the result, hence the normalize.
  target.object().setLocalRotation(glm::normalize(glm::lerp(from, glm::dot(from, to) < 0 ? -to : to, t)));
  target.object().setLocalScale(glm::mix(first.object().localScale(), second.object().localScale(), t));
}

// Between neighbours

void DynamicAligner::update() {
  Rectangle* own = Rectangle::of(object());
  if (!own || !own->above()) return;
  const Object& parent = own->above()->object();
  auto cornerOf = [&parent](const Rectangle& other, glm::vec2 share) {
    Rect room = other.rect();
    // Goes by way of the screen because a neighbour may have another parent; in the parent's space
    // the differences can be added to the offsets.
    return Canvas::toLocal(parent, Canvas::toScreen(other.object(), room.corner + room.size * share));
  };
  glm::vec2 low = cornerOf(*own, {0, 0}), high = cornerOf(*own, {1, 1}), toLow{0}, toHigh{0};
  // With the left neighbour's right edge at 120 and the own left edge at 100, the lower offset
  // grows by 20. Sides without a neighbour keep 0.
  if (leftRectTransform_) toLow.x = cornerOf(*leftRectTransform_, {1, 1}).x - low.x;
  if (downRectTransform_) toLow.y = cornerOf(*downRectTransform_, {1, 1}).y - low.y;
  if (rightRectTransform_) toHigh.x = cornerOf(*rightRectTransform_, {0, 0}).x - high.x;
  if (upRectTransform_) toHigh.y = cornerOf(*upRectTransform_, {0, 0}).y - high.y;
  // Small rounding differences are ignored, or the offsets would be set again on every update.
  if (glm::length(toLow) + glm::length(toHigh) > 0.01f)
    own->setOffsets(own->offsetMin() + toLow, own->offsetMax() + toHigh);
}

// A row, once

void HorizontalLayoutBaker::update() {
  if (std::exchange(lastResolution_, scene().screen()) != scene().screen()) FixComponent();
}

void HorizontalLayoutBaker::FixComponent() {
  auto* row = object().get<Row>();
  if (!row) return;
  // The Row must place its children before it is switched off. It stays off afterwards, and a new
  // screen size calls rebuild on it again.
  row->rebuild();
  row->setEnabled(false);
}

}  // namespace ladle::world::inline ui
