#pragma once
#include "kernel/under_way.hpp"

namespace ladle::inline data {

/// A game that ends waits for them.
class SavesUnderWay final : public UnderWay {};

}  // namespace ladle::inline data
