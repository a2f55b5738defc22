/*
 * Words the error of need(): part "Plate" of "Room/Table" is reported as missing at
 * "Room/Table/Plate".
 */
#include "engine/scene/need.hpp"

#include <stdexcept>

namespace ladle {

void detail::failNeed(const Object& object, std::string_view path, std::string_view type) {
  throw std::logic_error("there is no " + std::string(type) + " at " + object.path() +
                         (path.empty() ? "" : "/" + std::string(path)));
}

}  // namespace ladle
