#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace ladle {

/// A recorded sound in a WAV file with 16 bits a sample, mono or stereo. Its length is known at once; the samples are
/// only read where there is something to play them on. Shared by all who play it, as a shared_ptr<const SoundClip>.
class SoundClip {
 public:
  /// Throws std::runtime_error, which names the file, when it is missing or no such WAV.
  explicit SoundClip(std::string file);

  const std::string& file() const { return file_; }
  /// Seconds.
  double length() const { return double(count_) / rate_; }
  int rate() const { return rate_; }

  /// Reads them from the file, as stereo: left and right in turn. Any thread may call this.
  std::vector<std::int16_t> samples() const;

 private:
  std::string file_;
  int rate_ = 0, channels_ = 0;
  std::size_t start_ = 0, count_ = 0;  // where samples begin in the file, and how many each channel has
};

}  // namespace ladle
