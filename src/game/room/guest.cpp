/*
 * Plays a guest's visit as one chain of coroutines: in by the door, into the line, to a seat, then
 * order, eat, pay and leave. Each step starts when the one before has ended, and the seat is
 * handed on before he walks out.
 */
#include "game/room/guest.hpp"

#include "engine/scene/scene.hpp"
#include "game/room/restaurant.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"

namespace ladle::room {

FIELDS_OF(Guest, Person)

Restaurant& Guest::restaurant() const {
  return *scene().get<Restaurant>();
}

Task<> Guest::Visit() {
  Restaurant& restaurant = this->restaurant();
  PutAt(restaurant.anyOf("EntryPoints").position(), 0);
  co_await Pass(restaurant.place("RestaurantExitPoints/1"));
  co_await Pass(restaurant.place("RestaurantExitPoints/2"));
  // Nothing is awaited between this test and StandInLine(), so the answer still holds when he
  // joins.
  if (restaurant.isLineFull()) {
    co_await Pass(restaurant.place("QueueIsFullExitPoints/0"));
    co_return co_await Leave();
  }
  Seat* seat = co_await restaurant.StandInLine(*this);
  co_await TakePlace(seat->chair);
  co_await StayAt(*seat);
}

Task<> Guest::StayAt(Seat& seat) {
  Restaurant& restaurant = this->restaurant();
  Act("Sit");
  // Renewed before the order is put in, so that he waits for his own dish and not for one served
  // here earlier.
  seat.served = {};
  restaurant.orders().Put(&seat);
  co_await seat.served;

  Act("Eat");
  co_await seconds(restaurant.random().between(9.f, 15.f));
  // The dish is cleared and paid for before Offer(), because afterwards the seat may belong to the
  // next guest.
  seat.dish.setActive(false);
  restaurant.Pay(seat);
  restaurant.Offer(seat);
  co_await Pass(restaurant.place("RestaurantExitPoints/2"));
  co_await Leave();
}

Task<> Guest::Leave() {
  Restaurant& restaurant = this->restaurant();
  Object& exit = restaurant.anyOf("ExitPoints");
  co_await Pass(restaurant.place(exit.localPosition().x > 0 ? "RestaurantExitPoints/1" : "RestaurantExitPoints/0"));
  co_await Walk(exit.position());
  // Comes last, and nothing touches the guest after it.
  restaurant.GoHome(*this);
}

Task<> Guest::Pass(Ref<Object> place) {
  Random& random = restaurant().random();
  // Up to one unit aside in x and z, with the height kept: a place at x = 4 is passed between 3
  // and 5.
  return Walk(place->position() + glm::vec3(random.between(-1.f, 1.f), 0, random.between(-1.f, 1.f)));
}

}  // namespace ladle::room
