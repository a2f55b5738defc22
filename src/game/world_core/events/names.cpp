#include "kernel/class.hpp"

/// What data, logs and access rules call the classes of a world. A class lives in the namespace of its kind.
namespace ladle::world {
CLASS_SPACE("World.BixWorld")

inline namespace accessors {
CLASS_SPACE("World.BixWorld.Accessors")
}
inline namespace controllers {
CLASS_SPACE("World.BixWorld.Controllers.Concrete")
}
inline namespace events {
CLASS_SPACE("World.BixWorld.Events")
}
inline namespace installers {
CLASS_SPACE("World.BixWorld.Installers")
}
inline namespace missions {
CLASS_SPACE("World.BixWorld.Missions")
}
inline namespace systems {
CLASS_SPACE("World.BixWorld.Systems.Concrete")
}
inline namespace ui {
CLASS_SPACE("World.BixWorld.UI")
}
inline namespace unlockables {
CLASS_SPACE("World.BixWorld.Unlockable")
}
inline namespace utility {
CLASS_SPACE("World.BixWorld.Utility")
}

}  // namespace ladle::world
