#pragma once
#include "engine/ui/rectangle.hpp"

/// Each puts one edge of a rectangle so far inside its anchor, and leaves the other three where they are.
namespace ladle::zeph::inline util {

inline void SetLeft(Rectangle& rt, float left) {
  rt.setOffsets({left, rt.offsetMin().y}, rt.offsetMax());
}
inline void SetRight(Rectangle& rt, float right) {
  rt.setOffsets(rt.offsetMin(), {-right, rt.offsetMax().y});
}
inline void SetTop(Rectangle& rt, float top) {
  rt.setOffsets(rt.offsetMin(), {rt.offsetMax().x, -top});
}
inline void SetBottom(Rectangle& rt, float bottom) {
  rt.setOffsets({rt.offsetMin().x, bottom}, rt.offsetMax());
}

}  // namespace ladle::zeph::inline util
