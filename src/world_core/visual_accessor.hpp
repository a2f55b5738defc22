/*
 * Declares the accessor that serves the visual lookups from a single VisualData block. It holds
 * that block by reference, so the block must outlive the accessor and the references obtained
 * through it.
 */
#pragma once
#include "kernel/injected.hpp"
#include "world_core/interfaces/visual_accessor.hpp"

namespace ladle::inline data {
struct VisualData;
}

namespace ladle::world::inline accessors {

class VisualAccessor final : public IVisualAccessor {
 public:
  INJECTED(VisualAccessor, (const VisualData& visualData));
  const CurrencyVisualData& GetCurrencyVisualData(const std::string& identifier) const override;
  const CustomerVisualData& GetCustomerVisualData() const override;
  const CasualCarVisualData& GetCasualCarVisualData() const override;

 private:
  const VisualData& visualData_;
};

}  // namespace ladle::world::inline accessors
