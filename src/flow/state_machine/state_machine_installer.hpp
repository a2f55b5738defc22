#pragma once
#include "flow/state_machine/state_machine.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::zeph::inline state_machine {

/// The settings are what each new machine begins with.
class ZephStateMachineInstaller final : public Installer {
 public:
  INJECTED(ZephStateMachineInstaller, (StateMachineSettings settings)) : settings_(settings) {}
  void Install(Container& container) override;

 private:
  StateMachineSettings settings_;
};

}  // namespace ladle::zeph::inline state_machine
