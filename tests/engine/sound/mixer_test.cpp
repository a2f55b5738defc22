/*
 * Tests a Mixer and its sources both by the numbers they report and by the samples they send out.
 * The Sounds fixture writes a mixer.json and WAV tones into a temporary folder, and its frames()
 * ticks a virtual clock by 0.1 s before each mixer update. Heard adds speakers that render into
 * memory; its listen() updates the mixer, renders 0.1 s and ticks last, so sound and clock advance
 * together. Other tests deal with bad files, a real device on its own thread, one that hangs and
 * one that comes and goes.
 */
#include "engine/sound/mixer.hpp"

#include <cmath>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <numbers>
#include <set>
#include <thread>

#include <gtest/gtest.h>

#include "engine/content/content.hpp"
#include "engine/sound/clip.hpp"
#include "engine/sound/source.hpp"
#include "kernel/clock.hpp"
#include "kernel/console.hpp"
#include "support/temporary_folder.hpp"

using namespace ladle;

namespace {

using Clip = std::shared_ptr<const SoundClip>;

// Puts the lowest byte first, as WAV files want it: bytes(3, 4) gives 03 00 00 00. With a count of
// 2 the upper half is dropped, which leaves a negative sample in its 16-bit form.
std::string bytes(std::uint32_t value, int count) {
  std::string text;
  for (int i = 0; i < count; ++i) text += char(value >> (8 * i));
  return text;
}

class Sounds : public testing::Test {
 protected:
  Sounds() {
    console::setEcho(console::Echo::Off);
    // Parents stand before their children here; a group whose parent has not come yet is reported
    // as a fault.
    folder.write("mixer.json", R"({"groups": [
        {"name": "Master", "parameter": "MasterVolume"},
        {"name": "Music", "parent": "Master", "volume": -6, "parameter": "MusicVolume"},
        {"name": "Effects", "parent": "Master", "parameter": "EffectsVolume"},
        {"name": "World", "parent": "Effects", "volume": -6, "lowPassParameter": "WorldLowPass"}],
        "snapshots": [{"name": "Day"}, {"name": "Night", "volumes": {"Music": -80}}]})");
  }
  ~Sounds() override { console::setEcho(console::Echo::All); }

  /// A tone of half the highest volume, so long.
  Clip tone(double seconds, double hertz = 500) {
    constexpr int rate = 48000;
    std::string data;
    // Adding a half rounds to the nearest sample, as a product like 0.35 * 48000 may land just
    // below a whole number.
    for (int i = 0; i < int(seconds * rate + 0.5); ++i) {
      // 16384 is half of 32768, the full scale of 16 bits, so a tone peaks at 0.5.
      data += bytes(std::uint32_t(std::lround(16384 * std::sin(2 * std::numbers::pi * hertz * i / rate))), 2);
    }
    // The LIST chunk has an odd length of 3 and is followed by one filler byte, the exclamation
    // mark, so a reader must skip unknown chunks and round their size up to find fmt. The header
    // comes to 56 bytes in all.
    std::string head = "RIFF" + bytes(0, 4) + "WAVELIST" + bytes(3, 4) + "odd!fmt " + bytes(16, 4) + bytes(1, 2) +
                       bytes(1, 2) + bytes(rate, 4) + bytes(rate * 2, 4) + bytes(2, 2) + bytes(16, 2) + "data" +
                       bytes(std::uint32_t(data.size()), 4);
    // The running number gives each tone its own file, so a later tone does not overwrite an
    // earlier one.
    return std::make_shared<SoundClip>(folder.write(std::to_string(++made) + ".wav", head + data).string());
  }
  void frames(Mixer& mixer, int count) {
    for (int i = 0; i < count; ++i) {
      clock.tick();
      mixer.update();
    }
  }

  TemporaryFolder folder;
  int made = 0;
  VirtualClock clock{Utc(), 0.1};
  Content content{{folder.path()}};
};

