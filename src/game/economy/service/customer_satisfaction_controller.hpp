/*
 * The writing counterpart of CustomerSatisfactionAccessor.
 */
#pragma once

#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class CustomerSatisfactionController final {
 public:
  INJECTED(CustomerSatisfactionController, (PersistentStateData & state));
  void SetSatisfaction(float satisfaction);
  // Marks the saved satisfaction as usable for the next start; nothing here takes the mark back.
  void SetInitialized();

 private:
  PersistentStateData& state_;
};

}  // namespace ladle::world::inline controllers
