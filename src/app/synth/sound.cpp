/*
 * Turns the description of a sound into samples. The notes of each track are spelled out into one
 * word a step, struck into a buffer of its own, and that is added to the signal according to its
 * pan. Room, loop, loudness and trimming then work on the whole signal, in that order. One random
 * generator with a fixed seed goes through all tracks in turn, so their order and the number of
 * draws are part of the result.
 */
#include "app/synth/sound.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>
#include <stdexcept>

#include "app/synth/room.hpp"
#include "kernel/random.hpp"

namespace ladle::synth {

FIELDS(Track, layers, volume, pan, notes, phrases, swing, loose)
FIELDS_OF(Sound, Track, tracks, step, loudness, rate, loop, room, roomTime)

namespace {

constexpr double highestPeak = 0.89;  // leaves a decibel for what players' devices do to it

/// The words that a track plays, one for each step.
void spell(const Track& track, const std::string& text, std::vector<std::string>& words, int depth = 0) {
  // A phrase that contains itself would never end. Eight phrases within one another still pass,
  // the ninth throws.
  if (depth > 8) throw std::runtime_error("phrases go round in a circle: \"" + text + '"');
  std::istringstream stream(text);
  for (std::string word; stream >> word;) {
    if (word == "|") continue;
    auto phrase = track.phrases.find(word);
    if (phrase == track.phrases.end())
      words.push_back(word);
    else
      spell(track, phrase->second, words, depth + 1);
  }
}

void playWord(const Track& track, const std::string& word, Strike how, Random& random, int rate,
              std::vector<float>& samples) {
  std::istringstream stream(word);
  for (std::string note; std::getline(stream, note, '+');) {
    // A copy for each note, so that in "C4!+E4" only C4 gets louder.
    Strike one = how;
    if (note.ends_with('!')) one.volume *= 1.4;
    if (note.ends_with('?')) one.volume *= 0.5;
    // The mark has to go before the rest is parsed as a pitch.
    if (note.ends_with('!') || note.ends_with('?')) note.pop_back();
    one.pitch = Pitch::parse(note).at(0, how.pitch);
    for (const Layer& layer : track.layers) strike(layer, one, random, rate, samples);
  }
}

std::vector<float> play(const Track& track, double step, Random& random, int rate) {
  std::vector<std::string> words;
  spell(track, track.notes, words);
  std::vector<float> samples;
  for (std::size_t i = 0; i < words.size(); ++i) {
    // A "-" gets here too, but the note before it has already counted it into its length. One that
    // follows silence stays silent.
    if (words[i] == "." || words[i] == "-") continue;
    std::size_t end = i + 1;
    while (end < words.size() && words[end] == "-") ++end;
    // In "C4 - - ." the end is 3, so with steps of 0.25 the note lasts 0.75 seconds.
    Strike how{.at = double(i) * step, .volume = toFactor(track.volume), .length = double(end - i) * step};
    // Counted from 0, so the second, fourth and so on come later. With a swing of 0.5 and steps of
    // 0.25 that is 0.125 seconds; the length stays as it was.
    if (i % 2) how.at += track.swing * step;
    if (track.loose > 0) {
      how.at += track.loose * 0.012 * random.between(-1.f, 1.f);
      how.volume *= toFactor(track.loose * 3 * random.between(-1.f, 1.f));
    }
    playWord(track, words[i], how, random, rate, samples);
  }
  return samples;
}

void add(std::vector<float>& sum, const std::vector<float>& samples, double volume) {
  if (sum.size() < samples.size()) sum.resize(samples.size());
  for (std::size_t i = 0; i < samples.size(); ++i) sum[i] += float(samples[i] * volume);
}

/// What rings past the end is heard at the start.
void bendRound(std::vector<float>& samples, std::size_t length) {
  // The remainder lets a tail go round more than once: with a length of 4, sample 9 is added to
  // sample 1. A length of zero is not allowed here.
  for (std::size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
  samples.resize(length);
}

/// Ends where nothing is heard any more, and there softly.
void trim(Signal& signal) {
  auto isHeard = [](float sample) { return std::abs(sample) > 0.0003f; };
  std::size_t length = 0;
  for (auto* channel : {&signal.left, &signal.right}) {
    auto last = std::find_if(channel->rbegin(), channel->rend(), isHeard);
    // The distance from the far end is the index of the last heard sample plus one, or 0 for a
    // channel that is silent or empty. The longer channel decides for both.
    length = std::max(length, std::size_t(channel->rend() - last));
  }
  std::size_t fade = signal.rate / 100;
  length = std::min(length + fade, signal.left.size());
  for (auto* channel : {&signal.left, &signal.right}) {
    if (channel->empty()) continue;
    channel->resize(length);
    // Goes backwards from the last sample, which is multiplied by 0, up to nearly full volume a
    // hundredth of a second earlier.
    for (std::size_t i = 0; i < std::min(fade, length); ++i) (*channel)[length - 1 - i] *= float(i) / float(fade);
  }
}

void setLoudness(Signal& signal, double wanted) {
  double factor = toFactor(wanted - loudness(signal));
  // The smaller factor wins. For 6 decibels more the factor would be 2, but a peak of 0.6 allows
  // only 0.89 / 0.6, about 1.48. The lower bound avoids a division by zero in silence.
  signal.scale(float(std::min(factor, highestPeak / std::max(peak(signal), 1e-9))));
}

}  // namespace

Signal render(const Sound& sound) {
  std::vector<const Track*> tracks;
  // A sound is a track itself, but without layers of its own it only holds the others, and its
  // notes are not played.
  if (!sound.layers.empty()) tracks.push_back(&sound);
  for (const Track& track : sound.tracks) tracks.push_back(&track);
  if (tracks.empty()) throw std::runtime_error("no layers, so there is nothing to hear");

  Signal signal;
  signal.rate = sound.rate;
  Random random(1);
  bool isStereo = std::any_of(tracks.begin(), tracks.end(), [](const Track* track) { return track->pan != 0; });
  for (const Track* track : tracks) {
    std::vector<float> samples = play(*track, sound.step, random, sound.rate);
    // From 0 at the left to a quarter turn at the right. In the middle cosine and sine are both
    // 0.707, which the root of two brings back to 1, as loud as in mono; at the far left the
    // factors are 1.41 and 0.
    double angle = (track->pan + 1) * std::numbers::pi / 4;
    add(signal.left, samples, isStereo ? std::cos(angle) * std::numbers::sqrt2 : 1);
    if (isStereo) add(signal.right, samples, std::sin(angle) * std::numbers::sqrt2);
  }
  if (isStereo) signal.right.resize(std::max(signal.left.size(), signal.right.size()));
  if (isStereo) signal.left.resize(signal.right.size());
  // Before the loop is bent, so that the echo's tail goes round with the rest.
  if (sound.room > -80) addRoom(signal, toFactor(sound.room), sound.roomTime);
  if (sound.loop > 0) {
    bendRound(signal.left, std::size_t(sound.loop * float(sound.rate)));
    if (isStereo) bendRound(signal.right, signal.left.size());
  }
  // Only now, because the room and the bending both change the energy and the peak. A loop is not
  // trimmed afterwards, as that would shorten its circle and fade its seam.
  setLoudness(signal, sound.loudness);
  if (sound.loop <= 0) trim(signal);
  return signal;
}

}  // namespace ladle::synth