TEST_F(Sounds, GroupsMultiplyDownTheTree) {
  Mixer mixer(clock, content);
  // World has -6 dB and its parents 0, and 10^(-6/20) is 0.501.
  EXPECT_NEAR(mixer.group("World")->factor(), 0.501, 0.001);
  EXPECT_TRUE(mixer.setParameter("EffectsVolume", -20));
  // Decibels add up along the path: -6 and -20 make -26, a factor of 0.0501.
  EXPECT_NEAR(mixer.group("World")->factor(), 0.0501, 0.0001);
  EXPECT_NEAR(mixer.group("Music")->factor(), 0.501, 0.001);
  EXPECT_TRUE(mixer.setParameter("MasterVolume", -80));
  // -80 dB counts as silence: exactly 0, not the 0.0001 that the formula would give.
  EXPECT_EQ(mixer.group("World")->factor(), 0);
  EXPECT_EQ(mixer.parameter("MusicVolume"), -6);
  // Parameters go by their own names, not by those of groups, and World names just one for its low
  // pass.
  EXPECT_FALSE(mixer.setParameter("World", 0));
  EXPECT_FALSE(mixer.parameter("World"));
}

TEST_F(Sounds, SnapshotsFadeFromWhereTheyAreAndLeaveTheVolumesAlone) {
  Mixer mixer(clock, content);
  mixer.setParameter("MusicVolume", 0);
  EXPECT_FALSE(mixer.fadeToSnapshot("Noon", 1));
  mixer.fadeToSnapshot("Night", 1);
  frames(mixer, 5);
  // The fade is even in power, not in amplitude: halfway from 1 to 0 the factor is the root of
  // 0.5, which is 0.707.
  EXPECT_NEAR(mixer.group("Music")->factor(), 0.707, 0.01);
  mixer.fadeToSnapshot("Day", 1);
  frames(mixer, 5);
  // Starts from the power of 0.5 just reached; halfway to 1 that is 0.75, whose root is 0.866.
  EXPECT_NEAR(mixer.group("Music")->factor(), 0.866, 0.01);
  EXPECT_EQ(mixer.parameter("MusicVolume"), 0);
}

TEST_F(Sounds, SourcesRunOnTheClockWithoutADevice) {
  Mixer mixer(clock, content);
  SoundSource source(mixer);
  source.play();
  EXPECT_FALSE(source.isPlaying()) << "there is no clip yet";
  source.setClip(tone(1));
  source.play();
  clock.setScale(0);  // sounds go on in a stopped game
  frames(mixer, 4);
  EXPECT_NEAR(source.position(), 0.4, 1e-9);
  source.setPitch(2);
  frames(mixer, 1);
  // At pitch 2 one tick of 0.1 s moves the position by 0.2.
  EXPECT_NEAR(source.position(), 0.6, 1e-9);
  source.pause();
  frames(mixer, 5);
  EXPECT_FALSE(source.isPlaying());
  source.play();
  EXPECT_NEAR(source.position(), 0.6, 1e-9);
  // Two ticks at pitch 2 add 0.4 to 0.6 and reach the end of the one-second clip, without an
  // update between them.
  clock.tick();
  clock.tick();
  EXPECT_FALSE(source.isPlaying()) << "over before the mixer looks";
  EXPECT_EQ(source.position(), 0);
  mixer.update();
  EXPECT_EQ(source.position(), 0);

  source.setPitch(1);
  source.setPosition(0.5);
  source.setLoops(true);
  source.play();
  frames(mixer, 27);
  // 0.5 plus 27 ticks makes 3.2 s, which after three turns of the clip is 0.2.
  EXPECT_NEAR(source.position(), 0.2, 1e-6);
  source.play();
  EXPECT_EQ(source.position(), 0) << "played again, it begins anew";
  source.stop();
  EXPECT_FALSE(source.isPlaying());
}

