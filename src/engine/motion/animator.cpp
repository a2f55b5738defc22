/*
 * Plays a controller's states over time and poses an object's parts from them. `advance` moves the
 * clocks, fires events and takes transitions, but only marks the pose as stale; `settle` later
 * builds it anew from each part's rest, with the state being left, the present one and the layers
 * on top. `quietUntil_` is the time in the clip before which no transition needs testing, and a
 * changed parameter or state sets it back. Methods called by events may change the state or
 * controller, so that is checked again after them.
 */
#include "engine/motion/animator.hpp"

#include <algorithm>
#include <cmath>
#include <set>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/content/content.hpp"
#include "engine/scene/call.hpp"
#include "engine/scene/phase_list.hpp"
#include "engine/scene/scene.hpp"
#include "kernel/console.hpp"

namespace ladle {

using Animators = PhaseList<Animator, Phase::Animation>;

namespace {
/// What the console was told of in a scene.
struct MissingMethods {
  explicit MissingMethods(Scene&) {}
  std::set<std::string> names;
};
}  // namespace

FIELDS(Animator, (address_, "controller"), speed_)

Animator::~Animator() {
  unbind();
}

void Animator::created() {
  if (!controller_ && !address_.empty()) setController(scene().content().get<AnimatorController>(address_));
}

void Animator::setController(std::shared_ptr<const AnimatorController> controller) {
  // Puts the parts back to rest before another controller binds its own.
  unbind();
  controller_ = std::move(controller);
  // These hold the addresses of events in the old controller's clips.
  calls_.clear();
  values_.clear();
  layers_.assign(controller_ ? controller_->layers.size() : 0, {});
  if (controller_)
    for (auto& parameter : controller_->parameters) values_.push_back(parameter.value);
  if (isActive()) enabled();
}

void Animator::enabled() {
  scene().part<Animators>().add(*this);
  state_ = 0;
  last_ = -1;
  time_ = 0;
  quietUntil_ = atOnce;
  // `unbind` empties the parts, so this binds once for each controller, not each time it is
  // enabled.
  if (controller_ && parts_.empty()) bind();
  isStale_ = true;
}

void Animator::disabled() {
  scene().part<Animators>().remove(*this);
}

void Animator::set(std::string_view name, float value) {
  if (!controller_) created();  // hooks above it come before its own
  // Only a value that really changes can make a transition due, so setting the same one again
  // costs no new tests.
  for (std::size_t i = 0; i < values_.size(); ++i)
    if (controller_->parameters[i].name == name && std::exchange(values_[i], value) != value) quietUntil_ = atOnce;
}

float Animator::value(std::string_view name) const {
  for (std::size_t i = 0; i < values_.size(); ++i)
    if (controller_->parameters[i].name == name) return values_[i];
  return 0;
}

std::string_view Animator::stateName() const {
  return controller_ && !controller_->states.empty() ? controller_->states[state_].name : std::string_view();
}

float Animator::progress() const {
  if (!controller_ || controller_->prepared.empty()) return 0;
  const Clip* clip = controller_->prepared[state_].clip;
  // Goes on beyond 1 when a clip loops: 2.5 seconds of a clip of 2 are 1.25. A state without a
  // clip, or with one of no length, counts as finished.
  return clip && clip->length > 0 ? time_ / clip->length : 1;
}

// Cuts to the state without a fade and starts it over, even if it is already playing. An unknown
// name changes nothing.
void Animator::play(std::string_view name) {
  if (!controller_) return;
  for (std::size_t i = 0; i < controller_->states.size(); ++i) {
    if (controller_->states[i].name != name) continue;
    state_ = int(i);
    time_ = 0;
    quietUntil_ = atOnce;
    last_ = -1;
    isStale_ = true;
  }
}

void Animator::setLayerWeight(int layer, float weight) {
  if (layer < 1 || layer > int(layers_.size())) return;
  Layer& one = layers_[layer - 1];
  // A layer that was silent starts its clip from the beginning.
  if (one.weight == 0) one.time = 0;
  one.weight = std::clamp(weight, 0.f, 1.f);
  isStale_ = true;
}

// Time

void Animator::advance(double seconds) {
  float delta = float(seconds);
  if (!controller_ || controller_->prepared.empty()) return;
  const AnimatorController* controller = controller_.get();
  for (Layer& layer : layers_) {
    layer.time += delta * speed_;
    isStale_ |= layer.weight > 0;
  }
  const auto& now = controller->prepared[state_];
  // A time of 0 means that the state was just entered. An offset of 0.25 begins a clip of 2
  // seconds at 0.5.
  if (time_ == 0 && now.offsetParameter >= 0 && now.clip) time_ = values_[now.offsetParameter] * now.clip->length;
  float speed = speed_ * controller_->states[state_].speed;
  if (now.speedParameter >= 0) speed *= values_[now.speedParameter];
  if (speed != 0) {
    float from = time_;
    time_ += delta * speed;
    isStale_ = true;
    int state = state_;
    if (now.clip && !now.clip->events.empty()) fireEvents(from, time_);
    // `now` and `speed` belong to a state that is no longer playing, or to a controller that may
    // be gone.
    if (!isActive() || controller != controller_.get() || state != state_) return;  // an event changed it
  }
  // The state being left runs on, and the fade counts, in plain seconds, whatever the speed.
  if (last_ >= 0) {
    lastTime_ += delta;
    faded_ += delta;
    isStale_ = true;
    if (faded_ >= fade_) last_ = -1;
  }
  if (time_ >= quietUntil_) takeDueStep();
}

void Animator::takeDueStep() {
  const auto& now = controller_->prepared[state_];
  // Stays so unless a step below still waits for its share of the clip. A step that fails only by
  // its tests needs no time set, since `set` starts the testing again.
  quietUntil_ = never;
  for (auto& step : now.steps) {
    // The first due step wins, so the order in `steps` is their precedence.
    if (isDue(step)) return follow(step);
    // The earliest of the shares still to come: half of a clip of 2 seconds is tested from 0.999
    // on.
    if (step.after > 0 && now.clip && progress() < step.after)  // a little early, whichever way it is rounded
      quietUntil_ = std::min(quietUntil_, step.after * now.clip->length * 0.999f);
  }
}

bool Animator::isDue(const AnimatorController::Step& step) const {
  if (step.after >= 0 && progress() < step.after) return false;
  // With neither a share nor a test it would be due at once, so it is never taken.
  if (step.after < 0 && step.tests.empty()) return false;
  for (auto& test : step.tests) {
    float value = values_[test.parameter];
    using Is = AnimatorCondition::Is;
    bool holds = test.is == Is::Set     ? value != 0
                 : test.is == Is::Unset ? value == 0
                 : test.is == Is::Above ? value > test.value
                 : test.is == Is::Below ? value < test.value
                                        : value == test.value;
    if (!holds) return false;
  }
  return true;
}

void Animator::follow(const AnimatorController::Step& step) {
  for (auto& test : step.tests)
    if (controller_->parameters[test.parameter].kind == AnimatorParameter::Kind::Trigger) values_[test.parameter] = 0;
  // The state left is kept for blending only if there is a fade; otherwise the new one stands
  // alone.
  last_ = step.fade > 0 ? state_ : -1;
  lastTime_ = time_;
  fade_ = step.fade;
  faded_ = 0;
  state_ = step.to;
  time_ = 0;
  quietUntil_ = atOnce;
  isStale_ = true;
}

void Animator::fireEvents(float from, float to) {
  // A method called below may set another controller, and `clip` lies within this one.
  auto keep = controller_;
  const Clip& clip = *keep->prepared[state_].clip;
  int state = state_;
  // A round at a time, so that none is lost when a frame is longer than the clip.
  float round = clip.isLooping && clip.length > 0 ? std::floor(from / clip.length) * clip.length : 0;
  // With a clip of 2 seconds, a frame from 3.5 to 4.5 starts at round 2. An event at 0.25 is
  // passed over at 2.25 and fires at 4.25.
  for (; round <= to; round += clip.length) {
    for (auto& event : clip.events) {
      float time = round + event.time;
      // The start counts and the end doesn't, so an event on the border of two frames fires once.
      // When time runs backwards nothing fires.
      if (time < from || time >= to) continue;
      call(event);
      clipEvents_(event);
      if (!isActive() || state != state_ || keep != controller_) return;
    }
    if (!clip.isLooping || clip.length <= 0) return;
  }
}

void Animator::call(const ClipEvent& event) {
  if (event.call.empty()) return;
  auto known = std::find_if(calls_.begin(), calls_.end(), [&](auto& call) { return call.event == &event; });
  if (known == calls_.end()) known = calls_.insert(known, {&event, {}, {}});
  auto& components = object().components();
  // After a search in vain, the next one waits until the number of components has changed.
  if (!known->component && known->searched != components.size()) {
    ComponentMethod found = findMethodOn(object(), event.call);
    known->component = found.component;
    known->method = found.method;
    known->searched = found ? 0 : components.size();
  }
  if (!known->component) {
    // A listener may know what to do with it.
    if (clipEvents_.isEmpty() && scene().part<MissingMethods>().names.insert(event.call).second)
      console::warn("no component of \"" + object().path() + "\" has the method \"" + event.call +
                    "\" that its animation calls");
    return;
  }
  try {
    // A copy, because the method may set another controller and so clear `calls_` while it runs.
    BoundMethod method = known->method;
    method(event.with.empty() ? Value() : Value(event.with));
  } catch (...) {
    console::report(std::current_exception(), "calling \"" + event.call + "\" on \"" + object().path() + "\"");
  }
}

// Pose

void Animator::bind() {
  // Tracks that move the same object share one part, so its rest is taken once, before anything is
  // posed. A missing object gives -1, which `pose` skips.
  auto partOf = [this](const std::string& path) {
    Object* object = this->object().find(path);
    if (!object) {
      console::warn("\"" + this->object().path() + "\" has no part \"" + path + "\" to animate");
      return -1;
    }
    for (std::size_t i = 0; i < parts_.size(); ++i)
      if (parts_[i].object == object) return int(i);
    Pose rest = object->localPose();
    parts_.push_back({object, rest, object->setPlacement(this)});
    return int(parts_.size()) - 1;
  };
  trackParts_.clear();
  for (auto& state : controller_->prepared) {
    // Added even for a state without a clip, to keep `trackParts_` in step with `prepared`.
    auto& parts = trackParts_.emplace_back();
    if (!state.clip) continue;
    for (auto& track : state.clip->tracks) parts.push_back(partOf(track.part));
  }
}

void Animator::unbind() {
  for (Part& part : parts_) {
    if (!part.object) continue;
    takeBack(*part.object, *this, part.beneath);
    part.object->setLocalPose(part.rest);
  }
  parts_.clear();
}

Placement*& Animator::beneath(const Object& object) {
  isStale_ = true;  // whoever asks may change it
  // The object must be one of the bound parts, as the search result isn't checked.
  return std::ranges::find_if(parts_, [&](const Part& part) { return part.object == &object; })->beneath;
}

void Animator::settle(Object&) {
  // The first part that asks has all of them posed; the others find the work done.
  if (!std::exchange(isStale_, false)) return;
  for (Part& part : parts_) {
    if (!part.object) continue;
    // Poses are added to what stands there, so without this they would pile up from frame to
    // frame.
    part.object->setLocalPose(part.rest);
    if (!part.beneath) continue;
    // Set aside, or a part that is moved here would be posed at once, and that pose taken for its rest.
    Placement* own = part.object->setPlacement(nullptr);
    part.beneath->settle(*part.object);
    part.rest = part.object->localPose();
    part.object->setPlacement(own);
  }
  // After 0.03 of a fade of 0.12 seconds, the new state counts for 0.25 and the one being left for
  // 0.75.
  float weight = last_ >= 0 && fade_ > 0 ? std::min(faded_ / fade_, 1.f) : 1;
  if (last_ >= 0) pose(last_, lastTime_, 1 - weight);
  pose(state_, time_, weight);
  for (std::size_t i = 0; i < layers_.size(); ++i)
    if (layers_[i].weight > 0) overlay(int(controller_->states.size() + i), layers_[i]);
}

/// Takes back so much of what was posed before, each part once, and poses the layer's clip in its place.
void Animator::overlay(int state, const Layer& layer) {
  for (std::size_t i = 0; i < parts_.size(); ++i) {
    Part& part = parts_[i];
    if (!part.object || std::ranges::count(trackParts_[state], int(i)) == 0) continue;
    Pose now = part.object->localPose();
    // At a weight of 0.5, a part moved by 2 from its rest goes back to 1, and half of the layer's
    // movement is added to that.
    part.object->setLocalPose({glm::mix(now.position, part.rest.position, layer.weight),
                               glm::slerp(now.rotation, part.rest.rotation, layer.weight),
                               glm::mix(now.scale, part.rest.scale, layer.weight)});
  }
  pose(state, layer.time, layer.weight);
}

void Animator::moved(Object& object, const glm::vec3& position) {
  for (Part& part : parts_) {
    if (part.object != &object) continue;
    // The new position becomes the rest, so the clip goes on moving the part round its new place.
    part.rest.position = position;
    if (part.beneath) part.beneath->moved(object, position);
  }
  isStale_ = true;
}

void Animator::pose(int state, float time, float weight) {
  const Clip* clip = controller_->prepared[state].clip;
  if (!clip) return;
  // Only for loops; past the end of others `at` holds the last key.
  if (clip->isLooping && clip->length > 0) time = std::fmod(time, clip->length);
  for (std::size_t i = 0; i < clip->tracks.size(); ++i) {
    const ClipTrack& track = clip->tracks[i];
    int index = trackParts_[state][i];
    Object* part = index >= 0 ? parts_[index].object.get() : nullptr;
    if (!part) continue;
    glm::vec3 value = track.at(time);
    Pose pose = part->localPose();
    // A weight scales the change and not the whole pose: positions and angles shrink towards 0,
    // scales towards 1, so a scale of 2 at 0.25 multiplies by 1.25. Rotations turn about the
    // part's own axes.
    if (track.moves == ClipTrack::Moves::Position)
      pose.position += value * weight;
    else if (track.moves == ClipTrack::Moves::Rotation)
      pose.rotation = pose.rotation * fromEuler(value * weight);
    else
      pose.scale *= glm::mix(glm::vec3(1), value, weight);
    part->setLocalPose(pose);
  }
}

}  // namespace ladle
