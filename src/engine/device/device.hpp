#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace ladle {

class Preferences;

enum class Platform { Linux, Iphone, Android };
enum class Reachability { None, Mobile, Wifi };
enum class Sleep { Allowed, Never };
enum class Haptic { Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact };

/// What the game asks of the device it runs on.
///
/// Whatever the device is can also be set, so that a phone's screens, a lost network or another language can be tried
/// at the desk. Settings last as long as the object.
class Device {
 public:
  virtual ~Device() = default;

  /// The same in every run of one installation.
  const std::string& id() const { return id_; }
  const std::string& model() const { return model_; }
  Platform platform() const { return platform_; }
  /// The player's language as a code, with the country where it is known: "de", "pt-BR".
  const std::string& locale() const { return locale_; }
  const std::string& appVersion() const { return appVersion_; }
  /// The page where players get the game and its updates.
  const std::string& storePage() const { return storePage_; }
  /// Where the game keeps its files. Without a slash at the end.
  const std::string& dataFolder() const { return dataFolder_; }
  /// Whether its disk takes so many more bytes and still keeps the room that saves need. Quotas it knows nothing of.
  bool hasRoomFor(std::int64_t bytes) const;
  /// A setting, never measured: all that the game reaches runs on the device itself.
  Reachability reachability() const { return reachability_; }
  bool isOnline() const { return reachability_ != Reachability::None; }
  bool hasHaptics() const { return hasHaptics_; }

  void setId(std::string id) { id_ = std::move(id); }
  void setModel(std::string model) { model_ = std::move(model); }
  void setPlatform(Platform platform) { platform_ = platform; }
  void setLocale(std::string locale) { locale_ = std::move(locale); }
  void setAppVersion(std::string version) { appVersion_ = std::move(version); }
  void setStorePage(std::string address) { storePage_ = std::move(address); }
  void setDataFolder(std::string folder) { dataFolder_ = std::move(folder); }
  void setReachability(Reachability reachability) { reachability_ = reachability; }
  void setFreeRoom(std::int64_t bytes) { freeRoom_ = bytes; }
  void setHasHaptics(bool hasHaptics) { hasHaptics_ = hasHaptics; }

  /// Frames a second that the loop aims at.
  int frameRate() const { return frameRate_; }
  void setFrameRate(int framesPerSecond) { frameRate_ = framesPerSecond; }
  /// Whether the screen may go dark while nobody touches it.
  Sleep sleep() const { return sleep_; }
  void setSleep(Sleep sleep) { sleep_ = sleep; }

  virtual void play(Haptic) {}
  virtual std::string clipboard() const = 0;
  virtual void setClipboard(const std::string& text) = 0;

  /// Shows a web page, or a new mail for "mailto:", in the player's own program. Refuses any other kind of address,
  /// says so in the console, and answers false; also when no program could be started.
  bool open(std::string_view address);

 private:
  /// Only gets addresses of plain ASCII without blanks.
  virtual bool launch(const std::string& address) = 0;

  std::string id_, model_ = "Desktop", locale_ = "en", appVersion_ = "1.0001", dataFolder_ = ".",
                   storePage_ = "https://copper-ladle.example/store";
  Platform platform_ = Platform::Linux;
  Reachability reachability_ = Reachability::Wifi;
  Sleep sleep_ = Sleep::Allowed;
  std::int64_t freeRoom_ = -1;  // on the disk; -1: as measured
  int frameRate_ = 60;
  bool hasHaptics_ = false;
};

/// The device that the player holds. Its clipboard and screen need an open window.
class SystemDevice final : public Device {
 public:
  /// The id is made in the first run and kept in `preferences`, which are only used here.
  SystemDevice(std::string dataFolder, Preferences& preferences);

  /// The folder that the system gives to this game; made if it is missing. Empty where the player has no home.
  static std::string usualDataFolder();

  std::string clipboard() const override;
  void setClipboard(const std::string& text) override;

 private:
  bool launch(const std::string& address) override;
};

/// Stands in where there is no player: nothing leaves it, and it remembers what it was asked to do.
class HeadlessDevice final : public Device {
 public:
  HeadlessDevice() { setId("headless"); }

  const std::vector<std::string>& opened() const { return opened_; }
  /// Whether it has any for addresses. What it cannot open is not noted.
  void setHasPrograms(bool hasPrograms) { hasPrograms_ = hasPrograms; }
  const std::vector<Haptic>& played() const { return played_; }

  void play(Haptic haptic) override { played_.push_back(haptic); }
  std::string clipboard() const override { return clipboard_; }
  void setClipboard(const std::string& text) override { clipboard_ = text; }

 private:
  bool launch(const std::string& address) override;

  std::string clipboard_;
  bool hasPrograms_ = true;
  std::vector<std::string> opened_;
  std::vector<Haptic> played_;
};

}  // namespace ladle
