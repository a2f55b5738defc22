/*
 * Has the bundle system give up its downloads when SaveTrouble reports a change and is on.
 */
#include "game/composition/room_for_saves.hpp"

#include "engine/bundles/bundle_system.hpp"
#include "game/data/saves/save_trouble.hpp"

namespace ladle {

RoomForSaves::RoomForSaves(SaveTrouble& trouble, BundleSystem& bundles)
    : listening_(trouble.RegisterToChange([&] {
        // A change alone is not enough: while the trouble is off, downloads go on.
        if (trouble.IsOn()) bundles.giveUpDownloads();
      })) {}

}  // namespace ladle
