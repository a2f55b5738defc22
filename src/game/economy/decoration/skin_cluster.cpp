/*
 * Lists the members of SkinData and SkinCluster for the descriptions that both structs declare
 * with DESCRIBED; the names and their order match the structs, and a renamed member must be
 * renamed here too.
 */
#include "game/economy/decoration/skin_cluster.hpp"

#include "kernel/class.hpp"

namespace ladle::world::inline decorations {

CLASS_SPACE("World.BixWorld.Customization.SkinSystem")

FIELDS(SkinData, skinID, skinName, skinDescription, skinIcon, showInUI, isDirty, sprite, mesh, material, objectAddress,
       shaderUV)
FIELDS(SkinCluster, clusterID, clusterName, clusterDescription, clusterSprite, excludeFromInspection, restaurantZone,
       skins)

}  // namespace ladle::world::inline decorations
