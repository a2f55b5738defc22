/*
 * Reads files so that the caller learns whether one is missing, withheld or damaged, and clears
 * away what stands where a file or folder should be. readStored() opens first and sorts out a
 * failure by its errno. The other functions move an obstacle to a ".damaged" name with putAside(),
 * after isOtherThan() has found that it is of the wrong kind.
 */
#include "kernel/stored_file.hpp"

#include <cerrno>
#include <system_error>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace ladle {
namespace {

using enum StoredFile::State;

// symlink_status() looks at the link itself, exists() at what it leads to.
bool leadsNowhere(const std::filesystem::path& link) {
  std::error_code ignored;
  return std::filesystem::is_symlink(std::filesystem::symlink_status(link, ignored)) &&
         !std::filesystem::exists(link, ignored);
}

/// Why it could not be opened. A link whose end is missing may lead to a disk that comes back.
StoredFile::State stateAfter(int failure, const std::filesystem::path& file) {
  switch (failure) {
    case ENOENT:
      // The folder is asked too: with a link "saves" to a missing disk, "saves/a" is Refused and
      // not Absent, so nobody begins anew over it.
      return leadsNowhere(file) || leadsNowhere(file.parent_path()) ? Refused : Absent;
    case ENOTDIR:
      return Absent;
    case ELOOP:
    case ENXIO:  // a socket
      return Damaged;
    default:
      return Refused;
  }
}

/// False where there is nothing, and where the system doesn't tell.
bool isOtherThan(mode_t kind, const std::filesystem::path& place) {
  struct stat info;
  if (stat(place.c_str(), &info) == 0) return (info.st_mode & S_IFMT) != kind;
  // A link in a circle is an obstacle to both kinds. One that leads nowhere is an obstacle only to
  // a file; as a folder it is left in place.
  return errno == ELOOP || (errno == ENOENT && kind == S_IFREG && leadsNowhere(place));
}

class Descriptor {
 public:
  explicit Descriptor(const std::filesystem::path& file)
      : number(open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)) {}  // nobody may write into a pipe
  ~Descriptor() {
    if (number >= 0) close(number);
  }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;
  const int number;
};

}  // namespace

StoredFile readStored(const std::filesystem::path& file) {
  auto failed = [&](StoredFile::State state, int reason) {
    return StoredFile{state, {}, state == Absent ? "" : std::generic_category().message(reason)};
  };
  const Descriptor opened(file);
  // errno is taken before anything else runs, as the checks in stateAfter() make system calls of
  // their own.
  if (const int failure = errno; opened.number < 0) return failed(stateAfter(failure, file), failure);
  struct stat info;
  if (fstat(opened.number, &info) != 0) return failed(Refused, errno);
  // A folder can be opened for reading, so it is caught only here. The question goes to the open
  // descriptor, not to the name, which may lead elsewhere by now.
  if (!S_ISREG(info.st_mode)) return {Damaged, {}, "it is no file"};

  StoredFile found{Whole};
  char part[1 << 16];
  // Only a read of 0 bytes is the end; a short one is not. An error midway drops what was read, so
  // a part never passes for the whole.
  while (true) {
    const ssize_t count = read(opened.number, part, sizeof part);
    if (count == 0) return found;
    if (count > 0)
      found.content.append(part, std::size_t(count));
    else if (errno != EINTR)
      return failed(Refused, errno);
  }
}

bool putAside(const std::filesystem::path& file) {
  const std::filesystem::path aside = file.string() + ".damaged";
  std::error_code failure;
  std::filesystem::rename(file, aside, failure);
  const int reason = failure.value();
  // A rename replaces an older file, but not a folder by a file, a file by a folder, or a folder
  // that has content. Then the older one is removed first and the rename tried again.
  if (reason == EISDIR || reason == ENOTDIR || reason == ENOTEMPTY || reason == EEXIST) {
    std::filesystem::remove_all(aside, failure);
    std::filesystem::rename(file, aside, failure);
  }
  return !failure;
}

bool makeWayFor(const std::filesystem::path& file) {
  // True only where something was in the way and has been moved; false also means that the place
  // was free or held a regular file.
  return isOtherThan(S_IFREG, file) && putAside(file);
}

void makeFolderOf(const std::filesystem::path& file) {
  const std::filesystem::path folder = file.parent_path();
  // If this fails, the obstacle is still there and create_directories() throws.
  if (isOtherThan(S_IFDIR, folder)) putAside(folder);
  std::filesystem::create_directories(folder);
}

}  // namespace ladle
