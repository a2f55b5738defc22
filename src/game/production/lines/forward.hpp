#pragma once

namespace ladle::world {

// The classes of the product lines, for headers that only name them.
class BeltDrive;
class CuttableProduct;
class Cutter;
class CutterManager;
class PreparationSounds;
class ProductHeap;
class ProductLine;
class ProductStockBasket;
class ProductlineBranch;
class ProductlineBranchCutPoint;
class ProductlineBranchGenerator;
class ProductlineBranchItemBase;
class ProductlineBranchItemProvider;
class ProductlineBranchJoint;

}  // namespace ladle::world
