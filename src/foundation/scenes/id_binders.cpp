/*
 * Lists for data the fields of both binders; the single one has none.
 */
#include "foundation/scenes/id_binders.hpp"

namespace ladle::zeph::inline binders {

FIELDS(IdTransformBinder, manualList_, targetList_, onlyChildrenOfSelf_)
FIELDS(SingleTransformBinder)

}  // namespace ladle::zeph::inline binders
