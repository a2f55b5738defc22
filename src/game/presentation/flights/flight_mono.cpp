/*
 * Turns a request for a flight into a running sequence. A queued launch first tells the counter
 * what is coming, then waits in the FlightQueue, which calls back into StartFlightWithData. There
 * the settings are copied and completed from the scene, the caller's own ends are laid over them,
 * and StartFlight builds the flight, its path and its sequence. announced_ ties these steps
 * together: it is the counter that was told, and the one to be told again if the launch fails.
 */
#include "game/presentation/flights/flight_mono.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/presentation/flights/duplicated_flight_sequence.hpp"
#include "game/presentation/flights/flight_controller.hpp"
#include "game/presentation/flights/flight_over_target_animator.hpp"
#include "game/presentation/flights/flight_queue.hpp"

namespace ladle::world::inline ui {

FIELDS(FlightMono, flightSettings_)

namespace {

int Bounded(int count) {
  // A count of 80 becomes 50 and -3 becomes 0. Announcement and launch both pass through here, so
  // the counter expects as many as will fly.
  return std::clamp(count, 0, FlightMono::mostElements);
}

Flight::Place PlaceOf(const TransformSettings& end) {
  // A dynamic end is handed on as the rectangle itself, a fixed one as the pixel where its centre
  // is now.
  if (end.isDynamic) return &*end.transform;
  return zeph::ScreenCenterOf(*end.transform);
}

}  // namespace

void FlightMono::Inject(FlightController& controller, const CurrencyFlightData& data, FlightQueue& queue,
                        zeph::IZephLogger& logger, Named<std::string*, "RegistratorGlobalIdentity"> identity) {
  flightController_ = &controller;
  currencyFlightData_ = &data;
  flightQueue_ = &queue;
  logger_ = &logger;
  if (identity.value) world_ = *identity.value;
}

// Asking for a flight

void FlightMono::QueueFlight(int count, zeph::BigNum currencyValue) {
  // This must come before AddToQueue: it throws when there is no counter, so nothing is queued,
  // and it sets announced_, which the queue copies along with the request.
  EconomyViewUIUpdate(count, currencyValue);
  flightQueue_->AddToQueue(
      {.flightMono = this, .count = count, .flightTargetType = flightSettings_.priorityFlightType});
}

void FlightMono::QueueFlight(int count, FlightEnds ends, zeph::BigNum currencyValue) {
  EconomyViewUIUpdate(count, currencyValue);
  flightQueue_->AddToQueue({.flightMono = this, .count = count, .ends = ends});
}

void FlightMono::EconomyViewUIUpdate(int count, zeph::BigNum currencyValue) {
  announced_ = AnimatorOf(flightSettings_.targetAnimSettings.flightTargetType);
  announced_->FlightStart(currencyValue, Bounded(count));
}

// Finding its places

template <class T>
T& FlightMono::Registered(const std::string& key) const {
  zeph::Registrator* registrator = zeph::Registrator::Get(key, world_);
  T* found = registrator ? registrator->GetRegistratorComponent<T>() : nullptr;
  // The key is in the message because a null registrator and a missing component end in the same
  // error.
  if (!found) throw std::runtime_error("Couldn't find Registrator with key: " + key);
  return *found;
}

/// That of the type's entry, or else the one with this key.
FlightOverTargetAnimator& FlightMono::AnimatorOf(std::optional<FlightTargetType> type, const std::string& key) const {
  try {
    return Registered<FlightOverTargetAnimator>(
        type ? currencyFlightData_->Entry(*type).FlightOverAnimatorRegistratorIdentifier : key);
  } catch (const std::exception&) {
    // The outer error names this launcher, and the one that names the key stays nested in it.
    std::throw_with_nested(std::runtime_error("Couldn't find flight over animation of " + object().name() + ":"));
  }
}

/// Its settings with all that the scene has to say.
FlightSettings FlightMono::Resolve() const {
  // Works on a copy, so that places found for this launch do not stay in flightSettings_ for later
  // ones.
  FlightSettings all = flightSettings_;
  // Each record has its own flightTargetType, so start, end, sprite and prefab may come from
  // different entries.
  auto entry = [this](auto& record) -> auto& { return currencyFlightData_->Entry(record.flightTargetType); };
  if (auto& start = all.startTransform; !start.useGivenTransform)
    start.transform = Registered<Rectangle>(entry(start).StartRegistratorIdentifier);
  if (auto& end = all.endTransform; !end.useGivenTransform)
    end.transform = Registered<Rectangle>(entry(end).EndRegistratorIdentifier);

  ElementPrefabSettings& looks = all.elementPrefabSettings;
  if (looks.spriteSettings.spriteOverrideType == SpriteOverrideType::TakeSpriteFromScript)
    looks.spriteSettings.sprite = entry(looks.spriteSettings).Sprite;
  if (looks.elementPrefabOverrideType == ElementPrefabOverrideType::TakePrefabFromScript)
    looks.flightElement = entry(looks).FlightElementPrefab;

  // A counter assigned directly in the settings is kept; if there is none, the one that was last
  // told takes its place.
  TargetAnimSettings& target = all.targetAnimSettings;
  if (target.flightOverAnimAssignmentType == FlightOverAnimAssignmentType::TakeFromRegistratorIdAtScript)
    target.flightOverTargetAnimator = AnimatorOf(target.flightTargetType);
  else if (target.flightOverAnimAssignmentType == FlightOverAnimAssignmentType::TakeFromRegistratorId)
    target.flightOverTargetAnimator = AnimatorOf(std::nullopt, target.registratorIdentifier);
  else if (!target.flightOverTargetAnimator)
    target.flightOverTargetAnimator = announced_;
  return all;
}

// Flying

void FlightMono::FlyToAssigned(int count, zeph::BigNum currencyValue, Rectangle* start) {
  // Set before the launch, so that a failure in StartFlightWithData withdraws the announcement
  // from this same counter.
  announced_ = flightSettings_.targetAnimSettings.flightOverTargetAnimator;
  announced_->FlightStart(currencyValue, Bounded(count));
  StartFlightWithData(count, FlightEnds{.start = start}).forget();
}

Task<> FlightMono::StartFlightWithData(int count, std::optional<FlightEnds> ends) {
  try {
    FlightSettings settings = Resolve();
    // The caller's ends go over those that Resolve has found, and a null one leaves the found
    // place as it is.
    if (ends && ends->start) settings.startTransform.transform = ends->start;
    if (ends && ends->end) settings.endTransform.transform = ends->end;
    // Splines keep the ends they were written with only if both places are given in the settings
    // and the caller passes no ends.
    bool movesEnds = ends || !settings.startTransform.useGivenTransform || !settings.endTransform.useGivenTransform;
    co_await StartFlight(Bounded(count), std::move(settings), movesEnds);
  } catch (const std::exception& failure) {
    logger_->E("Exception at FlightMono.StartFlightWithData: {0}", {failure.what()});
    // Without this the counter would go on expecting elements that will not land, until its
    // patience runs out.
    if (announced_) announced_->Withdraw();
  }
}

Task<> FlightMono::StartFlight(int count, FlightSettings settings, bool movesEnds) {
  Owned<Flight> flight = flightController_->Create();
  flight->SetSettings(settings).Set(PlaceOf(settings.startTransform), PlaceOf(settings.endTransform));
  if (const BezierSettings& splines = settings.pathSettings.bezierSettings; !splines.firstBezierSpline.empty()) {
    auto path = std::make_shared<QuorFlightPathHandler>(splines, Canvas::scaleOn(scene().screen()));
    if (movesEnds) path->SetBezierEndPoints(*settings.startTransform.transform, *settings.endTransform.transform);
    flight->AssignPathHandler(path);
  }
  // The bounded count replaces whatever number the settings held.
  settings.emissionSettings.totalFlightObjectCount = count;
  auto sequence = flightController_->CreateDuplicatedFlightSequence(std::move(flight), settings.emissionSettings);
  // The sequence belongs to this coroutine, so it has to be awaited here to outlive its own
  // flight.
  co_await sequence->StartAsync();
}

}  // namespace ladle::world::inline ui
