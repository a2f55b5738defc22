/*
 * Sets the long-lived services of the project back before a session, and then lowers the volumes
 * that the player has switched off.
 */
#include "game/composition/between_sessions.hpp"

#include "engine/bundles/bundle_system.hpp"
#include "engine/device/preferences.hpp"
#include "engine/sound/mixer.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/content/schemas/data_loader_manager.hpp"
#include "game/settings/device_wipe.hpp"
#include "game/settings/ui/settings_switches.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"

namespace ladle {

/// Until a restaurant's own switches are there, which also know its volumes.
static void MuteWhatIsSwitchedOff(Mixer& mixer, const Preferences& preferences) {
  using world::SettingsSwitches;
  // A switch that was never stored reads as 1 and leaves its volume alone.
  for (auto [key, parameter] :
       {std::pair(SettingsSwitches::musicKey, "MusicVolume"), {SettingsSwitches::soundsKey, "EffectsVolume"}})
    if (preferences.integer(key, 1) != 1) mixer.setParameter(parameter, -80);
}

void PrepareProject(Container& project) {
  // DataInstaller writes this again only when it is given an identity, so without the clearing an
  // older one could remain.
  zeph::Registrator::ActiveGlobalIdentity.clear();
  project.get<Clock>().setScale(1);
  project.get<BundleSystem>().reset();
  project.get<versions::DataLoaderManager>().ClearDataVersions();
  project.get<DeviceWipe>().RunIfOrdered();
  project.get<Mixer>().reset();
  // Follows the reset of the mixer, which could otherwise undo the lowered volumes.
  MuteWhatIsSwitchedOff(project.get<Mixer>(), project.get<Preferences>());
}

}  // namespace ladle
