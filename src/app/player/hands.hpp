#pragma once
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include <glm/vec2.hpp>

#include "app/host/host.hpp"
#include "engine/scene/object.hpp"

namespace ladle::player {

/// What he was about to do cannot be done now. He tries again soon.
struct Mishap : std::runtime_error {
  using runtime_error::runtime_error;
};

/// The world in which he began to do something is gone, and all that he had of it.
struct WorldLeft {};

/// The eyes and fingers of a player, and his only way to change anything. Each move takes the time that it would take
/// him, and throws a Mishap where he could not make it.
///
/// A path begins with the name of a screen: "Menu/Panel/Close", "InGame/Footer/Buttons/Shop".
class Hands {
 public:
  explicit Hands(Host& host) : host_(host) {}

  // Looking
  /// The screen that lies above all others, be it one that comes or goes. None while he sees the restaurant alone.
  Object* uppermost() const;
  bool isUppermost(const std::string& screen) const;
  /// None unless it is switched on.
  Object* shown(const std::string& path) const;
  /// The components of a class that are switched on, in all scenes.
  template <class T>
  std::vector<T*> all() const {
    std::vector<T*> found;
    for (auto& scene : host_.stage().scenes())
      for (T* one : scene->template getAll<T>())
        if (one->isActive()) found.push_back(one);
    return found;
  }
  /// Whether it, or something below it, is on the screen, uncovered and ready for a finger.
  bool canTap(const Object* object) const { return object && placeOf(*object); }
  bool canTap(const std::string& path) const { return canTap(shown(path)); }

  // Touching. He gives what is still on its way a moment to arrive.
  void tap(const std::string& path);
  void tap(Object& object);
  /// In shares of the screen.
  void tapAt(glm::vec2 share);
  /// Drags the view of the restaurant until he can tap the thing.
  void tapInTheWorld(Object& object);
  /// Drags a RecyclingList until he can tap that part of an item's row.
  void tapInList(const std::string& list, int item, const std::string& part);
  /// Drags the ScrollView that it lies in up or down until he can tap it.
  void tapInScrollView(const std::string& path);

  // Waiting
  void wait(double seconds);
  /// Whether it came true in that time.
  bool waitUntil(const std::function<bool()>& isSo, double seconds);
  /// The same, but that it does not is a Mishap: "expected `what`".
  void expect(const std::string& what, const std::function<bool()>& isSo, double seconds = 2);

 protected:
  /// Waits for one if the game is on its way there, and answers whether he is in one.
  bool enterWorld();
  Host& host_;

 private:
  std::optional<glm::vec2> placeOf(const Object& object) const;
  void tapWhenThere(const std::string& name, const std::function<const Object*()>& find);
  void drag(glm::vec2 from, glm::vec2 by);
  void stayInWorld() const;

  Ref<universe::WorldManager> world_;
};

}  // namespace ladle::player
