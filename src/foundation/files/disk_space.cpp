/*
 * Tells a lack of room from other failures, either by an error code or by writing a trial file.
 */
#include "foundation/files/disk_space.hpp"

#include <cerrno>
#include <filesystem>

#include "foundation/files/file_util.hpp"

namespace ladle::zeph::inline util {

bool IsOutOfSpace(std::error_code cause) {
  return cause.value() == ENOSPC || cause.value() == EDQUOT || cause.value() == EFBIG;
}

bool IsDiskFull(const std::string& folder) {
  const std::string trial = folder + "/room";
  std::error_code cause, ignored;
  try {
    FileUtil::Write(trial, Bytes(1 << 20));
  } catch (const std::system_error& failure) {
    cause = failure.code();
  }
  // Done after a failure too, which may leave a part of the file behind. With an error code,
  // remove does not throw.
  std::filesystem::remove(trial, ignored);
  return IsOutOfSpace(cause);
}

}  // namespace ladle::zeph::inline util
