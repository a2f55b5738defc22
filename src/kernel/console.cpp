#include "kernel/console.hpp"

#include <atomic>
#include <cstdio>
#include <list>
#include <memory>
#include <mutex>
#include <tuple>

#include "kernel/cancel.hpp"
#include "kernel/class.hpp"

namespace ladle::console {
namespace {

template <class... News>
struct Ear final : Listening {
  std::function<void(News...)> hear;
  bool hasLeft = false;
  void end() override;
};
template <class... News>
using Ears = std::list<std::shared_ptr<Ear<News...>>>;

struct State {
  std::recursive_mutex mutex;
  std::tuple<Ears<Severity, std::string_view>, Ears<std::exception_ptr>> ears;
  std::atomic<Echo> echo = Echo::All;
};

State& state() {
  static State* only = new State;  // never destroyed: other threads may log until the very end
  return *only;
}

template <class... News>
void Ear<News...>::end() {
  State& s = state();
  std::lock_guard lock(s.mutex);
  hasLeft = true;
  std::get<Ears<News...>>(s.ears).remove_if([this](auto& ear) { return ear.get() == this; });
}

template <class... News>
Subscription add(std::function<void(News...)> listener) {
  auto ear = std::make_shared<Ear<News...>>();
  ear->hear = std::move(listener);
  State& s = state();
  std::lock_guard lock(s.mutex);
  std::get<Ears<News...>>(s.ears).push_back(ear);
  return Subscription(ear);
}

template <class... News>
void tell(News... news) {
  State& s = state();
  std::lock_guard lock(s.mutex);
  auto now = std::get<Ears<News...>>(s.ears);
  for (auto& ear : now)
    if (!ear->hasLeft) ear->hear(news...);
}

void say(Severity severity, std::string_view text) {
  State& s = state();
  std::lock_guard lock(s.mutex);
  if (s.echo == Echo::All || (s.echo == Echo::Warnings && severity >= Severity::Warning)) {
    const char* mark = severity >= Severity::Error ? "error: " : severity == Severity::Warning ? "warning: " : "";
    std::fprintf(stderr, "%s%.*s\n", mark, int(text.size()), text.data());
  }
  tell(severity, text);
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
    tell(failure);
  }
}

Subscription listen(std::function<void(Severity, std::string_view)> listener) {
  return add(std::move(listener));
}
Subscription listenToFailures(std::function<void(std::exception_ptr)> listener) {
  return add(std::move(listener));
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
