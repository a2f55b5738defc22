#include "foundation/missions/mission_base.hpp"

#include <stdexcept>

#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/value.hpp"

namespace ladle::zeph::inline mission {

CLASS_SPACE("ZephPlugins.ZephMission.Usage")

FIELDS(MissionBase, identifier_)

std::string MissionBase::Serialize(const std::shared_ptr<MissionBase>& mission) {
  return std::string(classOf(*mission).name) + "~" + Value(mission).text();
}

std::shared_ptr<MissionBase> MissionBase::Deserialize(std::string_view text) {
  std::string_view name = text.substr(0, text.find('~'));
  if (name.empty()) return nullptr;
  std::string_view json = text.substr(std::min(name.size() + 1, text.size()));
  // Saves come from outside, so they may only make what is a mission.
  const Class* type = findClass(name);
  if (!type || !type->is(classOf<MissionBase>())) {
    console::error("Registered Type of MissionAttribute for " + std::string(name) + " is null");
    return nullptr;
  }
  try {
    return Value::fromText(*type->description, json).to<std::shared_ptr<MissionBase>>();
  } catch (const std::exception& failure) {
    console::error("Invalid mission string: " + std::string(json));
    console::error(failure.what());
    return nullptr;
  }
}

}  // namespace ladle::zeph::inline mission
