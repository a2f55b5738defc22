#pragma once
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "kernel/task.hpp"
#include "kernel/value.hpp"

namespace ladle::zeph::inline state_machine {

class IZephStateMachine;

/// What a machine asks of a state. Write states with the class below.
class IZephStateBase : public Lifetime {
 public:
  virtual ~IZephStateBase() = default;
  virtual void SetStateMachine(IZephStateMachine& machine) = 0;

  // For all states, when the machine begins and ends; and for the one that it begins in
  virtual void OnMachineStarted() = 0;
  virtual void OnMachineStartState() = 0;
  virtual void OnMachineExit() = 0;

  virtual void SetupWith(const std::vector<Value>& parameters) = 0;
  virtual Task<> Entry(CancelToken token) = 0;
  virtual Task<> Exit(CancelToken token) = 0;
  virtual void CleanUp() = 0;
};

/// Base of states. While it is the machine's state it goes through Setup, Entry, and, when another state is asked for
/// and Entry has come to its end, through Exit and CleanUp. A phase that fails is logged, and the next one follows.
///
///   class Browsing final : public ZephStateBase<int> {
///     void Setup(int page) override;
///     Task<> Entry(CancelToken token) override;
template <class... Parameters>
class ZephStateBase : public IZephStateBase {
 public:
  void SetStateMachine(IZephStateMachine& machine) final { machine_ = &machine; }
  void OnMachineStarted() override {}
  void OnMachineStartState() override {}
  void OnMachineExit() override {}

  static std::vector<Value> Pack(Parameters... parameters) { return {Value(std::move(parameters))...}; }

 protected:
  ZephStateBase() = default;
  IZephStateMachine& StateMachine() const { return *machine_; }
  virtual void Setup(Parameters... parameters) = 0;

 private:
  void SetupWith(const std::vector<Value>& parameters) final {
    if (sizeof...(Parameters) > 0 && parameters.size() != sizeof...(Parameters))
      throw std::invalid_argument("Setup takes " + std::to_string(sizeof...(Parameters)) + " parameters, not " +
                                  std::to_string(parameters.size()));
    SetupWith(parameters, std::index_sequence_for<Parameters...>());
  }
  template <std::size_t... i>
  void SetupWith([[maybe_unused]] const std::vector<Value>& parameters, std::index_sequence<i...>) {
    Setup(parameters[i].template get<Parameters>()...);
  }
  IZephStateMachine* machine_ = nullptr;
};

}  // namespace ladle::zeph::inline state_machine
