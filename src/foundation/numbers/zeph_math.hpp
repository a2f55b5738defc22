#pragma once

namespace ladle::zeph::inline utility {

/// Sums and blends of curves. A curve is anything that answers at(time), a function anything to call with a float.
namespace ZephMath {

/// The area below a function, by the trapezoidal rule.
template <class Function>
float Integrate(const Function& function, float lower, float upper, int steps) {
  float width = (upper - lower) / float(steps), sum = (function(lower) + function(upper)) * 0.5f;
  for (int i = 1; i < steps; ++i) sum += function(lower + width * float(i));
  return width * sum;
}

template <class Curve>
float IntegrateCurve(const Curve& curve, float startTime, float endTime, int steps) {
  return Integrate([&](float time) { return curve.at(time); }, startTime, endTime, steps);
}

/// The first curve where the coefficient is 1, the second where it is 0.
template <class Curve>
float EvaluateWightedAverageOfTwoCurves(const Curve& curve1, const Curve& curve2, float time, float coefficient) {
  float second = curve2.at(time);
  return second + (curve1.at(time) - second) * coefficient;
}

template <class Curve>
float IntegrateWeightedAverageOfTwoCurves(const Curve& curve1, const Curve& curve2, float startTime, float endTime,
                                          int steps, float coefficient) {
  auto average = [&](float time) { return EvaluateWightedAverageOfTwoCurves(curve1, curve2, time, coefficient); };
  return Integrate(average, startTime, endTime, steps);
}

}  // namespace ZephMath

}  // namespace ladle::zeph::inline utility
