#pragma once
#include <string>
#include <string_view>

#include "kernel/describe.hpp"

namespace ladle::world {

inline namespace systems {
enum class UnlockType { ProductLine, Product, Recipe, Table, Waiter, Chef, VIPTable };
ENUM(UnlockType, ProductLine, Product, Recipe, Table, Waiter, Chef, VIPTable)
}  // namespace systems

inline namespace unlockables {

/// Names the timer after which something is unlocked: "bun@1" for the product "bun", "3@3" for the fourth table. Saves
/// hold such keys.
namespace UnlockableEventKeyGenerator {

std::string Generate(UnlockType type, std::string_view identifier);
bool IsValidUnlockableEventKey(std::string_view eventKey);
/// Throws std::invalid_argument. `identifier` is set even when only the type is wrong.
UnlockType DecipherEventKey(std::string_view eventKey, std::string& identifier);

}  // namespace UnlockableEventKeyGenerator

}  // namespace unlockables

}  // namespace ladle::world
