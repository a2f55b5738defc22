#include <memory>
#include <string>

#include <benchmark/benchmark.h>

#include "app/host/host.hpp"
#include "engine/assets/asset_folders.hpp"
#include "engine/gpu/world_frame.hpp"
#include "engine/mesh/meshes.hpp"
#include "engine/motion/animator.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "game/room/restaurant.hpp"
#include "kernel/clock.hpp"

using namespace ladle;

namespace {

/// The game's own room with 60 guests on their way, and 300 animated things in all.
class BusyRoom {
 public:
  static constexpr int guests = 60, animated = 300;

  BusyRoom() {
    while (!host_.activeWorld()) host_.loop().frame();
    auto& restaurant = *room().get<room::Restaurant>();
    restaurant.SetPace(guests, 0.2f);
    host_.loop().run(180);
    std::size_t count = room().getAll<Animator>().size();
    for (; count < animated; ++count) {
      Object& dancer = host_.prefabs().make("prefabs/people/person.json", room());
      dancer.setPosition({float(count % 20) - 10, 0, 28 + float(count / 20) * 0.5f});
      dancer.get<Animator>()->setTrigger("Walk");
    }
    host_.loop().run(20);
    if (restaurant.guestsHere() < guests * 9 / 10) throw std::runtime_error("the room stays empty");
  }

  void frame() { host_.loop().frame(); }

  /// What the main thread does for a picture before the graphics device takes over.
  void look() {
    picture_.clear();
    auto& views = room().part<Views>();
    for (MeshView* mesh : views.meshes) mesh->addTo(picture_.meshes, meshes_);
    for (ParticleView* particles : views.particles) particles->addTo(picture_, {});
  }
  std::size_t objects() const { return picture_.meshes.size(); }

 private:
  Scene& room() { return *host_.stage().scenes().back(); }

  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / "copper-ladle-bench";
  Host host_{std::make_unique<VirtualClock>(), {folder_, assetFolders(), 1, {}, {}}};
  Meshes meshes_{host_.content()};
  WorldFrame picture_;
};

}  // namespace

/// From the program's start to the first frame with the restaurant in it, for a player who has played before.
/// The content is packed, as his is.
static void startToFirstFrame(benchmark::State& state) {
  auto folder = std::filesystem::temp_directory_path() / "copper-ladle-bench-start";
  for (auto _ : state) {
    Host host(std::make_unique<VirtualClock>(),
              {folder, {packedFolder() / "carried"}, 1, {}, {}, packedFolder() / "cloud"});
    while (!host.activeWorld()) host.loop().frame();
    state.PauseTiming();
    host.leave();
    state.ResumeTiming();
  }
}
BENCHMARK(startToFirstFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

/// A frame of the room where nothing is drawn. "played" is how many seconds of the game pass in one.
static void roomHeadless(benchmark::State& state) {
  BusyRoom room;
  for (auto _ : state) room.frame();
  state.counters["played"] = benchmark::Counter(double(state.iterations()) / 60, benchmark::Counter::kIsRate);
}
BENCHMARK(roomHeadless)->Unit(benchmark::kMicrosecond);

/// The same with every pose worked out and every object listed for the graphics device.
static void roomSeen(benchmark::State& state) {
  BusyRoom room;
  for (auto _ : state) {
    room.frame();
    room.look();
  }
  state.counters["objects"] = double(room.objects());
}
BENCHMARK(roomSeen)->Unit(benchmark::kMicrosecond);
