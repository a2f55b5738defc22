#pragma once
#include <memory>
#include <string>
#include <string_view>

namespace ladle {

/// The small things the game remembers between two runs: ints, floats and texts by key.
///
/// A change is on the disk when the call returns, so a power cut costs at most the change it interrupts. That takes
/// the disk's time; reading takes none, and setting what is there already neither. Nothing here throws.
class Preferences {
 public:
  /// Remembers until it is destroyed.
  Preferences();
  /// Makes the file and its folders where they are missing, and keeps all others out of it. A damaged file is kept
  /// beside the new one, with ".damaged" behind its name. Where nothing can be written, the file is read if it can be,
  /// and changes last until the end of the game. The console tells of both.
  explicit Preferences(const std::string& file);
  ~Preferences();

  bool has(std::string_view key) const;

  // The fallback also answers for a key that holds another kind of value.
  int integer(std::string_view key, int fallback = 0) const;
  float real(std::string_view key, float fallback = 0) const;
  std::string text(std::string_view key, std::string_view fallback = {}) const;

  void set(std::string_view key, int value);
  void set(std::string_view key, float value);
  void set(std::string_view key, std::string_view value);

  void remove(std::string_view key);
  void clear();

  /// False as long as changes would be lost with the game's end.
  bool isDurable() const;

 private:
  class Store;
  std::unique_ptr<Store> store_;
};

}  // namespace ladle
