#include "game/data/saves/data_file_name.hpp"

#include "engine/device/device.hpp"
#include "foundation/files/encryption.hpp"

namespace ladle::inline data {

DataFileName::DataFileName(const Device& device, SaveKeys keys)
    : device_(device), saveFileKey_(std::move(keys.SaveFileKey)) {}

std::string DataFileName::GenerateJsonDataDirectory() const {
  return device_.dataFolder() + '/' + JSON_DATA_DIRECTORY_NAME;
}
std::string DataFileName::GenerateJsonDataDirectoryFor_FileName(std::string_view fileNameWithExtension) const {
  return (GenerateJsonDataDirectory() += '/') += fileNameWithExtension;
}

std::string DataFileName::GenerateStateFileNameWithExtension(std::string_view userIdentifier,
                                                             std::string_view key) const {
  std::string name = (std::string(userIdentifier) += '_') += key;
  return zeph::DataUtility::GenerateEncryptedFileNameWithExtension(name, saveFileKey_);
}
std::string DataFileName::GenerateSaveFilePath(std::string_view userIdentifier, std::string_view key) const {
  return GenerateJsonDataDirectoryFor_FileName(GenerateStateFileNameWithExtension(userIdentifier, key));
}
SavePaths DataFileName::GenerateSavePaths(std::string_view userIdentifier, std::string_view key) const {
  return {GenerateSaveFilePath(userIdentifier, key), GenerateSaveFilePath("dummy" + std::string(userIdentifier), key)};
}

}  // namespace ladle::inline data
