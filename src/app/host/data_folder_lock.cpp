#include "app/host/data_folder_lock.hpp"

#include <cerrno>
#include <stdexcept>
#include <system_error>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace ladle {
namespace {

int openFolder(const std::filesystem::path& folder) {
  umask(S_IRWXG | S_IRWXO);  // what the game writes is no other user's business
  std::error_code failure;
  std::filesystem::create_directories(folder, failure);
  if (failure)
    throw std::system_error(failure, "The folder for your progress, " + folder.string() + ", cannot be made");
  int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (opened < 0)
    throw std::system_error(errno, std::generic_category(), "Your progress in " + folder.string() + " cannot be read");
  return opened;
}

}  // namespace

DataFolderLock::DataFolderLock(const std::filesystem::path& folder) : folder_(openFolder(folder)) {
  // A file system that knows no locks keeps nobody from playing.
  if (flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  close(folder_);
  throw std::runtime_error("The game is running already, with your progress in\n" + folder.string() +
                           ".\nPlease go on in its window, or close that first.");
}

DataFolderLock::~DataFolderLock() {
  close(folder_);
}

}  // namespace ladle
