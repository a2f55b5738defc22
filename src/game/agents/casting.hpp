#pragma once
#include <string>
#include <string_view>

#include "engine/prefab/prefab.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"

/// How a manager gets the people, and what they work at, that a world's looks name by address. When the prefab is
/// missing or has no T, that is logged, nothing stays, and the answer is null.
namespace ladle::world {

/// What MakeActor does, whatever it makes.
Component* MakeActor(const zeph::Asset<Prefab>& prefab, const std::string& address, Object& parent,
                     zeph::IZephLogger& logger, std::string_view type, Component* (*find)(Object&));

/// One more from a prefab that is loaded.
template <class T>
T* MakeActor(const zeph::Asset<Prefab>& prefab, const std::string& address, Object& parent, zeph::IZephLogger& logger) {
  auto find = [](Object& made) -> Component* { return made.get<T>(); };
  return static_cast<T*>(MakeActor(prefab, address, parent, logger, typeKey<T>.name, find));
}

/// The only one of its kind, hidden until his boost comes.
template <class T>
T* LoadHiddenActor(zeph::ITrackableAssetProvider& assets, const std::string& address, Object& parent,
                   zeph::IZephLogger& logger) {
  T* actor = MakeActor<T>(assets.Load<Prefab>(address), address, parent, logger);
  if (actor) actor->object().setActive(false);
  return actor;
}

/// One for whom the world does not wait, below his manager.
template <class T>
Task<T*> LoadActor(Component& manager, zeph::ITrackableAssetProvider& assets, std::string address,
                   zeph::IZephLogger& logger) {
  auto loading = assets.LoadAsync<Prefab>(address);
  zeph::Asset<Prefab> prefab = co_await loading->GetAwaiter();
  co_return MakeActor<T>(prefab, address, manager.object(), logger);
}

}  // namespace ladle::world
