/*
 * Describes clips and controllers as data, reads a track's value at a time, and turns a
 * controller's names into indices. `prepare` belongs after loading and before playing. It leaves
 * pointers into `clips` in `prepared`, so the clips must stay where they are from then on.
 */
#include "engine/motion/animation.hpp"

#include <algorithm>

#include <glm/common.hpp>

#include "engine/motion/ease.hpp"

namespace ladle {

FIELDS(ClipTrack::Key, time, value)
FIELDS(ClipTrack, part, moves, (isSmooth, "smooth"), keys)
FIELDS(ClipEvent, time, call, with)
FIELDS(Clip, length, (isLooping, "loop"), tracks, events)
FIELDS(AnimatorCondition, parameter, is, value)
FIELDS(AnimatorTransition, to, when, after, fade)
FIELDS(AnimatorState, name, clip, speed, speedParameter, offsetParameter, next)
FIELDS(AnimatorParameter, name, kind, value)
FIELDS(AnimatorController, parameters, states, fromAny, clips, layers)

glm::vec3 ClipTrack::at(float time) const {
  // What changes nothing: scales are multiplied, the rest is added.
  if (keys.empty()) return moves == Moves::Scale ? glm::vec3(1) : glm::vec3(0);
  if (time <= keys.front().time) return keys.front().value;
  for (std::size_t i = 1; i < keys.size(); ++i) {
    const Key &a = keys[i - 1], &b = keys[i];
    // Keys must be in order of time; `prepare` sorts only events. The first key later than `time`
    // ends the search, so the divisor below is above 0. Between keys at 1 and 3, a time of 1.5
    // gives 0.25.
    if (time >= b.time) continue;
    float t = (time - a.time) / (b.time - a.time);
    return glm::mix(a.value, b.value, isSmooth ? ease(Ease::InOutSine, t) : t);
  }
  return keys.back().value;
}

std::vector<std::string> AnimatorController::prepare() {
  std::vector<std::string> problems;
  auto indexOf = [&](auto& list, const std::string& name, const char* kind) {
    for (std::size_t i = 0; i < list.size(); ++i)
      if (list[i].name == name) return int(i);
    problems.push_back("there is no " + std::string(kind) + " \"" + name + "\"");
    return -1;
  };
  auto toStep = [&](const AnimatorTransition& transition) {
    Step step{indexOf(states, transition.to, "state"), transition.after, transition.fade, {}};
    for (auto& condition : transition.when)
      step.tests.push_back({indexOf(parameters, condition.parameter, "parameter"), condition.is, condition.value});
    // A test of an unknown parameter is dropped and the others still count, so the animator can
    // index its values unchecked.
    std::erase_if(step.tests, [](auto& test) { return test.parameter < 0; });
    return step;
  };
  auto clipCalled = [&](const std::string& name) -> const Clip* {
    for (auto& one : clips)
      if (one.first == name) return &one.second;
    if (!name.empty()) problems.push_back("there is no clip \"" + name + "\"");
    return nullptr;
  };
  // Stable, so events of the same moment keep their written order.
  for (auto& [name, clip] : clips)
    std::stable_sort(clip.events.begin(), clip.events.end(), [](auto& a, auto& b) { return a.time < b.time; });

  prepared.clear();
  for (AnimatorState& state : states) {
    Prepared& ready = prepared.emplace_back();
    ready.clip = clipCalled(state.clip);
    if (!state.speedParameter.empty()) ready.speedParameter = indexOf(parameters, state.speedParameter, "parameter");
    if (!state.offsetParameter.empty()) ready.offsetParameter = indexOf(parameters, state.offsetParameter, "parameter");
    for (auto& transition : fromAny) {
      Step step = toStep(transition);
      // A transition from any state is left out where it would lead to the state itself.
      if (step.to >= 0 && step.to != int(prepared.size()) - 1) ready.steps.push_back(std::move(step));
    }
    for (auto& transition : state.next) {
      Step step = toStep(transition);
      if (step.to >= 0) ready.steps.push_back(std::move(step));
    }
  }
  // Layers follow the states, so layer 1 is found at `states.size()`. Without states `prepared`
  // stays empty, which tells the animator that there is nothing to play.
  if (states.empty())
    problems.push_back("there is no state");
  else
    for (const std::string& layer : layers) prepared.emplace_back().clip = clipCalled(layer);
  // Transitions from any state are looked up once per state and repeat their problems; sorting
  // brings equal ones together for `unique`.
  std::sort(problems.begin(), problems.end());
  problems.erase(std::unique(problems.begin(), problems.end()), problems.end());
  return problems;
}

}  // namespace ladle
