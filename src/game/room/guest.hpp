#pragma once
#include "game/room/person.hpp"

namespace ladle::room {

class Restaurant;
struct Seat;

/// Comes to eat. If the line is full he goes home hungry.
class Guest final : public Person {
 public:
  Task<> Visit();
  /// From sitting down on. He stands at the chair.
  Task<> StayAt(Seat& seat);

 private:
  DESCRIBED(Guest);
  Restaurant& restaurant() const;
  /// People don't all walk on the same line.
  Task<> Pass(Ref<Object> place);
  Task<> Leave();
};

}  // namespace ladle::room
