#pragma once
#include "engine/scene/scene_installer.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// For the container above all worlds.
class UniversalTimersInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

namespace TimelineEventSystem {

class TimelineEventSystemInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(TimelineEventSystemInstaller);
};

}  // namespace TimelineEventSystem

inline namespace persistent_timers {

/// Stands after the SystemInstaller: what the truck has earned depends on timers that are about to end.
class PersistentTimelineEventSystemInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override;

 private:
  DESCRIBED(PersistentTimelineEventSystemInstaller);
};

}  // namespace persistent_timers

}  // namespace ladle::world
