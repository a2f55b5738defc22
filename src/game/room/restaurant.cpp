#include "game/room/restaurant.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/scene/scene.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "game/room/guest.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"

namespace ladle::room {

FIELDS(Restaurant, (most_, "guests"), (pause_, "secondsBetween"), seatedAtStart_)

void Restaurant::Inject(Owned<zeph::ITrackableAssetProvider> assets, Random& random, Mixer& mixer) {
  assets_ = std::move(assets);
  random_ = &random;
  mixer_ = &mixer;
}

void Restaurant::created() {
  places_ = object().find("Places");
  guests_ = std::make_unique<Pool<Guest>>(
      [this, prefab = assets_->Load<Prefab>("guest")] {
        Guest* guest = prefab->make(scene()).get<Guest>();
        return std::shared_ptr<Guest>(guest, [](Guest*) {});  // the scene's own
      },
      PoolSettings());
}

void Restaurant::started() {
  for (auto& spot : object().find("Dining room/TablePoints")->children())
    if (Object* table = spot->find("Table")) SetTable(*table);
  for (int i = 0; i < seatedAtStart_ && !free_.empty(); ++i) {
    Seat& seat = *free_[random_->index(free_.size())];
    std::erase(free_, &seat);
    Guest& guest = Invite();
    guest.PutAt(seat.chair.position(), yawOf(seat.chair.forward()));
    guest.StayAt(seat).forget();
  }
  Open().forget();
}

void Restaurant::SetTable(Object& table) {
  for (std::string number : {"1", "2"}) {
    Object& place = *table.find("PlatePoint/PlatePoint" + number);
    Object& dish = assets_->Load<Prefab>("dish")->make(scene(), &place);
    dish.setActive(false);
    seats_.push_back(
        std::unique_ptr<Seat>(new Seat{*table.find("Chair " + number), place, *table.find("WaiterPoint"), dish, {}}));
    free_.push_back(seats_.back().get());
  }
}

Object& Restaurant::place(std::string_view name) const {
  return *places_->find(name);
}

Object& Restaurant::anyOf(std::string_view places) {
  auto& all = place(places).children();
  return *all[random_->index(all.size())];
}

Seat& Restaurant::anySeat() {
  return *seats_[random_->index(seats_.size())];
}

// Guests

Task<> Restaurant::Open() {
  while (true) {
    co_await seconds(pause_ * random_->between(0.5f, 1.5f));
    if (guestsHere() < most_) Invite().Visit().forget();
  }
}

Guest& Restaurant::Invite() {
  Guest& guest = guests_->spawn();
  guest.object().setActive(true);
  guest.Dress(*random_);
  return guest;
}

void Restaurant::GoHome(Guest& guest) {
  guest.object().setActive(false);
  guests_->despawn(guest);
}

bool Restaurant::isLineFull() const {
  return line_.size() == place("CustomerQueuePoints").children().size();
}

Completion<Seat*> Restaurant::StandInLine(Guest& guest) {
  Completion<Seat*> turn;
  line_.push_back({&guest, turn});
  if (!free_.empty()) {
    Seat* seat = free_[random_->index(free_.size())];
    std::erase(free_, seat);
    Offer(*seat);
  } else {
    guest.TakePlace(place("CustomerQueuePoints").children()[line_.size() - 1].get()).forget();
  }
  return turn;
}

void Restaurant::Offer(Seat& seat) {
  if (line_.empty()) return free_.push_back(&seat);
  auto turn = line_.front().second;
  line_.erase(line_.begin());
  auto& points = place("CustomerQueuePoints").children();
  for (std::size_t i = 0; i < line_.size(); ++i) line_[i].first->TakePlace(points[i].get()).forget();
  turn.set(&seat);
}

void Restaurant::Pay(const Seat& seat) {
  ++guestsServed_;
  mixer_->play("coins", {.group = mixer_->group("World"), .volume = 0.4f, .scene = scene().id()});
  seat.place.parent()->getBelow<ParticleView>()->play();
}

}  // namespace ladle::room
