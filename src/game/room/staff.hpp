#pragma once
#include "engine/forward.hpp"
#include "engine/scene/object.hpp"
#include "game/room/person.hpp"

namespace ladle::room {

/// Cooks one dish after the other and puts them on the pass.
class Cook final : public Person {
 private:
  DESCRIBED(Cook);
  void started() override;
  Task<> Work();

  std::vector<std::string> dishes_;  // "soup" is meshes/food/soup.json
  Ref<Object> counter_;              // where his dishes wait for the waiter
  Ref<ParticleView> steam_;
  Ref<SoundEmitter> sizzle_;
};

/// Brings dishes from the pass to the guests.
class Waiter final : public Person {
 private:
  DESCRIBED(Waiter);
  void started() override;
  Task<> Work();

  Ref<Object> waitingPoint_, tray_;
};

/// Sweeps here and there.
class Cleaner final : public Person {
 private:
  DESCRIBED(Cleaner);
  void started() override;
  Task<> Work();
};

}  // namespace ladle::room