TEST_F(Sounds, ADetunedOneVariesButSoundsThatBeginTogetherStayAlike) {
  Mixer mixer(clock, content);
  SoundSource one(mixer), other(mixer);
  std::set<float> pitches;
  for (auto* source : {&one, &other}) {
    source->setClip(tone(0.1));
    source->setDetune(12);
  }
  for (int i = 0; i < 20; ++i) {
    frames(mixer, 1);
    one.play();
    other.play();
    EXPECT_EQ(one.pitch(), other.pitch());
    // Twelve semitones are an octave, so the pitch may go from half to double.
    EXPECT_TRUE(one.pitch() >= 0.5f && one.pitch() <= 2);
    pitches.insert(one.pitch());
  }
  // Twenty starts in different frames must give more than 15 different pitches, or the detuning
  // hardly varies.
  EXPECT_GT(pitches.size(), 15u);
}

TEST_F(Sounds, APausedListenerHoldsAllButThoseThatIgnoreIt) {
  Mixer mixer(clock, content);
  SoundSource held(mixer), free(mixer);
  free.setIgnoresPause(true);
  for (SoundSource* source : {&held, &free}) {
    source->setClip(tone(1));
    source->play();
  }
  frames(mixer, 2);
  mixer.setPaused(true);
  frames(mixer, 3);
  // A source held by the pause still counts as playing; it is merely not heard, and its position
  // stands still.
  EXPECT_TRUE(held.isPlaying());
  EXPECT_FALSE(held.isHeard());
  EXPECT_TRUE(free.isHeard());
  EXPECT_NEAR(held.position(), 0.2, 1e-9);
  EXPECT_NEAR(free.position(), 0.5, 1e-9);
  mixer.setPaused(false);
  frames(mixer, 1);
  EXPECT_NEAR(held.position(), 0.3, 1e-9);
}

TEST_F(Sounds, TheMostImportantOnesAreHeard) {
  // Replaces the fixture's settings before the mixer is made, leaving two voices for four sources.
  folder.write("mixer.json", R"({"voices": 2})");
  Mixer mixer(clock, content);
  std::vector<std::unique_ptr<SoundSource>> sources;
  auto add = [&](float volume, int priority) -> SoundSource& {
    auto& source = *sources.emplace_back(std::make_unique<SoundSource>(mixer));
    source.setClip(tone(2));
    source.setVolume(volume);
    source.setPriority(priority);
    source.play();
    return source;
  };
  SoundSource &old = add(0.5f, 0), &quiet = add(0.1f, 1), &young = add(0.5f, 0), &mute = add(0, 9);
  frames(mixer, 1);
  // quiet wins by priority although it is softer. old and young are equal, so the later one gets
  // the second voice. mute has the highest priority but no volume, and takes none.
  EXPECT_EQ((std::vector{old.isHeard(), quiet.isHeard(), young.isHeard(), mute.isHeard()}),
            (std::vector{false, true, true, false}));
  quiet.stop();
  frames(mixer, 1);
  EXPECT_TRUE(old.isHeard()) << "it went on unheard, and comes back";
  EXPECT_NEAR(old.position(), 0.2, 1e-9);
}

TEST_F(Sounds, StoppingASceneLeavesTheOthers) {
  Mixer mixer(clock, content);
  SoundSource music(mixer), stove(mixer), other(mixer);
  stove.setScene(1);
  other.setScene(2);
  for (SoundSource* source : {&music, &stove, &other}) source->setClip(tone(1));
  auto playing = [&] { return std::vector{music.isPlaying(), stove.isPlaying(), other.isPlaying()}; };
  for (SoundSource* source : {&music, &stove, &other}) source->play();
  mixer.stopScene(2);
  EXPECT_EQ(playing(), (std::vector{true, true, false}));
  // music was given no scene and survived stopScene(2), but stopAll() takes it too.
  mixer.stopAll();
  EXPECT_EQ(playing(), (std::vector{false, false, false}));
}

