/*
 * Inspects the interface as it stands now and describes each fault in a line. An Inspection first
 * collects the objects of all canvases in painting order, each with its area on the screen, what
 * masks leave open, its scroller and whether it takes touches. It then checks texts, pictures and
 * touch areas against this, comparing each touch area with those painted before it. Areas are in
 * canvas units, while the hit tests work in pixels, so unit_ converts between them.
 */
#include "app/driver/screen_faults.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "app/driver/keys.hpp"
#include "app/host/host.hpp"
#include "engine/paint/painter.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "engine/ui/scroller.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace {

// In the units of a canvas on the screen.
constexpr float smallestTouch = 96;
constexpr float slack = 1;  // what rounding may do

// Allows each edge to stick out by the slack: an outer range of 0 to 100 still holds an inner one
// of -0.8 to 100.9.
bool holds(const Rect& outer, const Rect& inner) {
  return glm::all(glm::lessThanEqual(outer.corner - slack, inner.corner)) &&
         glm::all(glm::lessThanEqual(inner.end(), outer.end() + slack));
}

std::string sizeText(glm::vec2 size) {
  return toText(std::lround(size.x)) + " x " + toText(std::lround(size.y));
}

/// Whether "{0}" or "{name}" stands in it.
bool hasEmptyPlace(std::string_view text) {
  for (auto open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
    auto name = text.substr(open + 1);
    // At least one letter, digit or underscore must stand between the braces, and nothing else:
    // "{0}" counts, "{}" and "{a b}" do not. The unsigned char matters, since isalnum is undefined
    // for the negative values that bytes of UTF-8 may have as char.
    auto end = std::ranges::find_if_not(name, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    if (end != name.begin() && end != name.end() && *end == '}') return true;
  }
  return false;
}

template <class T>
T* active(const Object& object) {
  for (auto& component : object.components())
    if (auto* found = dynamic_cast<T*>(component.get()); found && component->isActive()) return found;
  return nullptr;
}

/// An object of the interface, with what it has from those above it.
struct Shown {
  Object* object;
  const Canvas* canvas;
  // The window starts from -1e6 to 1e6 on both axes, which stands for no mask at all.
  Rect area{}, window{glm::vec2(-1e6f), glm::vec2(2e6f)};  // its own, and what masks leave open
  const Scroller* scroller = nullptr;
  bool takesTouches = true;

  Rect seen() const { return area.common(window); }
  /// A sign in the world goes where the camera takes it.
  bool isInWorld() const { return canvas->root().space() == Canvas::Space::World; }
};

class Inspection {
 public:
  explicit Inspection(Host& host)
      : host_(host),
        unit_(Canvas::scaleOn(host.stage().screen())),
        screen_{{0, 0}, host.stage().screen() / unit_},
        icons_(host.icons().names()),
        painter_(host.atlas(), host.icons()) {
    painter_.begin(screen_.size);
  }

  // Good for one call: the faults are moved out at the end, and the lists are not emptied at the
  // start.
  std::vector<std::string> run() {
    for (Canvas* canvas : host_.interface().canvases()) collect({&canvas->object(), canvas});
    std::vector<Shown> touchAreas;
    for (const Shown& one : shown_) {
      if (auto* label = active<Label>(*one.object)) checkText(one, *label);
      if (auto* image = active<ImageView>(*one.object)) checkImage(one, *image);
      if (!one.takesTouches || one.isInWorld() || !active<Pressable>(*one.object)) continue;
      checkTouchArea(one);
      // touchAreas holds only what was painted earlier, so each pair is compared once and `one` is
      // always the upper.
      for (const Shown& lower : touchAreas) checkOverlap(lower, one);
      touchAreas.push_back(one);
    }
    for (const Object* object : inLists_)
      if (isBeyondScrolling(host_, *object)) report(*object, "no scrolling brings the touch area into view");
    for (Object* object : shownObjects(host_))
      if (object->tag() == "Placeholder") report(*object, "a placeholder stands in for it");
    return std::move(faults_);
  }

 private:
  /// In the order of painting.
  void collect(Shown one) {
    const Object& object = *one.object;
    if (!object.isActive() || object.isEnding() || object.localScale().x == 0) return;
    if (auto* group = active<CanvasGroup>(object)) {
      if (group->alpha() <= 0) return;
      // Once a group lets touches through, nothing below it can turn this on again.
      one.takesTouches &= group->blocksTouches();
    }
    if (const Rectangle* rectangle = Rectangle::of(object)) {
      one.area = onScreen(object, rectangle->rect());
      if (isBlocker(one)) {
        // Everything collected so far lies beneath the blocker, out of the player's reach, so it
        // is forgotten. What is collected afterwards lies above and still counts.
        shown_.clear();
        inLists_.clear();
      } else if (!one.area.inset(-slack).common(one.window).isEmpty()) {
        shown_.push_back(one);
      }
      if (one.scroller && one.takesTouches && !one.isInWorld() && active<Pressable>(object))
        inLists_.push_back(&object);
      // Narrowed only after the object itself was recorded, since its mask cuts its children.
      // Nested masks leave open only what they have in common.
      if (auto* mask = active<Mask>(object)) one.window = one.window.common(onScreen(object, mask->area(*rectangle)));
    }
    if (auto* scroller = active<Scroller>(object)) one.scroller = scroller;
    for (auto& child : object.children()) {
      one.object = child.get();
      if (!active<Canvas>(*child)) collect(one);  // a canvas has its own turn
    }
  }

  Rect onScreen(const Object& object, const Rect& local) const {
    // Boxes in all four corners, since the object may be turned: a square of 100 turned by 45
    // degrees takes about 141 x 141.
    glm::vec2 low(1e9f), high(-1e9f);
    for (glm::vec2 share : {glm::vec2(0, 0), glm::vec2(1, 0), glm::vec2(0, 1), glm::vec2(1, 1)}) {
      glm::vec2 corner = Canvas::toScreen(object, local.corner + local.size * share) / unit_;
      low = glm::min(low, corner);
      high = glm::max(high, corner);
    }
    return {low, high - low};
  }

  bool isBlocker(const Shown& one) const {
    // A blocker takes touches, fills the screen with its visible part and is found by a hit test
    // in the middle. A label never counts as one, however large it is.
    if (!one.takesTouches || !holds(one.seen(), screen_) || active<Label>(*one.object)) return false;
    auto hits = host_.interface().hits(screen_.middle() * unit_);
    return std::ranges::find(hits, one.object) != hits.end();
  }

  // Only the part that masks leave open can run out. Objects in the world and those under a
  // scroller are exempt, as the camera or scrolling moves them.
  bool leavesScreen(const Shown& one, const Rect& part) const {
    Rect seen = part.common(one.window);
    return !one.isInWorld() && !one.scroller && !seen.isEmpty() && !holds(screen_, seen);
  }

  void checkText(const Shown& one, const Label& label) {
    const TextLayout& layout = label.shownLayout();
    const std::string text = label.shownText(), quoted = "the text \"" + text + "\" ";
    for (const std::string& icon : layout.icons()) checkIcon(one, icon);
    // A missing or cut text ends the check at once, so that its other measures add no further
    // lines for the same cause.
    if (label.isTextMissing()) return report(*one.object, quoted + "is missing");
    if (label.isSample()) report(*one.object, quoted + "is its prefab's sample");
    if (hasEmptyPlace(text)) report(*one.object, quoted + "has a place that nobody filled");
    if (label.isCut()) return report(*one.object, quoted + "is cut");
    if (layout.size().y > layout.room().y + slack)
      report(*one.object, quoted + "needs " + sizeText(layout.size()) + " and has " + sizeText(layout.room()));
    glm::vec2 corner = Rectangle::of(*one.object)->rect().corner;
    for (const TextLayout::Line& line : layout.lines()) {
      // Measures the letters, not the label's rectangle, which may be larger: from the baseline up
      // by half the font size, so 20 high at size 40.
      Rect letters{corner + glm::vec2(line.left, line.baseline), {line.width, layout.fontSize() / 2}};
      // What stands all outside waits for its turn.
      Rect area = onScreen(*one.object, letters);
      if (leavesScreen(one, area) && !area.common(screen_).isEmpty())
        return report(*one.object, quoted + "runs out of the screen");
    }
  }

  void checkImage(const Shown& one, ImageView& image) {
    if (image.icon().empty()) image.paint(painter_, Rectangle::of(*one.object)->rect());  // looks for its picture
    if (image.icon() == "Missing")
      report(*one.object, "its picture is missing");
    else if (!image.icon().empty())
      checkIcon(one, image.icon());
  }

  void checkIcon(const Shown& one, const std::string& name) {
    // A name that is a number is an index into the icons: with 50 of them "49" is found and "50"
    // is missing.
    auto number = fromText<std::size_t>(name);
    if (number ? *number >= icons_.size() : std::ranges::find(icons_, name) == icons_.end())
      report(*one.object, "the icon \"" + name + "\" is missing");
  }

  void checkTouchArea(const Shown& one) {
    // The limit is 95.5, in step with the rounding of sizeText: 95.6 passes and would read as 96,
    // while 95.4 is reported as 95.
    if (std::min(one.area.size.x, one.area.size.y) < smallestTouch - slack / 2)
      report(*one.object, "the touch area is " + sizeText(one.area.size) + ", under " + toText(int(smallestTouch)));
    if (leavesScreen(one, one.area)) report(*one.object, "the touch area lies outside the screen");
  }

  void checkOverlap(const Shown& lower, const Shown& upper) {
    Rect common = lower.seen().common(upper.seen());
    if (common.inset(slack).isEmpty()) return;
    // Meant so: a button of a card, a layer above another, a list that passes beneath a button.
    bool liesOnIt = holds(lower.area, upper.area) && !holds(upper.area, lower.area);
    if (liesOnIt || upper.object->isWithin(*lower.object)) return;
    if (lower.canvas->order() != upper.canvas->order() || lower.scroller != upper.scroller) return;
    if (!isPanelBetween(lower, upper, common.middle()))
      report(*upper.object, "the touch area overlaps that of " + lower.object->path());
  }

  // Goes through the hits at the point in their order, passing over those of the upper object. If
  // the lower one comes next, nothing parts them; if anything else does, or nothing is left, the
  // overlap is no fault.
  bool isPanelBetween(const Shown& lower, const Shown& upper, glm::vec2 point) const {
    for (const Object* hit : host_.interface().hits(point * unit_)) {
      if (hit->isWithin(*lower.object)) return false;
      if (!hit->isWithin(*upper.object)) return true;
    }
    return true;
  }

  void report(const Object& object, const std::string& what) {
    std::string line = object.path() + ": " + what;
    // Objects may share a path, as rows of a list do, so the same line is kept once.
    if (std::ranges::find(faults_, line) == faults_.end()) faults_.push_back(std::move(line));
  }

  Host& host_;
  // Must stay declared before screen_, whose initializer divides by it: 540 x 960 pixels at a
  // scale of 0.5 make a screen_ of 1080 x 1920.
  float unit_;  // pixels
  Rect screen_;
  std::vector<std::string> icons_;
  Painter painter_;
  std::vector<Shown> shown_;
  std::vector<const Object*> inLists_;  // touch areas, also those that are scrolled away
  std::vector<std::string> faults_;
};

}  // namespace

std::vector<std::string> screenFaults(Host& host) {
  return Inspection(host).run();
}

}  // namespace ladle
