/*
 * Declares the logger that drops lines outside development builds and otherwise hands them to an
 * IZephLogger.
 */
#pragma once
#include "foundation/logging/logger.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::zeph::inline logging {

enum class BuildKind { Development, Production };

class ZephDevelopLogger final : public IZephDevelopLogger, public Lifetime {
 public:
  INJECTED(ZephDevelopLogger, (IZephLogger & logger, BuildKind build));
  void DevelopLog(LogType type, std::string_view logText, LogArguments arguments,
                  std::exception_ptr exception) override;

 private:
  // Meant for the loop's thread; DevelopLog sees to that.
  void Forward(LogType type, const std::string& text, LogArguments arguments, const std::exception_ptr& exception);
  IZephLogger& logger_;
  BuildKind build_;
  // Copied into posted calls, which test it before they touch this object.
  Ref<ZephDevelopLogger> self_;
};

}  // namespace ladle::zeph::inline logging
