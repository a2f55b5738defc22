/*
 * Makes an emitter from JSON and follows whether its source plays while its object is switched off
 * and on and its scene is silenced. The scene's injector passes components to the container that
 * holds the mixer, so it is set before the emitter is assembled.
 */
#include "engine/world/sound_emitter.hpp"

#include <gtest/gtest.h>

#include "engine/content/content.hpp"
#include "engine/scene/stage.hpp"
#include "engine/sound/mixer.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/json.hpp"
#include "kernel/loop.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

TEST(SoundEmitter, SoundsAsItsTextSaysWhileItsObjectIsActive) {
  TemporaryFolder folder;
  folder.write("mixer.json", R"({"groups": [{"name": "World"}]})");
  using std::literals::operator""s;
  // The s suffix keeps the whole literal, zero bytes included; made from a plain char pointer, the
  // string would end at the first of them.
  auto second = "RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x64\0\0\0\xc8\0\0\0\2\0\x10\0data\xc8\0\0\0"s;
  folder.write("sounds/sizzle.wav", second + std::string(200, '\0'));
  Loop loop(std::make_unique<VirtualClock>());
  Content content({folder.path()});
  Mixer mixer(loop.clock(), content);
  Container container;
  container.bindInstance(mixer);
  container.start();
  Stage stage(loop);
  Scene& scene = stage.open("Room");
  scene.setInjector([&](Component& component) { container.inject(component); });

  Object& stove = scene.assemble(nullptr, "stove", [](Object& object) {
    auto text = R"({"sound": "sizzle", "group": "World", "volume": 0.5, "loops": true, "playsAtOnce": true})";
    EXPECT_EQ(fromJson(object.add<SoundEmitter>(), text), JsonProblems());
  });
  auto& emitter = *stove.get<SoundEmitter>();
  loop.run(1.5);
  EXPECT_TRUE(emitter.source().isPlaying());
  EXPECT_EQ(emitter.source().group(), mixer.group("World"));
  EXPECT_EQ(emitter.source().volume(), 0.5f);
  stove.setActive(false);
  EXPECT_FALSE(emitter.source().isPlaying());
  // The method is looked up by its name, and calling it on an inactive object must start nothing.
  findMethod(emitter, "play")();
  EXPECT_FALSE(emitter.source().isPlaying()) << "nothing is heard of what is not there";
  stove.setActive(true);
  EXPECT_TRUE(emitter.source().isPlaying());
  // The object stays active here, so it is the mixer alone that ends the sound.
  mixer.stopScene(scene.id());
  EXPECT_FALSE(emitter.source().isPlaying());
}
