#include "game/data/saves/save_trouble.hpp"

#include <cerrno>

#include "foundation/files/disk_space.hpp"

namespace ladle::inline data {

static SaveTrouble::Reason reasonOf(std::error_code cause) {
  if (zeph::IsOutOfSpace(cause)) return SaveTrouble::Reason::DiskFull;
  switch (cause.value()) {
    case EROFS:
    case EACCES:
    case EPERM:
      return SaveTrouble::Reason::ReadOnly;
    default:
      return SaveTrouble::Reason::Other;
  }
}

void SaveTrouble::Report(std::error_code cause) {
  if (std::exchange(isOn_, true)) return;
  untold_ = reasonOf(cause);
  changed_();
}

void SaveTrouble::End() {
  if (!std::exchange(isOn_, false)) return;
  untold_.reset();
  changed_();
}

}  // namespace ladle::inline data
