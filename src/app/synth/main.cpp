#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "app/synth/sound.hpp"
#include "kernel/json.hpp"

namespace {

namespace fs = std::filesystem;
using namespace ladle;

/// Faults go to the console; the answer is whether there were none.
bool make(const fs::path& text, const fs::path& wave) {
  std::ifstream stream(text);
  std::string json(std::istreambuf_iterator<char>(stream), {});
  synth::Sound sound;
  JsonReading strictly;
  strictly.unknown = JsonReading::Unknown::Report;
  auto problems = fromJson(sound, json, text.string(), strictly);
  for (const std::string& problem : problems) std::cerr << problem << '\n';
  if (!problems.empty()) return false;
  try {
    std::string bytes = synth::wave(render(sound));
    if (std::ofstream(wave, std::ios::binary) << bytes) return true;
    std::cerr << wave.string() << ": cannot be written\n";
  } catch (const std::exception& e) {
    std::cerr << text.string() << ": " << e.what() << '\n';
  }
  return false;
}

}  // namespace

/// synth FROM TO: makes a WAV file in TO of every sound that a JSON file in FROM describes.
int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "synth FROM TO: makes a WAV file in TO of every sound that a JSON file in FROM describes\n";
    return 2;
  }
  bool isWell = true;
  for (const fs::directory_entry& entry : fs::directory_iterator(arguments[1])) {
    if (entry.path().extension() != ".json") continue;
    fs::path wave = fs::path(arguments[2]) / entry.path().stem();
    isWell &= make(entry.path(), wave += ".wav");
  }
  return isWell ? 0 : 1;
}
