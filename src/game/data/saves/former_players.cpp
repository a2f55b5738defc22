#include "game/data/saves/former_players.hpp"

#include <algorithm>
#include <tuple>

#include "engine/device/preferences.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "kernel/json.hpp"

namespace ladle::inline data {

FIELDS(FormerPlayer, player, user, purchases)

namespace FormerPlayers {
namespace {

constexpr const char *key = "FormerPlayers", *newsKey = "PlayerHasReturned";

struct List {
  std::vector<FormerPlayer> players;
  DESCRIBED(List);
};
FIELDS(List, players)

List Read(const Preferences& preferences) {
  List list;
  std::ignore = fromJson(list, preferences.text(key, "{}"));
  return list;
}

bool IsLeaving(const FormerPlayer& player) {
  return player.user.empty();
}

}  // namespace

void Leave(Preferences& preferences, const std::string& player, const PersistentUniverseStateData& universe) {
  List list = Read(preferences);
  list.players.push_back({player, "", PurchasesMissingIn({}, universe)});
  preferences.set(key, toJson(list));
}

void Stay(Preferences& preferences) {
  List list = Read(preferences);
  if (std::erase_if(list.players, IsLeaving) > 0) preferences.set(key, toJson(list));
}

void Arrive(Preferences& preferences, const std::string& user) {
  List list = Read(preferences);
  if (std::ranges::none_of(list.players, IsLeaving)) return;
  for (FormerPlayer& player : list.players)
    if (IsLeaving(player)) player.user = user;
  preferences.set(key, toJson(list));
}

void Remember(Preferences& preferences, const std::string& player, const std::string& user) {
  List list = Read(preferences);
  auto isKnown = [&](const FormerPlayer& known) { return known.player == player && known.user == user; };
  if (std::ranges::any_of(list.players, isKnown)) return;
  list.players.push_back({player, user});
  preferences.set(key, toJson(list));
}

void NoteReturn(Preferences& preferences) {
  preferences.set(newsKey, 1);
}

bool TakeNewsOfReturn(Preferences& preferences) {
  const bool isNews = preferences.has(newsKey);
  if (isNews) preferences.remove(newsKey);
  return isNews;
}

std::vector<FormerPlayer> Of(const Preferences& preferences, const std::string& user) {
  List list = Read(preferences);
  std::erase_if(list.players, [&](const FormerPlayer& player) { return player.user != user; });
  return std::move(list.players);
}

bool IsKnown(const Preferences& preferences, const std::string& player) {
  return std::ranges::count(Read(preferences).players, player, &FormerPlayer::player) > 0;
}

}  // namespace FormerPlayers

}  // namespace ladle::inline data
