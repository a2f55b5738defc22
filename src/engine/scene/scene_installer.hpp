#pragma once
#include "engine/scene/component.hpp"
#include "kernel/injection/container.hpp"

namespace ladle {

/// A component that binds for the container of its scene. Its fields are what the scene's prefab sets. Installers run
/// in the order in which they stand in the scene, before anything of it is started.
class SceneInstaller : public Component, public Installer {};

}  // namespace ladle
