#pragma once
#include "game/production/lines/pieces/forward.hpp"

namespace ladle::world {

// The classes of the product lines, for headers that only name them.
class BeltDrive;
class CuttableProduct;
class Cutter;
class CutterManager;
class ProductLine;
class ProductlineBranch;
class ProductlineBranchGenerator;

}  // namespace ladle::world
