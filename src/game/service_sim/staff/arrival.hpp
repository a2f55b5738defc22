#pragma once
#include <string>
#include <string_view>

#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"

/// How staff and their furniture come into the room.
namespace ladle::world {

enum class Arrival { WithTheWorld, JustBought };

/// What MakeStaff does, whatever it makes.
Component* MakeStaff(const zeph::Asset<Prefab>& prefab, const std::string& address, Object& parent,
                     zeph::IZephLogger& logger, std::string_view type, Component* (*find)(Object&));

/// A new object from the prefab at that address. When it is missing or has no T, that is logged and nothing stays.
template <class T>
T* MakeStaff(const zeph::Asset<Prefab>& prefab, const std::string& address, Object& parent, zeph::IZephLogger& logger) {
  auto find = [](Object& made) -> Component* { return made.get<T>(); };
  return static_cast<T*>(MakeStaff(prefab, address, parent, logger, typeKey<T>.name, find));
}

/// Gives a person the face of his number, and lets a new one drop in.
void Welcome(Object& person, int number, Arrival arrival);

}  // namespace ladle::world
