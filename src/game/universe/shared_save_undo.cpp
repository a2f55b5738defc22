#include "game/universe/shared_save_undo.hpp"

#include <tuple>

#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/json.hpp"

namespace ladle::universe {

static const Description& type() {
  return describe<PersistentUniverseStateData>();
}

static std::byte* at(PersistentUniverseStateData& state, const Field& field) {
  return reinterpret_cast<std::byte*>(&state) + field.offset;
}

SharedSaveUndo::SharedSaveUndo(PersistentUniverseStateData& state)
    : state_(state), all_(toJson(state)), before_(Fields()) {}

std::vector<std::string> SharedSaveUndo::Fields() const {
  std::vector<std::string> texts;
  for (const Field& field : type().fields) texts.push_back(toJson(field.type(), at(state_, field)));
  return texts;
}

void SharedSaveUndo::NoteChanges() {
  changed_ = Fields();
}

void SharedSaveUndo::Run() {
  PersistentUniverseStateData old;
  std::ignore = fromJson(old, all_);
  const std::vector<std::string> now = Fields();
  for (std::size_t i = 0; i < now.size(); ++i) {
    const Field& field = type().fields[i];
    if (now[i] != before_[i] && (changed_.empty() || now[i] == changed_[i]))
      copyFields(field.type(), at(old, field), at(state_, field));
  }
}

}  // namespace ladle::universe
