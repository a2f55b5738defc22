/*
 * Collects parameters until SendAnalyticsEvent takes them all, logs them and sends them on as one
 * event. They belong to whichever key is sent next, so they must be added before that call, and
 * each report leaves an empty list for the one after it.
 */
#include "game/tutorials/runtime/tutorial_analytics_adapter.hpp"

#include <algorithm>

#include "kernel/console.hpp"
#include "services/online/attribution.hpp"

namespace ladle::world::inline tutorials {
namespace {

using Parameters = std::vector<zeph::AnalyticsParameter>;

bool ReportsFinish(const Parameters& parameters) {
  auto content = std::ranges::find(parameters, "content", &zeph::AnalyticsParameter::Name);
  return content != parameters.end() && content->Value() == "finish";
}

std::string Coloured(const Parameters& parameters) {
  // A parameter's position picks its colour, modulo five: the sixth, at index 5, is 00FF00 again.
  static const std::string colours[] = {"00FF00", "FF0000", "00FFFF", "FF00FF", "FFEB04"};
  std::vector<std::string> parts;
  for (auto& parameter : parameters)
    parts.push_back("<color=#" + colours[parts.size() % std::size(colours)] + "><b>" + parameter.Name() + " : </b>" +
                    parameter.Value() + "</color>");
  return join(parts, " -- ");
}

}  // namespace

void NullTutorialAnalyticsAdapter::SendAnalyticsEvent(const std::string& key) {
  Parameters parameters = std::exchange(parameters_, {});
  if (key == IntroTutorial && ReportsFinish(parameters))
    attribution_.SendAttributionEvent(attribution_.Tokens().introTutorial);
  console::info(key + " -- " + Coloured(parameters));
  // The move has to come last, since the check and the log above still read the parameters.
  analytics_.TrackCustomAnalyticsEvent("Progression_Tutorial_" + key, zeph::WithCurrency::No, zeph::WithWorldId::No,
                                       std::move(parameters));
}

}  // namespace ladle::world::inline tutorials
