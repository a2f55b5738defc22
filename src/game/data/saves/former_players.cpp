#include "game/data/saves/former_players.hpp"

#include <algorithm>
#include <tuple>

#include "engine/device/preferences.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "kernel/json.hpp"

namespace ladle::inline data {

FIELDS(FormerPlayer, player, user, purchases, savesFollow)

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

FormerPlayer& FindOrAdd(List& list, const std::string& player, const std::string& user) {
  auto isHe = [&](const FormerPlayer& known) { return known.player == player && known.user == user; };
  const auto known = std::ranges::find_if(list.players, isHe);
  return known != list.players.end() ? *known : *list.players.insert(known, {player, user});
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
  FindOrAdd(list, player, user);
  preferences.set(key, toJson(list));
}

void Rename(Preferences& preferences, const std::string& player, const std::string& user) {
  List list = Read(preferences);
  FindOrAdd(list, player, user).savesFollow = true;
  preferences.set(key, toJson(list));
}

void SavesHaveFollowed(Preferences& preferences, const FormerPlayer& player) {
  List list = Read(preferences);
  FindOrAdd(list, player.player, player.user).savesFollow = false;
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