/// What a listener would hear, from a mixer whose speakers are a piece of memory.
class Heard : public Sounds {
 protected:
  Heard()
      : mixer(clock, content, [this] {
          auto made = Speakers::toMemory();
          // The mixer gets the ownership; the plain pointer lets listen() render from the same
          // speakers.
          speakers = made.get();
          return made;
        }) {}

  /// The highest sample of the next frame, and the highest leap between two.
  struct Sample {
    float peak = 0, leap = 0;
  };
  Sample listen() {
    mixer.update();
    Sample heard;
    for (float sample : speakers->render(0.1)) {
      // Left and right samples alternate, and one channel is enough. The flag lives on between
      // calls, so the sides are not swapped.
      bool isLeft = (isLeftNext = !isLeftNext);
      if (!isLeft) continue;
      heard.peak = std::max(heard.peak, std::abs(sample));
      // last is kept from the previous call, so a leap at the seam between two frames counts as
      // well.
      heard.leap = std::max(heard.leap, std::abs(sample - last));
      last = sample;
    }
    clock.tick();
    return heard;
  }

  // Must stand before mixer: members are initialised in this order, and a pointer set while the
  // mixer is constructed would otherwise be reset to null.
  Speakers* speakers = nullptr;
  Mixer mixer;
  bool isLeftNext = false;
  float last = 0;
};

TEST_F(Heard, VolumesReachTheEarAndNothingClicks) {
  SoundSource source(mixer);
  source.setClip(tone(2, 502.5));  // each frame ends on the top of a wave
  source.setGroup(mixer.group("Music"));
  source.setLoops(true);
  source.play();
  // After a change of level one frame is let pass, so that the next peak shows the new level
  // alone.
  listen();
  EXPECT_NEAR(listen().peak, 0.25, 0.005) << "half, through -6 dB";
  source.setVolume(2);
  listen();
  EXPECT_NEAR(listen().peak, 0.5, 0.01);
  // At this pitch and a peak of 0.5 neighbouring samples differ by at most about 0.033, so a leap
  // beyond about 0.05 is a click.
  float steepest = listen().leap * 1.5f;
  // Five frames have gone by, and 25 more lead to 3 s, across the point where the two-second clip
  // starts over.
  for (int i = 0; i < 25; ++i) ASSERT_LT(listen().leap, steepest) << "where it begins again, and before";
  mixer.setPaused(true);
  EXPECT_LT(listen().leap, steepest) << "when it is cut";
  listen();
  EXPECT_LT(listen().peak, 0.001);
  mixer.setPaused(false);
  EXPECT_LT(listen().leap, steepest) << "when it goes on in its middle";
  mixer.setParameter("MusicVolume", -80);
  EXPECT_LT(listen().leap, steepest);
  listen();
  EXPECT_LT(listen().peak, 0.001);
}

TEST_F(Heard, ALowPassMufflesHighTonesOnly) {
  SoundSource source(mixer);
  source.setGroup(mixer.group("World"));
  auto peak = [&](double hertz, float cutoff) {
    source.setClip(tone(1, hertz));
    source.play();
    listen();
    mixer.setParameter("WorldLowPass", cutoff);
    listen();
    return listen().peak;
  };
  EXPECT_LT(peak(7000, 2000), 0.05);
  // 0.25 is the untouched level: a tone of 0.5 through World's -6 dB.
  EXPECT_NEAR(peak(200, 2000), 0.25, 0.01);
  EXPECT_NEAR(peak(7000, 22000), 0.25, 0.01);
}

TEST_F(Heard, ManySourcesOfOneClipAreNoLouderThanShots) {
  Clip clip = tone(5);
  std::deque<SoundSource> sources;
  // Ten sources that begin in one frame sound like one, so each round adds 0.5, until the fourth
  // reaches the limit of 2. A round lasts 0.2 s, 100 whole waves of 500 Hz, so the rounds add up
  // in step.
  for (float most : {0.5f, 1.f, 1.5f, 2.f, 2.f, 2.f}) {
    for (int i = 0; i < 10; ++i) {
      sources.emplace_back(mixer).setClip(clip);
      sources.back().play();
    }
    listen();
    EXPECT_NEAR(listen().peak, most, 0.1);
  }
}

