/*
 * Declares decoration classes by name, for headers that need no full definition.
 */
#pragma once

namespace ladle::world {

inline namespace accessors {
class DecorationAccessor;
}

inline namespace ui {
class DecorationModeUIManager;
class DecorationSpotIndicatorUI;
class DecorationSpotUIManager;
}  // namespace ui

}  // namespace ladle::world
