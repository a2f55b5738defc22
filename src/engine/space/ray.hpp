#pragma once
#include <glm/vec3.hpp>

namespace ladle {

struct Ray {
  glm::vec3 origin{0};
  glm::vec3 direction{0, 0, 1};  // one unit long
};

}  // namespace ladle
