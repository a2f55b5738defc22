// He takes what a screen gives for nothing and closes it, also one that he has never seen.
#include "app/player/player.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/frame.hpp"
#include "foundation/recovery/crash_ui.hpp"

namespace ladle::player {
namespace {

class Popups final : public Habit {
  bool act(Player& player) override {
    const Ref screen(player.uppermost());
    if (!screen) return false;
    if (screen->getBelow<zeph::CrashUI>() || screen->getAbove<zeph::CrashUI>())
      player.giveUp("the game says that it cannot go on");
    const std::string name = screen->name();
    const Frame& frame = *screen->get<Frame>();
    auto isGone = [&] { return !screen || player.uppermost() != screen.get(); };
    player.expect(name + " to come to rest", [&] { return isGone() || (frame.isOpen() && frame.way() == 1); });
    player.waitUntil([&] { return isGone() || player.canTap(screen.get()); },
                     6);  // it may have something to show first

    // The clouds of a journey may not have left its button yet at the first try.
    for (int tries = 0; tries < 2; ++tries) {
      for (const char* button : {"Dismiss", "Collect", "Claim", "Close", "Open", "Cancel"}) {
        if (isGone()) return true;
        if (Object* found = find(player, *screen, button)) {
          player.tap(*found);
          player.waitUntil(isGone, 1);
        }
      }
      if (!isGone()) player.tapAt({0.5, 0.8});  // a celebration or a backdrop
      if (player.waitUntil(isGone, 3)) return true;
    }
    throw Mishap("expected a way out of " + name);
  }

  static Object* find(const Player& player, Object& object, const std::string& name) {
    if (!object.isActive()) return nullptr;
    if (object.name() == name && object.get<Button>() && player.canTap(&object)) return &object;
    for (auto& child : object.children())
      if (Object* found = find(player, *child, name)) return found;
    return nullptr;
  }
};

const Learned<Popups> popups{"popups", Turn::Dismiss};

}  // namespace
}  // namespace ladle::player
