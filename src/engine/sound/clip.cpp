/*
 * Finds the samples in a WAV file and reads them when asked. The constructor walks the chunks and
 * keeps only format, place and count; samples() opens the file again and changes no member.
 */
#include "engine/sound/clip.hpp"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <stdexcept>

namespace ladle {
namespace {

// Bytes missing at the end of the stream read as zero, and the failed stream ends the chunk loop.
template <class T>
T read(std::istream& stream) {
  char bytes[sizeof(T)] = {};
  stream.read(bytes, sizeof bytes);
  T value;
  std::memcpy(&value, bytes, sizeof value);
  return value;
}

constexpr std::uint32_t tag(const char (&name)[5]) {
  return std::uint32_t(name[0]) | std::uint32_t(name[1]) << 8 | std::uint32_t(name[2]) << 16 |
         std::uint32_t(name[3]) << 24;
}

}  // namespace

SoundClip::SoundClip(std::string file) : file_(std::move(file)) {
  std::ifstream stream(file_, std::ios::binary);
  if (!stream) throw std::runtime_error(file_ + ": there is no such sound");
  auto refuse = [this] { throw std::runtime_error(file_ + ": not a WAV file with 16 bits a sample, mono or stereo"); };
  // The middle term reads the file's size only to step over it, and is false by the comma.
  if (read<std::uint32_t>(stream) != tag("RIFF") || (read<std::uint32_t>(stream), false) ||
      read<std::uint32_t>(stream) != tag("WAVE")) {
    refuse();
  }
  int kind = 0, bits = 0;
  while (stream) {
    auto name = read<std::uint32_t>(stream);
    auto size = read<std::uint32_t>(stream);
    auto start = std::size_t(stream.tellg());
    if (name == tag("fmt ")) {
      kind = read<std::uint16_t>(stream);
      channels_ = read<std::uint16_t>(stream);
      rate_ = read<std::int32_t>(stream);
      stream.ignore(6);
      bits = read<std::uint16_t>(stream);
    }
    if (name == tag("data")) {
      stream.seekg(0, std::ios::end);
      start_ = start;
      size = std::uint32_t(std::min<std::size_t>(size, std::size_t(stream.tellg()) - start));  // a cut-off file
      // The format has to stand before the data: without it kind is still 0 and the file is
      // refused.
      if (kind != 1 || bits != 16 || rate_ <= 0 || channels_ < 1 || channels_ > 2) refuse();
      // 4000 bytes in stereo are 4000 / 2 / 2 = 1000 samples a channel.
      count_ = size / 2 / channels_;
      return;
    }
    // Chunks are padded to an even size: one of 5 bytes that starts at 44 is followed by the next
    // at 50.
    stream.seekg(std::streamoff(start + size + size % 2));
  }
  refuse();
}

std::vector<std::int16_t> SoundClip::samples() const {
  std::vector<std::int16_t> samples(count_ * 2);
  std::ifstream stream(file_, std::ios::binary);
  stream.seekg(std::streamoff(start_));
  stream.read(reinterpret_cast<char*>(samples.data()), std::streamsize(count_ * channels_ * 2));
  if (channels_ == 1) {
    // Spreads mono in place, from the back: sample 3 goes to 6 and 7, where nothing unread is
    // left. From the front, sample 1 would be overwritten first.
    for (std::size_t i = count_; i-- > 0;) samples[2 * i] = samples[2 * i + 1] = samples[i];
  }
  return samples;
}

}  // namespace ladle
