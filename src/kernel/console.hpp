#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "kernel/event.hpp"

/// The engine's own log, for messages of any thread. Whoever wants them (the game's logger, the driver, a test)
/// listens; they also go to the standard error stream unless that is switched off.
namespace ladle::console {

/// An exception is a failure that ended where nobody could do anything about it: see report().
enum class Severity { Info, Warning, Error, Exception };
enum class Echo { Off, Warnings, All };  // and what is worse

void info(std::string_view text);
void warn(std::string_view text);
void error(std::string_view text);
/// Logs a failure that ends where it is caught: "while <doing>: <what happened>". A cancellation is no failure.
void report(std::exception_ptr failure, std::string_view doing);

/// What went wrong, with the causes it holds inside.
std::string describe(std::exception_ptr failure);
/// The same for files that are read later: with the class of each exception, and every cause on a line of its own.
std::string trace(std::exception_ptr failure);

/// The listener is called on the thread that logs; it must not log.
[[nodiscard]] Subscription listen(std::function<void(Severity, std::string_view)> listener);
/// The same for what report() is given, as it was thrown: for those who have more to do about it than to write it down.
[[nodiscard]] Subscription listenToFailures(std::function<void(std::exception_ptr)> listener);
void setEcho(Echo echo);

}  // namespace ladle::console
