#pragma once
#include <cstdint>
#include <string_view>

namespace ladle {

constexpr std::uint64_t digestOfNothing = 14695981039346656037u;

/// Tells bytes from any others (FNV-1a), but is no protection against forgery. What comes in pieces goes on from the
/// digest of those before.
constexpr std::uint64_t digestOf(std::string_view bytes, std::uint64_t before = digestOfNothing) {
  for (char byte : bytes) before = (before ^ std::uint8_t(byte)) * 1099511628211u;
  return before;
}

}  // namespace ladle
