#pragma once
#include <functional>
#include <memory>
#include <variant>

#include "engine/motion/tween.hpp"
#include "game/presentation/flights/flight_paths.hpp"

namespace ladle::world::inline ui {

/// One element's way from where something was earned to where it is counted. It flies once: what is set after its
/// start is ignored. One that ends in the air gives its element back, and tells nobody.
class Flight final : public Lifetime {
 public:
  /// Pixels, or the middle of a rectangle wherever that goes.
  using Place = std::variant<glm::vec2, Rectangle*>;

  explicit Flight(FlightController& controller);
  ~Flight();

  Flight& SetSettings(const FlightSettings& settings);
  Flight& SetSprite(std::string icon);
  Flight& Set(Place start, Place end);
  /// Without one it flies straight.
  Flight& AssignPathHandler(std::shared_ptr<IFlightPathHandler> handler);
  /// It shares the other's settings, places and path from now on.
  Flight& Follow(const Flight& other);

  Subscription RegisterToComplete(std::function<void()> callback) { return onComplete_.add(std::move(callback)); }

  /// The token makes it land at once.
  void Start(CancelToken token = {});
  Task<> StartAsync(CancelToken token = {});
  Task<> GetCompletionAwaiter(CancelToken token = {});
  /// Lands at once, if it is in the air.
  void ForceComplete() { activeTween_.complete(); }
  bool IsComplete() const { return isComplete_; }

 private:
  void TakeElement();
  void ReturnElement();
  FlightTransformInfo Show(float time);
  float ProgressAt(float time) const;
  void Land();

  Ref<FlightController> flightController_;
  std::shared_ptr<FlightParams> params_ = std::make_shared<FlightParams>();
  std::shared_ptr<IFlightPathHandler> flightPathHandler_;
  Ref<FlightElement> flightElement_;
  RandomFlightValue randomFlightValue_;
  Tween activeTween_;
  Subscription cancellation_;
  bool started_ = false, isComplete_ = false;
  Event<> onComplete_;
};

}  // namespace ladle::world::inline ui
