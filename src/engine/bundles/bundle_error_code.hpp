/*
 * Numbers the outcomes of bundle operations: -1 while one is running, 0 for success, and 1 to 9
 * for the failures.
 */
#pragma once
#include <cstdint>

#include "kernel/describe.hpp"

namespace ladle {

/// How an operation on bundles ended.
enum class BundleErrorCode : std::int32_t {
  // Only this value is written out; the others count up from it, so one put in between shifts all
  // that follow.
  NotFinished = -1,
  Success,
  NotInitialized,
  NetworkError,
  ManifestParseError,
  CatalogParseError,
  Cancelled,
  ManifestNotFound,
  BundleNotFound,
  CantAccessToURL,
  GroupNotExistInManifest,
};
ENUM(BundleErrorCode, NotFinished, Success, NotInitialized, NetworkError, ManifestParseError, CatalogParseError,
     Cancelled, ManifestNotFound, BundleNotFound, CantAccessToURL, GroupNotExistInManifest)

}  // namespace ladle
