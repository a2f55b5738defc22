#include "game/room/staff.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "engine/world/sound_emitter.hpp"
#include "game/room/restaurant.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"

namespace ladle::room {

FIELDS_OF(Cook, Person, dishes_, counter_, steam_, sizzle_)
FIELDS_OF(Waiter, Person, waitingPoint_, tray_)
FIELDS_OF(Cleaner, Person)

namespace {

void put(Object& dish, Object& on) {
  dish.setParent(&on, Object::Keep::LocalPose);
  dish.setLocalPosition({0, 0, 0});
}

}  // namespace

// Without a restaurant they only stand there, as when a tool shows them alone.

void Cook::started() {
  if (scene().get<Restaurant>()) Work().forget();
}
void Waiter::started() {
  if (scene().get<Restaurant>()) Work().forget();
}
void Cleaner::started() {
  if (scene().get<Restaurant>()) Work().forget();
}

Task<> Cook::Work() {
  Restaurant& restaurant = *scene().get<Restaurant>();
  while (true) {
    Seat* seat = co_await restaurant.orders().Take();
    Act("Work");
    steam_->play();
    sizzle_->play();
    co_await seconds(restaurant.random().between(3.f, 6.f));
    Act("Idle");
    steam_->stop();
    sizzle_->stop();
    co_await nextFrameWhen([this] { return counter_->children().empty(); });
    Object& food = *seat->dish.find("Food");
    food.get<MeshView>()->setMesh("meshes/food/" + dishes_[restaurant.random().index(dishes_.size())] + ".json");
    put(seat->dish, *counter_);
    seat->dish.setActive(true);
    punchScale(seat->dish, glm::vec3(0.25f), 0.3);
    restaurant.dishes().Put(seat);
  }
}

Task<> Waiter::Work() {
  Restaurant& restaurant = *scene().get<Restaurant>();
  while (true) {
    auto next = restaurant.dishes().Take();
    if (!next.isDone()) co_await TakePlace(waitingPoint_);
    Seat* seat = co_await next;
    co_await Walk(seat->dish.position() - glm::vec3(0, 0, 1.4f));
    put(seat->dish, *tray_);
    isCarrying_ = true;
    tray_->setActive(true);
    co_await Walk(seat->waiterPoint.position());
    put(seat->dish, seat->place);
    isCarrying_ = false;
    tray_->setActive(false);
    seat->served.set();
  }
}

Task<> Cleaner::Work() {
  Restaurant& restaurant = *scene().get<Restaurant>();
  while (true) {
    co_await Walk(restaurant.anySeat().waiterPoint.position());
    Act("Sweep");
    co_await seconds(restaurant.random().between(3.f, 7.f));
  }
}

}  // namespace ladle::room
