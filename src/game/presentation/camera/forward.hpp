#pragma once

// The classes of a world's camera, for headers that only name them.

namespace ladle::world::inline cameras {
class CameraController;
class CameraManager;
class ICameraCenterProvider;
class WorldUICameraSizeFitterSystem;
}  // namespace ladle::world::inline cameras