TEST_F(Heard, ShotsPlayOnceAndNeverPileUp) {
  Clip clip = tone(0.35);
  for (int i = 0; i < 30; ++i) mixer.play(clip);
  EXPECT_NEAR(listen().peak, 0.5, 0.01) << "thirty in one frame are one";
  std::weak_ptr<const SoundClip> kept = clip;
  // The mixer now holds the last reference, and must let go of it once the shot is over.
  clip.reset();
  for (int i = 0; i < 4; ++i) listen();
  EXPECT_LT(listen().peak, 0.001);
  EXPECT_TRUE(kept.expired());

  clip = tone(5);
  // Frames of 0.1 s hold 50 whole waves, so the shots overlap in step: nine would reach 4.5, while
  // four make 2.
  for (int i = 0; i < 9; ++i) {
    mixer.play(clip);
    listen();
  }
  EXPECT_NEAR(listen().peak, 2, 0.1) << "the same clip is heard four times at most";
}

TEST_F(Heard, WhatPassesDuringARestIsNotHeardAfterwards) {
  SoundSource bell(mixer);
  mixer.play(tone(0.25));
  listen();
  mixer.setResting(true);  // the device stands still, but the clock does not
  for (int i = 0; i < 40; ++i) {
    mixer.play(tone(0.25));
    bell.setClip(tone(0.25));
    bell.play();
    frames(mixer, 3);
  }
  mixer.play(tone(0.25));
  mixer.setResting(false);
  EXPECT_LT(listen().peak, 0.6);
  // The shot made just before the rest ended would last 0.25 s, well into this frame, so silence
  // means that it was dropped.
  EXPECT_LT(listen().peak, 0.001);
}

TEST_F(Sounds, BadFilesAreRefusedByName) {
  auto message = [](const std::string& file) {
    try {
      SoundClip clip(file);
    } catch (const std::runtime_error& e) {
      return std::string(e.what());
    }
    return std::string();
  };
  EXPECT_EQ(message("nowhere.wav"), "nowhere.wav: there is no such sound");
  std::string whole = tone(0.1)->file(), broken = folder.write("broken.wav", "RIFF????WAVEfmt ").string();
  EXPECT_EQ(message(broken), broken + ": not a WAV file with 16 bits a sample, mono or stereo");
  // 4856 bytes less the 56 of the header leave 2400 samples, or 0.05 s, though the header still
  // announces 9600 bytes.
  std::filesystem::resize_file(whole, 4856);  // of 9656 bytes
  EXPECT_NEAR(SoundClip(whole).length(), 0.05, 0.001) << "what is there of a cut-off one can be heard";
}

