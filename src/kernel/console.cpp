#include "kernel/console.hpp"

#include <atomic>
#include <cstdio>
#include <list>
#include <memory>
#include <mutex>

#include "kernel/cancel.hpp"
#include "kernel/class.hpp"

namespace ladle::console {
namespace {

struct Ear final : Listening {
  std::function<void(Severity, std::string_view)> hear;
  void end() override;
};

struct State {
  std::recursive_mutex mutex;
  std::list<std::shared_ptr<Ear>> ears;
  std::atomic<Echo> echo = Echo::All;
};

State& state() {
  static State* only = new State;  // never destroyed: other threads may log until the very end
  return *only;
}

void Ear::end() {
  State& s = state();
  std::lock_guard lock(s.mutex);
  s.ears.remove_if([this](auto& ear) { return ear.get() == this; });
}

void say(Severity severity, std::string_view text) {
  State& s = state();
  std::lock_guard lock(s.mutex);
  if (s.echo == Echo::All || (s.echo == Echo::Errors && severity >= Severity::Error)) {
    const char* mark = severity >= Severity::Error ? "error: " : severity == Severity::Warning ? "warning: " : "";
    std::fprintf(stderr, "%s%.*s\n", mark, int(text.size()), text.data());
  }
  auto now = s.ears;
  for (auto& ear : now) ear->hear(severity, text);
}

}  // namespace

void info(std::string_view text) {
  say(Severity::Info, text);
}
void warn(std::string_view text) {
  say(Severity::Warning, text);
}
void error(std::string_view text) {
  say(Severity::Error, text);
}

std::string describe(std::exception_ptr failure) {
  if (!failure) return "nothing";
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& e) {
    std::string text = e.what();
    try {
      std::rethrow_if_nested(e);
    } catch (...) {
      text += ": " + describe(std::current_exception());
    }
    return text;
  } catch (const OperationCancelled&) {
    return "cancelled";
  } catch (...) {
    return "a failure of an unknown kind";
  }
}

std::string trace(std::exception_ptr failure) {
  if (!failure) return "";
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& e) {
    std::string text = classOf(e).fullName + ": " + e.what();
    try {
      std::rethrow_if_nested(e);
    } catch (...) {
      text += "\n" + trace(std::current_exception());
    }
    return text;
  } catch (...) {
    return describe(std::current_exception());
  }
}

void report(std::exception_ptr failure, std::string_view doing) {
  if (!failure) return;
  try {
    std::rethrow_exception(failure);
  } catch (const OperationCancelled&) {
    return;
  } catch (...) {
    say(Severity::Exception, "while " + std::string(doing) + ": " + describe(failure));
  }
}

Subscription listen(std::function<void(Severity, std::string_view)> listener) {
  auto ear = std::make_shared<Ear>();
  ear->hear = std::move(listener);
  State& s = state();
  std::lock_guard lock(s.mutex);
  s.ears.push_back(ear);
  return Subscription(ear);
}

void setEcho(Echo echo) {
  state().echo = echo;
}

}  // namespace ladle::console

namespace ladle::detail {
void reportListener(std::exception_ptr failure) {
  console::report(std::move(failure), "telling a listener");
}
}  // namespace ladle::detail
