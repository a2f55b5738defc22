#include "game/universe/shared_save_undo.hpp"

#include <algorithm>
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
    : state_(state), old_(toJson(state)), before_(Fields()) {}

std::vector<std::string> SharedSaveUndo::Fields() const {
  std::vector<std::string> texts;
  for (const Field& field : type().fields) texts.push_back(toJson(field.type(), at(state_, field)));
  return texts;
}

void SharedSaveUndo::NoteChanges() {
  begun_ = toJson(state_);
  changed_ = Fields();
}

void SharedSaveUndo::TakeBackRewards(const PersistentUniverseStateData& old, const PersistentUniverseStateData& begun) {
  for (PersistentCurrencyData& balance : state_.persistentCurrencyData) {
    auto before = old.persistentCurrencyData.Find(balance.Identifier());
    auto after = begun.persistentCurrencyData.Find(balance.Identifier());
    if (before && after && before->Amount() != after->Amount())
      balance.SetAmount(std::max(balance.Amount() + before->Amount() - after->Amount(), zeph::BigNum()));
  }
  for (const PersistentPendingRewardData& reward : old.pendingRewards)
    if (!begun.pendingRewards.Find(reward.id) && !state_.pendingRewards.Find(reward.id))
      state_.pendingRewards.Add(reward);
}

void SharedSaveUndo::Run() {
  if (changed_.empty()) NoteChanges();
  PersistentUniverseStateData old, begun;
  std::ignore = fromJson(old, old_);
  std::ignore = fromJson(begun, begun_);
  TakeBackRewards(old, begun);
  const std::vector<std::string> now = Fields();
  for (std::size_t i = 0; i < now.size(); ++i) {
    const Field& field = type().fields[i];
    if (now[i] != before_[i] && now[i] == changed_[i]) copyFields(field.type(), at(old, field), at(state_, field));
  }
}

}  // namespace ladle::universe