TEST_F(Sounds, TheDeviceIsServedOnItsOwnThread) {
  if (!std::getenv("ALSOFT_DRIVERS")) GTEST_SKIP() << "somebody would hear it; ctest uses a mute driver";
  Speakers* speakers = nullptr;
  Mixer mixer(clock, content, [&] {
    auto opened = Speakers::open();
    speakers = opened.get();
    return opened;
  });
  SoundSource music(mixer);
  music.setClip(tone(5));
  music.play();
  // Waits at most five seconds of real time, as the device opens in the background and the virtual
  // clock does not wait for it.
  for (int i = 0; i < 1000 && speakers->state() == Speakers::State::Opening; ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  EXPECT_EQ(speakers->state(), Speakers::State::Ready);
  for (int i = 0; i < 20; ++i) {
    if (i % 5 == 0) mixer.play(tone(0.1));
    // Rests during frames 10 to 14, so the thread sees a pause and a return amid new shots.
    mixer.setResting(i / 5 == 2);
    frames(mixer, 1);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  EXPECT_TRUE(music.isHeard());
}

TEST_F(Sounds, ADeviceThatHangsKeepsNoGameFromItsEnd) {
  const std::filesystem::path pipe = folder.path() / "pipe";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);  // whoever opens it waits for a reader
  const auto settings = folder.write("settings", "[wave]\nfile = " + pipe.string() + "\n");
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // the library reads its settings once in a program
  auto play = [&] {
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);
    // If the child hangs, the alarm kills it after 30 s, and the test fails instead of blocking
    // the whole run.
    alarm(30);
    // The speakers are dropped at once, so their destructor has to cope with a device that is
    // still stuck in opening.
    Speakers::open();
    std::exit(0);
  };
  EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

TEST_F(Sounds, ContentIsFoundByNameAndFaultsAreToldOnce) {
  std::string said;
  auto listening = console::listen([&](auto, std::string_view text) { said += std::string(text) + "\n"; });
  folder.write("mixer.json", R"({"groups": [{"name": "Music", "parent": "Master"}]})");
  Mixer mixer(clock, content);
  // The unknown parent is reported, yet the group exists and plays at full volume.
  EXPECT_EQ(mixer.group("Music")->factor(), 1);
  std::filesystem::create_directory(folder.path() / "sounds");
  std::filesystem::rename(tone(0.1)->file(), folder.path() / "sounds/tap.wav");
  ASSERT_TRUE(mixer.clip("tap"));
  // Compares pointers: the second request must return the clip already loaded.
  EXPECT_EQ(mixer.clip("tap"), mixer.clip("tap"));
  mixer.play("tip");
  mixer.play("tip");
  EXPECT_EQ(said,
            "mixer.json:1: sound group Music: no group Master stands before it\n"
            "sounds/tip.wav: there is no such sound\n");
}

/// A device that can be pulled out.
struct Plug {
  Speakers::State state = Speakers::State::Gone;
  int opened = 0, voices = 0;
  double position = -1;

  // All sockets refer to one Plug, so its state and counts outlast a socket that the mixer throws
  // away.
  struct Socket final : Speakers {
    explicit Socket(Plug& plug) : plug(plug) { ++plug.opened; }
    State state() override { return plug.state; }
    void start(int, Clip, double position, const Voicing&) override {
      plug.position = position;
      ++plug.voices;
    }
    void change(int, const Voicing&) override {}
    void end(int, Ending) override { --plug.voices; }
    void setResting(bool) override {}
    void update() override {}
    std::vector<float> render(double) override { return {}; }
    Plug& plug;
  };
};

TEST_F(Sounds, ADeviceMayComeAndGo) {
  std::string said;
  auto listening = console::listen([&](auto, std::string_view text) { said += std::string(text) + "\n"; });
  Plug plug;
  Mixer mixer(clock, content, [&] { return std::make_unique<Plug::Socket>(plug); });
  SoundSource music(mixer);
  music.setClip(tone(100));
  music.play();
  frames(mixer, 100);
  EXPECT_EQ(said, "no sound device: the game plays on silently\n") << "once, however often it looks";
  // The mixer keeps trying to open a device while there is none.
  EXPECT_GT(plug.opened, 2);
  plug.state = Speakers::State::Ready;
  frames(mixer, 100);
  EXPECT_GT(plug.position, 9.9) << "music joins where it would be";
  plug.state = Speakers::State::Gone;
  // Voices of the device pulled out are forgotten by hand, so that the count below shows those of
  // the new one.
  plug.voices = 0;
  frames(mixer, 5);
  plug.state = Speakers::State::Ready;
  frames(mixer, 100);
  EXPECT_EQ(plug.voices, 1);
  // 305 frames of 0.1 s have passed: the position follows the clock through the outage.
  EXPECT_NEAR(music.position(), 30.5, 1e-6);
}

}  // namespace
