/*
 * Checks what is heard of a running game by reading sound sources and mixer groups after set
 * stretches of game time. The tests start and end the jukebox boost, switch the world off and on,
 * shut and open the volumes and zoom the camera. Fades take time, so the lengths of the runs are
 * chosen to fall before or after the end of a fade.
 */
#include <gmock/gmock.h>

#include "engine/content/content.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/camera.hpp"
#include "engine/scene/scene.hpp"
#include "engine/sound/mixer.hpp"
#include "engine/sound/source.hpp"
#include "foundation/audio/audio_player.hpp"
#include "foundation/audio/zeph_audio_source.hpp"
#include "game/boosts/offers/boost_trials.hpp"
#include "game/presentation/audio/mixer_adjuster.hpp"
#include "game/presentation/audio/music_player.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "support/running_game.hpp"

using namespace ladle;
using namespace ladle::world;

namespace {

struct Music : testing::Test {
  RunningGame game;

  Scene& scene() { return game.Get<Camera>().scene(); }
  // Looks the source up anew in the current scene at each call, through the music player's object.
  SoundSource& tune() {
    return scene().get<QuorAudioMusicPlayer>()->object().getBelow<zeph::ZephAudioSource>()->AudioSource();
  }
};

TEST_F(Music, FadesInAndGivesWayToTheJukebox) {
  ASSERT_NE(scene().roots().at(0)->find("Audio/Music"), nullptr);
  Mixer& mixer = game.Get<Mixer>();
  game.Do("run 2.5");
  EXPECT_TRUE(tune().isHeard());
  EXPECT_EQ(tune().volume(), 1);
  EXPECT_EQ(mixer.group("Show")->factor(), 0);

  // Within 1.1 seconds the tune has stopped and the "Show" group, silent until now, has the factor
  // of the music group.
  game.Get<BoostTrials>().Start(BoostId::JukeboxBoost);
  game.Do("run 1.1");
  EXPECT_FALSE(tune().isPlaying());
  EXPECT_EQ(mixer.group("Show")->factor(), mixer.group("Music")->factor());

  game.Get<BoostTrials>().End(BoostId::JukeboxBoost);
  game.Do("run 1.1");
  EXPECT_TRUE(tune().isHeard());
  // After a run of 1.1 seconds the position is about 1.1, so the tune has begun again from its
  // start.
  EXPECT_NEAR(tune().position(), 1.1, 0.1);

  game.Get<zeph::IAudioPlayer>().WorldClosing();
  game.Do("run 0.1");
  EXPECT_EQ(scene().roots().at(0)->find("Audio/Music"), nullptr);
}

TEST_F(Music, ASoundOfTheJukeboxRingsOnButDoesNotCutTheNextShow) {
  TemporaryFolder folder;
  // The sound loops, so it falls silent only when something stops it, not because the clip has
  // ended.
  folder.write("bass.json", R"({"components": {
    "SoundEmitter": {"loops": true}, "ZephAudioSource": {"audioIdentifier": "Music/tune"},
    "JukeboxLowpassMusicPlayer": {"audioSource": ".", "closeDuration": 1}}})");
  game.Get<Content>().mount(folder.path());
  Object& made = game.Get<Prefabs>().make("bass.json", scene());
  SoundSource& bass = made.get<zeph::ZephAudioSource>()->AudioSource();
  auto playsAfter = [&](const std::string& seconds) {
    game.Do("run " + seconds);
    return bass.isPlaying();
  };
  auto& boosts = game.Get<BoostTrials>();
  EXPECT_FALSE(playsAfter("0.5"));
  boosts.Start(BoostId::JukeboxBoost);
  EXPECT_TRUE(playsAfter("0.5"));
  boosts.End(BoostId::JukeboxBoost);
  // With a closing time of 1 second it still plays 0.5 seconds after the end, and is silent at 0.5
  // + 0.7 = 1.2 seconds.
  EXPECT_TRUE(playsAfter("0.5"));
  EXPECT_FALSE(playsAfter("0.7"));

  auto& player = *made.get<IJukeboxBoostOfferListener>();
  // A new start right after an end must call off the pending stop. The 1.2 seconds below reach
  // past the closing time, when a forgotten stop would have struck.
  player.StateEnded(BoostStateEnum::BoostActive, {});
  player.StateStarted(BoostStateEnum::BoostActive, {});
  EXPECT_TRUE(playsAfter("1.2"));
}

TEST_F(Music, AWorldThatThePlayerIsNotInIsSilent) {
  game.Do("run 1");
  auto& world = game.Get<universe::IWorldManager>();
  SoundSource sizzle(game.Get<Mixer>());
  sizzle.setClip(game.Get<Mixer>().clip("sizzle"));
  sizzle.setLoops(true);
  // The sound belongs to the scene by its id, which is what lets the world silence a source that
  // no object in it holds.
  sizzle.setScene(scene().id());
  sizzle.play();
  SoundSource& music = tune();
  // Off comes first, so the second round proves that both sounds return.
  for (bool isActive : {false, true}) {
    world.SetActive(isActive);
    Loop::current().run(0.2);
    EXPECT_EQ(music.isPlaying(), isActive);
    EXPECT_EQ(sizzle.isHeard(), isActive);
  }
}

TEST_F(Music, VolumesComeBackAlsoInAWorldThatBeganMuted) {
  Mixer& mixer = game.Get<Mixer>();
  auto& adjuster = game.Get<QuorMixerAdjuster>();
  adjuster.CloseMusicVolume();
  adjuster.CloseSFXVolume();
  EXPECT_EQ(mixer.defaultGroup()->factor(), 0) << "buttons too";
  // Injecting again while both volumes are shut makes the adjuster begin in a muted mixer. Opening
  // must still restore -6 and 0, not the muted values it finds there.
  game.driver().container().inject(adjuster);
  adjuster.OpenMusicVolume();
  adjuster.OpenSFXVolume();
  EXPECT_EQ(mixer.parameter("MusicVolume"), -6);
  EXPECT_EQ(mixer.parameter("EffectsVolume"), 0);
}

TEST_F(Music, TheRestaurantIsMuffledFromAfar) {
  game.Do("run 0.1");
  // A small camera size is a near view: at 5 the filter is fully open, at 40 it cuts off below
  // 3000.
  game.Do("console zoom 5");
  EXPECT_EQ(game.Get<Mixer>().group("World")->lowPass(), Voicing::open);
  game.Do("console zoom 40");
  EXPECT_LT(game.Get<Mixer>().group("World")->lowPass(), 3000);
}

}  // namespace
