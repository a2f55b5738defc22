#include "engine/device/device.hpp"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <random>

#include <SDL.h>
#include <pwd.h>
#include <unistd.h>

#include "engine/device/preferences.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle {
namespace fs = std::filesystem;
namespace {

constexpr std::int64_t roomForSaves = 8 << 20;

bool isOpenable(std::string_view address) {
  for (std::string_view kind : {"https://", "http://", "mailto:"})
    if (address.size() > kind.size() && SDL_strncasecmp(address.data(), kind.data(), kind.size()) == 0) return true;
  return false;
}

/// Writes what may not stand in an address as %xx. The program that opens it may be a script, so quotes and the like
/// must not get there.
std::string escaped(std::string_view address) {
  return percentEncoded(address, "-._~:/?#[]@!&()*+,;=%");
}

std::string newId() {
  std::random_device chance;
  std::string id;
  for (int part = 0; part < 4; ++part) {
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08x", chance());
    id += digits;
  }
  return id;
}

std::string systemModel() {
  std::string model;
  for (auto* place : {"/sys/devices/virtual/dmi/id/product_name", "/proc/device-tree/model"})
    if (model.empty()) std::getline(std::ifstream(place), model, '\n');
  while (!model.empty() && (model.back() == '\0' || model.back() == ' ')) model.pop_back();
  return model.empty() ? "Desktop" : model;
}

/// A folder that depends on where the game was started is none.
fs::path absolute(const char* folder) {
  const fs::path path = folder ? folder : "";
  return path.is_absolute() ? path : fs::path();
}

std::string systemLocale() {
  std::unique_ptr<SDL_Locale, void (*)(void*)> wishes(SDL_GetPreferredLocales(), SDL_free);
  if (!wishes || !wishes->language || SDL_strlen(wishes->language) < 2) return "en";  // "C" names no language
  std::string locale = wishes->language;
  return wishes->country ? locale + "-" + wishes->country : locale;
}

}  // namespace

bool Device::hasRoomFor(std::int64_t bytes) const {
  if (freeRoom_ >= 0) return freeRoom_ - roomForSaves >= bytes;
  std::error_code unknown;
  const auto room = std::filesystem::space(dataFolder_, unknown);
  return unknown || std::int64_t(room.available) - roomForSaves >= bytes;
}

bool Device::open(std::string_view address) {
  if (!isOpenable(address)) {
    console::warn("this is no address of a page or mail, so it is not opened: " + std::string(address));
    return false;
  }
  return launch(escaped(address));
}

SystemDevice::SystemDevice(std::string dataFolder, Preferences& preferences) {
  if (!preferences.has("DeviceId")) preferences.set("DeviceId", newId());
  setId(preferences.text("DeviceId"));
  setModel(systemModel());
  setLocale(systemLocale());
  setDataFolder(std::move(dataFolder));
}

std::string SystemDevice::usualDataFolder() {
  fs::path shared = absolute(std::getenv("XDG_DATA_HOME"));
  if (shared.empty()) {
    fs::path home = absolute(std::getenv("HOME"));
    if (const passwd* player = home.empty() ? getpwuid(getuid()) : nullptr) home = absolute(player->pw_dir);
    if (home.empty()) return "";
    shared = home / ".local/share";
  }
  const fs::path folder = shared / "copper-ladle";
  std::error_code failure;  // whoever uses the folder tells of it
  fs::create_directories(folder, failure);
  return folder;
}

std::string SystemDevice::clipboard() const {
  std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void SystemDevice::setClipboard(const std::string& text) {
  if (SDL_SetClipboardText(text.c_str()) != 0)
    console::warn(std::string("the clipboard did not take a text: ") + SDL_GetError());
}

bool SystemDevice::launch(const std::string& address) {
  if (SDL_OpenURL(address.c_str()) == 0) return true;  // starts a program, without a shell
  console::warn(std::string("no program opens the address: ") + SDL_GetError());
  return false;
}

bool HeadlessDevice::launch(const std::string& address) {
  if (hasPrograms_) opened_.push_back(address);
  return hasPrograms_;
}

}  // namespace ladle
