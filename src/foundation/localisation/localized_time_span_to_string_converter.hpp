#pragma once
#include <chrono>
#include <string>

#include "engine/device/string_tables.hpp"
#include "foundation/forward.hpp"
#include "foundation/numbers/time_span.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::zeph::inline localization {

/// Lengths of time with the units of the player's language; TimeSpanToStringConverter tells the three forms. There is
/// one for the universe and all its worlds.
class LocalizedTimeSpanToStringConverter final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(LocalizedTimeSpanToStringConverter, (LocalizationUtils & localization, IZephLogger& logger))
      : localization_(localization), logger_(logger) {}
  void Initialize() override { Start().forget(); }
  void Dispose() override;

  /// Before that, units are the English ones.
  bool IsInitialized() const { return isInitialized_; }

  std::string ConvertToString(std::chrono::microseconds timeSpan) const;
  std::string ConvertToStringLimited(std::chrono::microseconds timeSpan, int countLimit) const;
  std::string ConvertToStringAnchoredToMax(std::chrono::microseconds timeSpan, int countLimit) const;

 private:
  Task<> Start();
  Task<> Refresh(Locale locale);
  TimeSpanToStringConverter::Suffixes Suffixes() const { return {seconds_, minutes_, hours_, days_}; }

  LocalizationUtils& localization_;
  IZephLogger& logger_;
  std::string seconds_ = "s", minutes_ = "m", hours_ = "h", days_ = "d";
  CancelSource refreshing_;
  Subscription listening_;
  bool isInitialized_ = false;
};

}  // namespace ladle::zeph::inline localization
