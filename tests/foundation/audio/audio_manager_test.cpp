/*
 * Plays sounds by addresses of the form collection/clip and checks when collections are held, when
 * sources are reused and what happens to calls that come too early or too late. The fixture wires
 * the audio manager into a container and a scene, then drives a loop on a virtual clock. Tests
 * load the UI collection, start sounds, let time pass with loop.run and look at the manager's
 * sources and the recorded log.
 */
#include "foundation/audio/audio_manager.hpp"

#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/stage.hpp"
#include "engine/sound/mixer.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "kernel/clock.hpp"
#include "support/finish.hpp"
#include "support/loose_assets.hpp"

using namespace ladle;
using namespace ladle::zeph;
using testing::HasSubstr;

namespace {

struct Audio : testing::Test {
  // The order of the members matters: the mixer, the prefabs and the stage are built from the loop
  // and the content above them, and the scene from the stage.
  Loop loop{std::make_unique<VirtualClock>()};
  Content content{assetFolders()};
  Prefabs prefabs{content};
  Mixer mixer{loop.clock(), content};
  Stage stage{loop};
  Container container;
  Scene& scene = stage.open("World");
  AudioManager* audio = nullptr;

  Audio() {
    container.bindInstance(content);
    container.bindInstance(prefabs);
    container.bindInstance(stage);
    container.bindInstance(mixer);
    installLooseAssets(container);
    container.install(scene.add("Audio").add<ZephAudioInstaller>());
    container.start();
    audio = &container.get<AudioManager>();
    // Set once the container has started, so that components added later, as by make, get their
    // dependencies from it.
    scene.setInjector([this](Component& component) { container.inject(component); });
  }

  // Builds an object with one component and fills its fields from JSON while the object is still
  // being assembled. JSON that cannot be read without problems fails the test.
  template <class T>
  T& make(std::string_view fields) {
    auto build = [&](Object& object) { EXPECT_EQ(fromJson(object.add<T>(), fields), JsonProblems()); };
    return *scene.assemble(nullptr, "Sound", build).template get<T>();
  }
  void load() { finish(audio->LoadCollection({}, "UI")); }
  long playing() const { return std::ranges::count_if(audio->Sources(), &SoundSource::isPlaying); }
  // Takes the recorded text and leaves an empty string, so a call shows what was logged since the
  // last one. The cast requires the bound logger to be a RecordingLogger.
  std::string log() { return std::exchange(static_cast<RecordingLogger&>(container.get<IZephLogger>()).lines, {}); }
};

TEST_F(Audio, ACollectionStaysUntilItsLastRelease) {
  load();
  load();
  // Two loads need two releases, so the clip can still be had after the first.
  audio->ReleaseCollection("UI");
  EXPECT_TRUE(audio->GetAudioClip("UI/coin"));
  audio->ReleaseCollection("UI");
  EXPECT_THROW(audio->GetAudioClip("UI/coin"), std::logic_error);

  audio->LoadCollection({}, "UI").forget();
  audio->ReleaseCollection("UI");
  loop.run(1);
  EXPECT_THROW(audio->GetAudioClip("UI/coin"), std::logic_error) << "released before it came";
}

TEST_F(Audio, WrongAddressesPlayNothing) {
  load();
  // An address needs exactly one slash: none or two are an error. "UI/moo" has the right form but
  // names no clip, which is a warning. Refused calls create no source.
  for (auto [address, complaint] : {std::pair{"coin", "E: ZephAudio: Invalid address"},
                                    {"UI/coin/gold", "E: ZephAudio: Invalid address"},
                                    {"UI/moo", "W: ZephAudio: Requested invalid audio clip"}}) {
    finish(audio->PlayAudio(address));
    EXPECT_THAT(log(), HasSubstr(complaint)) << address;
  }
  EXPECT_TRUE(audio->Sources().empty());
}

TEST_F(Audio, SourcesComeBackWhenSilentEvenIfNobodyWaits) {
  load();
  CancelSource waiting;
  for (int i = 0; i < 10; ++i) audio->PlayAudio("UI/level-up", waiting.token()).forget();
  // Ends the waiting, not the sound: all ten go on playing, so the next call needs an eleventh
  // source.
  waiting.cancel();
  audio->PlayAudio("UI/level-up").forget();
  EXPECT_EQ(playing(), 11) << "one that still plays is not handed out";
  loop.run(6);
  // After six seconds the first sounds are over, and eleven new ones fit into the eleven sources
  // that exist.
  for (int i = 0; i < 11; ++i) audio->PlayAudio("UI/coin").forget();
  EXPECT_EQ(audio->Sources().size(), 11u);
  EXPECT_EQ(audio->Sources()[0].group(), mixer.group("Effects"));
}

TEST_F(Audio, APlayerWaitsFiveSecondsForItsCollection) {
  auto& player = make<ZephAudioPlayer>(R"({"audioIdentifier": "UI/level-up"})");
  player.Play();
  loop.run(2);
  // The first call gives up at 5 seconds, which the log shows at 5.5. The second, made at 2, may
  // wait until 7, so it alone plays once the collection is there.
  player.Play();
  loop.run(3.5);
  EXPECT_THAT(log(), HasSubstr("Timed out"));
  load();
  loop.frame();
  EXPECT_EQ(playing(), 1);
}

TEST_F(Audio, AClosingWorldFallsSilentForGood) {
  auto& source = make<ZephAudioSource>(R"({"audioIdentifier": "UI/level-up", "PlayOnReady": true})");
  // Far beyond the five seconds after which a player gives up; the source with PlayOnReady has no
  // such limit.
  loop.run(11);
  load();
  loop.frame();
  EXPECT_TRUE(source.AudioSource().isPlaying()) << "it waits on and on";
  audio->PlayAudio("UI/level-up").forget();
  audio->WorldClosing();
  EXPECT_EQ(playing(), 0);
  // After WorldClosing both ways to play are ignored, but the task of Play must still end, or
  // finish would not get through.
  source.DirectPlay();
  finish(source.Play());
  EXPECT_FALSE(source.AudioSource().isPlaying());
}

}  // namespace
