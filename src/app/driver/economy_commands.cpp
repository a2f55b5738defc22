// The economy, played without its people.
#include "app/driver/command.hpp"
#include "app/driver/driver.hpp"
#include "app/host/host.hpp"
#include "app/rehearsal/paper_service.hpp"
#include "app/rehearsal/thrifty_player.hpp"

namespace ladle {
namespace {

/// As long as it lives, the scenes rest and time passes in long steps.
class StandStill {
 public:
  StandStill(Stage& stage, VirtualClock& clock) : clock_(clock) {
    for (auto& scene : stage.scenes())
      for (auto& root : scene->roots())
        if (root->isActive()) resting_.emplace_back(*root);
    for (auto& root : resting_) root->setActive(false);
    clock_.setStep(0.1);
  }
  ~StandStill() {
    clock_.setStep(1.0 / 60);
    for (auto& root : resting_)
      if (root) root->setActive(true);
  }

 private:
  VirtualClock& clock_;
  std::vector<Ref<Object>> resting_;
};

/// Guests are served on paper, while the people in the room stand still.
void playEconomy(Driver& driver, Words& words, JsonNode& answer) {
  double time = words.seconds();
  Container& world = driver.container();
  Loop& loop = driver.host().loop();
  StandStill room(driver.host().stage(), static_cast<VirtualClock&>(loop.clock()));
  auto service = makeOwned<rehearsal::PaperService>(world);
  rehearsal::ThriftyPlayer player(world);
  for (double end = loop.clock().time() + time; loop.clock().time() < end; loop.run(1)) player.Look();

  JsonNode purchases = JsonNode::list();
  for (auto& one : player.Purchases()) {
    JsonNode purchase = JsonNode::object();
    purchase.set("second", int(one.time));
    purchase.set("what", one.what);
    purchase.set("price", one.price.ToString());
    purchase.set("level", one.level);
    purchases.add(std::move(purchase));
  }
  answer.set("purchases", std::move(purchases));
}

const Commands commands{{"play-economy", "SECONDS", playEconomy}};

}  // namespace
}  // namespace ladle
