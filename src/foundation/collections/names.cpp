#include "kernel/class.hpp"

/// What data calls the classes of this folder, most of which are templates without a source of their own.
namespace ladle::zeph {

inline namespace util {
CLASS_SPACE("ZephPlugins.ZephUtil")
}
inline namespace pooling {
CLASS_SPACE("ZephPlugins.ZephPooling")
}
inline namespace data_structures {
CLASS_SPACE("Utility.Data_Structures")
}

}  // namespace ladle::zeph
