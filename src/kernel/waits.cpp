#include "kernel/waits.hpp"

#include "kernel/clock.hpp"

namespace ladle::detail {
namespace {
double now(TimeKind kind) {
  const Clock& clock = Loop::current().clock();
  return kind == TimeKind::Game ? clock.time() : clock.unscaledTime();
}
}  // namespace

bool TimeCome::operator()() const {
  return now(kind) >= due;
}

TimeCome inSeconds(double seconds, TimeKind kind) {
  constexpr double rounding = 1e-9;  // sixty frames of 1/60 s are a second
  return {now(kind) + seconds - rounding, kind};
}

}  // namespace ladle::detail
