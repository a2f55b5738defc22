#pragma once
#include <string>
#include <vector>

#include "engine/motion/ease.hpp"
#include "engine/space/bezier.hpp"
#include "game/presentation/flights/flight_request.hpp"
#include "game/presentation/flights/forward.hpp"
#include "kernel/colour.hpp"

/// One kind of flight, as a prefab describes it. A sprite is the name of an icon, a template the address of a prefab.
/// What is taken "from script" comes from the entry of the CurrencyFlightData that the record's target type names.
namespace ladle::world::inline ui {

enum class SpriteOverrideType { DontOverrideSprite, UseGivenSprite, TakeSpriteFromScript };
ENUM(SpriteOverrideType, DontOverrideSprite, UseGivenSprite, TakeSpriteFromScript)
enum class ElementPrefabOverrideType { UseDefaultPrefab, UseGivenPrefab, TakePrefabFromScript };
ENUM(ElementPrefabOverrideType, UseDefaultPrefab, UseGivenPrefab, TakePrefabFromScript)
enum class FlightOverAnimAssignmentType {
  NoFlightOverAnim,
  UseAssigned,
  TakeFromRegistratorIdAtScript,
  TakeFromRegistratorId
};
ENUM(FlightOverAnimAssignmentType, NoFlightOverAnim, UseAssigned, TakeFromRegistratorIdAtScript, TakeFromRegistratorId)
enum class PositionEaseType { RandomBetweenTwoAnimationCurves, FollowOneAnimationCurve, Default, UseEase };
ENUM(PositionEaseType, RandomBetweenTwoAnimationCurves, FollowOneAnimationCurve, Default, UseEase)
enum class SizeAdjustmentType { Constant, Linear, AnimationCurve, RandomBetweenTwoAnimationCurves };
ENUM(SizeAdjustmentType, Constant, Linear, AnimationCurve, RandomBetweenTwoAnimationCurves)
enum class AlphaAdjustmentType { UsePrefabValue, AnimationCurve, RandomBetweenTwoAnimationCurves };
ENUM(AlphaAdjustmentType, UsePrefabValue, AnimationCurve, RandomBetweenTwoAnimationCurves)
enum class BezierType { RandomBetweenTwoBezierCurves, FollowOneBezierCurve };
ENUM(BezierType, RandomBetweenTwoBezierCurves, FollowOneBezierCurve)
enum class CountRestrictType {
  UseOnlyBurst,
  UseOnlyEmission,
  UseBurstAndFillWithEmission,
  UseEmissionAndFillWithBurst,
  UseBothWithRatio
};
ENUM(CountRestrictType, UseOnlyBurst, UseOnlyEmission, UseBurstAndFillWithEmission, UseEmissionAndFillWithBurst,
     UseBothWithRatio)

struct TransformSettings {
  bool useGivenTransform = false;  // or else the one that is registered in the scene
  Ref<Rectangle> transform;
  FlightTargetType flightTargetType{};
  bool isDynamic = false;  // a straight flight follows it
  DESCRIBED(TransformSettings);
};

struct SpriteSettings {
  SpriteOverrideType spriteOverrideType{};
  std::string sprite;
  FlightTargetType flightTargetType{};
  DESCRIBED(SpriteSettings);
};

struct ElementPrefabSettings {
  ElementPrefabOverrideType elementPrefabOverrideType{};
  std::string flightElement;
  FlightTargetType flightTargetType{};
  SpriteSettings spriteSettings;
  bool useBackgroundColor = false;
  Colour backgroundColor;
  DESCRIBED(ElementPrefabSettings);
};

struct TargetAnimSettings {
  FlightOverAnimAssignmentType flightOverAnimAssignmentType{};
  Ref<FlightOverTargetAnimator> flightOverTargetAnimator;
  std::string registratorIdentifier;
  FlightTargetType flightTargetType{};  // also who is told what is coming
  DESCRIBED(TargetAnimSettings);
};

struct SizeSettings {
  SizeAdjustmentType sizeAdjustmentType{};
  glm::vec2 startScaleOverride{1, 1}, endScaleOverride{1, 1};
  Curve sizeCurve1, sizeCurve2;
  DESCRIBED(SizeSettings);
};

struct PositionEaseSettings {
  PositionEaseType positionEaseType = PositionEaseType::Default;
  Curve firstSpeedCurve, secondSpeedCurve;  // how much of the way lies behind, by time
  Ease positionEase = Ease::Linear;
  DESCRIBED(PositionEaseSettings);
};

struct AlphaSettings {
  AlphaAdjustmentType alphaAdjustmentType{};
  Curve alphaCurve1, alphaCurve2;
  DESCRIBED(AlphaSettings);
};

/// A spline in data, in canvas units from the screen's bottom left corner. Its ends are moved to those of the flight.
struct SplinePoint : BezierSpline::Point {
  DESCRIBED(SplinePoint);
};

struct BezierSettings {
  BezierType bezierType = BezierType::FollowOneBezierCurve;
  std::vector<SplinePoint> firstBezierSpline, secondBezierSpline;  // without the first it flies straight
  DESCRIBED(BezierSettings);
};

struct PathSettings {
  BezierSettings bezierSettings;
  DESCRIBED(PathSettings);
};

/// How the elements leave: one by one (the emission), and in clumps (the bursts). A second number ends a range.
struct EmissionSettings {
  CountRestrictType countRestrictType = CountRestrictType::UseOnlyEmission;
  int totalFlightObjectCount = 0;  // the launcher's to say
  bool randomDelayBetweenBursts = false;
  float delayBetweenBursts = 0, delayBetweenBursts2 = 0;
  bool randomFlightCountInBurst = false;
  int flightCountInBurst = 1, flightCountInBurst2 = 1;  // the second is never drawn
  int totalBurstFlightCount = 0, totalEmissionCount = 0;
  float inBetweenEmissionDelay = 0;
  DESCRIBED(EmissionSettings);
};

struct FlightSettings {
  float flightTime = 1;
  FlightTargetType priorityFlightType{};
  PositionEaseSettings positionEaseSettings;
  TargetAnimSettings targetAnimSettings;
  ElementPrefabSettings elementPrefabSettings;
  TransformSettings startTransform, endTransform;
  SizeSettings sizeSettings;
  AlphaSettings alphaSettings;
  PathSettings pathSettings;
  EmissionSettings emissionSettings;
  DESCRIBED(FlightSettings);
};

/// The keys of a target's registrators, and what flies there.
struct CurrencyFlight {
  ui::FlightTargetType FlightTargetType{};
  std::string EndRegistratorIdentifier, StartRegistratorIdentifier, FlightOverAnimatorRegistratorIdentifier;
  std::string Sprite, FlightElementPrefab;
  DESCRIBED(CurrencyFlight);
};

struct CurrencyFlightData {
  std::vector<CurrencyFlight> CurrencyFlightArray;
  /// Throws when there is none.
  const CurrencyFlight& Entry(FlightTargetType type) const;
  DESCRIBED(CurrencyFlightData);
};

}  // namespace ladle::world::inline ui
