#pragma once

/// What the player is told in place of a download's own failure when the disk is full: a better connection would not
/// help him.
namespace ladle::inline startup::FullDisk {

constexpr int errorCode = 153;
constexpr const char* advice = "Your device's storage is full. Please free up some space.";

}  // namespace ladle::inline startup::FullDisk
