#pragma once
#include <string>

#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

class ISingleOpenableUI {
 public:
  virtual ~ISingleOpenableUI() = default;
  virtual std::string GetUniqueIdentifier() const = 0;
  virtual void OnOtherUIOpened(const std::string& identifier) = 0;
};

/// Of a world's small panels only one stays open: each that opens says so here, and those of other identifiers hear it.
class UISingleOpenEnsurer final {
 public:
  INJECTED(UISingleOpenEnsurer, ()) {}

  /// Its identifier is asked for at each opening, so it may change.
  Subscription RegisterToOtherUIOpen(ISingleOpenableUI& panel) {
    return opened_.add([&panel](const std::string& identifier) {
      if (identifier != panel.GetUniqueIdentifier()) panel.OnOtherUIOpened(identifier);
    });
  }
  void UIOpened(const ISingleOpenableUI& panel) { opened_(panel.GetUniqueIdentifier()); }

 private:
  Event<const std::string&> opened_;
};

}  // namespace ladle::world
