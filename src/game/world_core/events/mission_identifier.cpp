#include "game/world_core/events/mission_identifier.hpp"

#include <stdexcept>

namespace ladle::world {

MissionIdentifier MissionIdentifier::FromString(std::string_view text) {
  if (text.find('_') == text.npos) throw std::invalid_argument("\"" + std::string(text) + "\" names no mission");
  MissionIdentifier identifier;
  identifier.text_ = text;
  return identifier;
}

}  // namespace ladle::world
