#include "kernel/class.hpp"

/// What data calls the classes of this folder.
namespace ladle::zeph {

inline namespace util {
CLASS_SPACE("ZephPlugins.ZephUtil")
}

}  // namespace ladle::zeph
