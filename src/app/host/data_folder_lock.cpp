#include "app/host/data_folder_lock.hpp"

#include <cerrno>
#include <system_error>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "app/host/cannot_start.hpp"

namespace ladle {
namespace {

int openFolder(const std::filesystem::path& folder) {
  umask(S_IRWXG | S_IRWXO);  // what the game writes is no other user's business
  std::error_code failure;
  std::filesystem::create_directories(folder, failure);
  int opened = failure ? -1 : open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (opened >= 0) return opened;
  if (!failure) failure = {errno, std::generic_category()};
  throw CannotStart("the data folder " + folder.string() + " cannot be used: " + failure.message(), "folderFails",
                    {{"folder", folder.string()}, {"reason", failure.message()}});
}

}  // namespace

DataFolderLock::DataFolderLock(const std::filesystem::path& folder) : folder_(openFolder(folder)) {
  // A file system that knows no locks keeps nobody from playing.
  if (flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  close(folder_);
  throw CannotStart("the game is running already, with the data folder " + folder.string(), "runsAlready",
                    {{"folder", folder.string()}});
}

DataFolderLock::~DataFolderLock() {
  close(folder_);
}

}  // namespace ladle
