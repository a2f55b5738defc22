#pragma once
#include <deque>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "kernel/completion.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/pool.hpp"

namespace ladle::room {

class Guest;

/// A chair at a table, and the dish that comes and goes with its guests.
struct Seat {
  Object &chair, &place, &waiterPoint, &dish;
  Completion<> served;
};

/// Things that are handed over in the order they came, to whoever has waited longest.
template <class T>
class Counter {
 public:
  void Put(T thing) {
    if (takers_.empty()) return things_.push_back(std::move(thing));
    auto taker = std::move(takers_.front());
    takers_.pop_front();
    taker.set(std::move(thing));
  }
  Completion<T> Take() {
    Completion<T> taking;
    if (things_.empty()) {
      takers_.push_back(taking);
    } else {
      taking.set(std::move(things_.front()));
      things_.pop_front();
    }
    return taking;
  }

 private:
  std::deque<T> things_;
  std::deque<Completion<T>> takers_;
};

/// The plain script that brings guests through the room, until the game's own rules do. Guests wait in line for a seat,
/// cooks cook for whoever sits down, waiters bring it.
class Restaurant final : public Component {
 public:
  INJECT(Restaurant, (Owned<zeph::ITrackableAssetProvider> assets, Random& random, Mixer& mixer));

  Random& random() { return *random_; }
  /// One of the places that the room names, "EntrancePoint" or "ExitPoints/0".
  Object& place(std::string_view name) const;
  Object& anyOf(std::string_view places);
  Seat& anySeat();

  bool isLineFull() const;
  /// The guest walks up the line until he gets a seat.
  Completion<Seat*> StandInLine(Guest& guest);
  void Offer(Seat& seat);
  void Pay(const Seat& seat);
  void GoHome(Guest& guest);

  Counter<Seat*>& orders() { return orders_; }
  Counter<Seat*>& dishes() { return dishes_; }

  /// At most so many guests at once, and so many seconds between two.
  void SetPace(int guests, float secondsBetween) {
    most_ = guests;
    pause_ = secondsBetween;
  }
  /// Since the room opened.
  int guestsServed() const { return guestsServed_; }
  int guestsHere() const { return int(guests_->active()); }

 private:
  DESCRIBED(Restaurant);
  void created() override;
  void started() override;
  void SetTable(Object& table);
  Task<> Open();
  Guest& Invite();

  int most_ = 30, seatedAtStart_ = 0;
  float pause_ = 2;  // seconds between guests

  Owned<zeph::ITrackableAssetProvider> assets_;
  Random* random_ = nullptr;
  Mixer* mixer_ = nullptr;
  Object* places_ = nullptr;
  std::unique_ptr<Pool<Guest>> guests_;
  std::vector<std::unique_ptr<Seat>> seats_;
  std::vector<Seat*> free_;
  std::vector<std::pair<Guest*, Completion<Seat*>>> line_;
  Counter<Seat*> orders_, dishes_;
  int guestsServed_ = 0;
};

}  // namespace ladle::room
