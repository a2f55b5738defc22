/*
 * Names the fields of each flight record for the description macros and looks up the entry for a
 * target. The records nest: FlightSettings holds the settings for ease, landing, prefab, ends,
 * size, alpha, path and emission. CurrencyFlightData stands apart as the table that those records
 * refer to by target type. The list for EmissionSettings leaves out totalFlightObjectCount, which
 * therefore is not described as data.
 */
#include "game/presentation/flights/flight_settings.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/ui/rectangle.hpp"
#include "game/presentation/flights/flight_over_target_animator.hpp"

namespace ladle::world::inline ui {

FIELDS(TransformSettings, useGivenTransform, transform, flightTargetType, isDynamic)
FIELDS(SpriteSettings, spriteOverrideType, sprite, flightTargetType)
FIELDS(ElementPrefabSettings, elementPrefabOverrideType, flightElement, flightTargetType, spriteSettings,
       useBackgroundColor, backgroundColor)
FIELDS(TargetAnimSettings, flightOverAnimAssignmentType, flightOverTargetAnimator, registratorIdentifier,
       flightTargetType)
FIELDS(SizeSettings, sizeAdjustmentType, startScaleOverride, endScaleOverride, sizeCurve1, sizeCurve2)
FIELDS(PositionEaseSettings, positionEaseType, firstSpeedCurve, secondSpeedCurve, positionEase)
FIELDS(AlphaSettings, alphaAdjustmentType, alphaCurve1, alphaCurve2)
FIELDS(SplinePoint, position, before, after)
FIELDS(BezierSettings, bezierType, firstBezierSpline, secondBezierSpline)
FIELDS(PathSettings, bezierSettings)
FIELDS(EmissionSettings, countRestrictType, randomDelayBetweenBursts, delayBetweenBursts, delayBetweenBursts2,
       randomFlightCountInBurst, flightCountInBurst, flightCountInBurst2, totalBurstFlightCount, totalEmissionCount,
       inBetweenEmissionDelay)
FIELDS(FlightSettings, flightTime, priorityFlightType, positionEaseSettings, targetAnimSettings, elementPrefabSettings,
       startTransform, endTransform, sizeSettings, alphaSettings, pathSettings, emissionSettings)
FIELDS(CurrencyFlight, FlightTargetType, EndRegistratorIdentifier, StartRegistratorIdentifier,
       FlightOverAnimatorRegistratorIdentifier, Sprite, FlightElementPrefab)
FIELDS(CurrencyFlightData, CurrencyFlightArray)

const CurrencyFlight& CurrencyFlightData::Entry(FlightTargetType type) const {
  // The search runs from the front, so the first of two entries with the same type wins. The
  // result refers into the vector and holds only as long as that is not changed.
  auto found = std::ranges::find(CurrencyFlightArray, type, &CurrencyFlight::FlightTargetType);
  // Checked before the iterator is read, since end() must not be dereferenced.
  if (found == CurrencyFlightArray.end()) throw std::out_of_range("The flight data have no entry for this target");
  return *found;
}

}  // namespace ladle::world::inline ui
