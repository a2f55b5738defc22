/*
 * Declares the classes of the pieces for headers that need only their names.
 */
#pragma once

namespace ladle::world {

class PreparationSounds;
class ProductHeap;
class ProductStockBasket;
class ProductlineBranchCutPoint;
class ProductlineBranchItemBase;
class ProductlineBranchItemProvider;
class ProductlineBranchJoint;

}  // namespace ladle::world
