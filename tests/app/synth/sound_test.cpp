/*
 * Renders short JSON texts to signals and measures the result. The helper make reads the text,
 * throws the first problem as an exception and renders the sound; hertz tells the pitch of a
 * stretch of it. The tests look at repeatability, loudness, timing, silence at the ends, loops and
 * the wording of faults.
 */
#include "app/synth/sound.hpp"

#include <cmath>
#include <stdexcept>

#include <gtest/gtest.h>

#include "kernel/json.hpp"

using namespace ladle;
using namespace ladle::synth;

namespace {

Signal make(std::string_view text) {
  Sound sound;
  auto problems = fromJson(sound, text, "it.json");
  if (!problems.empty()) throw std::runtime_error(problems[0]);
  return render(sound);
}

/// The tone of a part of the signal, by counting its waves.
double hertz(const Signal& signal, double from, double to) {
  int waves = 0;
  // Counts the upward crossings of zero. Over 0.4 seconds 440 Hz gives 176 waves, and one wave
  // more or less shifts the result by 2.5, hence the tolerance of 3 below. It reads one sample
  // ahead, so the stretch has to stop short of the signal's end.
  for (auto i = std::size_t(from * signal.rate); i < std::size_t(to * signal.rate); ++i)
    waves += signal.left[i] < 0 && signal.left[i + 1] >= 0;
  return waves / (to - from);
}

TEST(Synth, TheSameTextGivesTheSameBytes) {
  constexpr auto text = R"({"room": -10, "notes": "C5 E5 G5", "loose": 1, "layers": [
      {"wave": "Noise", "decay": 0.1, "times": 9, "scatter": 1}, {"wave": "Triangle", "decay": 0.3}]})";
  std::string bytes = wave(make(text));
  EXPECT_GT(bytes.size(), 50000u);
  EXPECT_EQ(bytes, wave(make(text)));
}

TEST(Synth, LoudnessIsWhatWasAskedForUnlessItWouldClip) {
  for (int rate : {32000, 48000}) {
    Signal sine{rate, std::vector<float>(rate), {}};
    for (int i = 0; i < rate; ++i) sine.left[i] = float(std::sin(i * 997.0 / rate * 6.283185307));
    EXPECT_NEAR(loudness(sine), 0, 0.05) << "the standard's reference tone, from both speakers";
  }
  EXPECT_NEAR(loudness(make(R"({"loudness": -24, "layers": [{"hold": 1}]})")), -24, 0.01);
  // A loudness of 20 is out of reach without clipping, so the peak stops at toFactor(-1) instead.
  Signal loudest = make(R"({"loudness": 20, "layers": [{"hold": 1}]})");
  EXPECT_NEAR(peak(loudest), toFactor(-1), 0.01);
}

TEST(Synth, NotesComeInTimeAndInTune) {
  // The phrase "low" fills the first two steps with A4 and A5, the dot is a rest from 1 to 1.5,
  // and C5 sounds from there to 2.5 because the dash holds it.
  Signal tune = make(R"({"step": 0.5, "notes": "low . C5 -", "phrases": {"low": "A4 | A5!"},
                         "layers": [{"release": 0.001, "held": true}]})");
  EXPECT_NEAR(hertz(tune, 0.05, 0.45), 440, 3);
  EXPECT_NEAR(hertz(tune, 0.55, 0.95), 880, 3);
  EXPECT_EQ(hertz(tune, 1.05, 1.45), 0);
  EXPECT_NEAR(hertz(tune, 1.55, 2.45), 523.25, 3) << "held for two steps";
  EXPECT_NEAR(tune.seconds(), 2.5, 0.02);

  // The slide starts at four times A3, which is 880, and reaches 220 after 0.2 seconds.
  Signal slide = make(R"({"notes": "A3", "layers": [{"pitch": "x4 > 220", "slide": 0.2, "hold": 0.6}]})");
  EXPECT_GT(hertz(slide, 0, 0.05), 700);
  EXPECT_NEAR(hertz(slide, 0.25, 0.55), 220, 4);
}

TEST(Synth, SoundsBeginAndEndInSilenceAndLoopsGoOn) {
  Signal once = make(R"({"room": -6, "layers": [{"wave": "Noise", "hold": 0.2}]})");
  EXPECT_LT(std::abs(once.left.front()), 0.001);
  EXPECT_LT(std::abs(once.left.back()), 0.001);

  // A second of hiss swells while the end of the round before fades.
  Signal loop = make(R"({"loop": 1, "layers": [{"wave": "Noise", "attack": 0.1, "hold": 0.9, "release": 0.1}]})");
  // Attack and hold fill the whole second, so the release runs past the end and has to be mixed
  // into the beginning.
  ASSERT_EQ(loop.left.size(), 48000u);
  auto energy = [&](int tenth) {
    double sum = 0;
    for (int i = tenth * 4800; i < (tenth + 1) * 4800; ++i) sum += loop.left[i] * loop.left[i];
    return sum;
  };
  EXPECT_NEAR(energy(0) / energy(5), 1, 0.1);
}

TEST(Synth, FaultsAreNamed) {
  struct Case {
    const char *text, *message;
  };
  // Messages are compared whole. In the third case "a" leads to "b" and "b" back to "a", which
  // must end in a fault and not in endless recursion.
  for (auto [text, message] : {
           Case{R"({"layers": [{"pitch": "H5"}]})",
                R"(it.json:1: layers[0].pitch: "H5" is no pitch: write "A4", "440" or "x2")"},
           Case{R"({"notes": "A4 verse", "layers": [{}]})", R"("verse" is no pitch: write "A4", "440" or "x2")"},
           Case{R"({"notes": "a", "phrases": {"a": "b b", "b": "a"}, "layers": [{}]})",
                R"(phrases go round in a circle: "b b")"},
           Case{"{}", "no layers, so there is nothing to hear"},
       }) {
    try {
      make(text);
      ADD_FAILURE() << text;
    } catch (const std::exception& e) {
      EXPECT_EQ(e.what(), std::string(message));
    }
  }
}

}  // namespace
