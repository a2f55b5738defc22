/*
 * Turns the names and pictures of other players into something that a row can show, within fixed
 * limits. DownloadPicture waits for Fetch to bring the file, then has Unpack decode, crop and
 * shrink it in the background. A failure at any of these steps reaches the caller as an exception,
 * so there is no empty result to test for.
 */
#include "game/leaderboard/ui/strangers.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/gpu/jpeg.hpp"
#include "engine/paint/markup.hpp"
#include "engine/paint/sheet.hpp"
#include "kernel/background.hpp"
#include "kernel/utf8.hpp"
#include "kernel/waits.hpp"
#include "services/cloud/cloud_storage.hpp"
#include "services/web/known_hosts.hpp"
#include "services/web/web_request.hpp"

namespace ladle::world::inline ui {
namespace {

constexpr int longestName = 24;
constexpr std::int64_t largestFile = 1 << 20;
constexpr std::uint32_t largestSide = 1024;
constexpr int keptSide = 256;
// In seconds of real time, for a whole fetch with all its moves together, not for each request.
constexpr double patience = 10;
constexpr int mostMoves = 3;
constexpr std::string_view cloudScheme = "cloud://";

/// Breaks a line, or turns the direction of writing round.
bool Steers(char32_t c) {
  // The control characters, then the line and paragraph separators with the embeddings and
  // overrides that follow them, then the isolates.
  return c < ' ' || (c >= 0x7F && c < 0xA0) || (c >= 0x2028 && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
}

/// Asked before it is unpacked: a few bytes can claim gigabytes.
bool HasAModestSize(std::string_view png) {
  constexpr std::size_t width = 16, height = 20;  // where the header has them
  auto numberAt = [&](std::size_t at) {
    std::uint32_t number = 0;
    // Big-endian. Without the cast a byte from 0x80 up could be negative, and its sign bits would
    // overwrite those gathered before.
    for (char byte : png.substr(at, 4)) number = number << 8 | std::uint8_t(byte);
    return number;
  };
  // The length is tested first, since substr throws when it starts beyond the end. The chunk's
  // type stands in the four bytes before the width, at 12.
  return png.size() >= height + 4 && png.substr(width - 4, 4) == "IHDR" && numberAt(width) <= largestSide &&
         numberAt(height) <= largestSide;
}

Picture Decode(const std::string& file) {
  const auto bytes = std::as_bytes(std::span(file));
  // The JPEG reader takes the limit itself, while a PNG is measured beforehand. A file of any
  // other kind fails at the test for IHDR.
  if (isJpeg(bytes)) return readJpeg(bytes, largestSide);
  if (!HasAModestSize(file)) throw std::runtime_error("it is neither PNG nor JPEG, or too large");
  return readPng(bytes);
}

Picture MiddleSquare(const Picture& whole) {
  Picture square(glm::ivec2(std::min(whole.size.x, whole.size.y)));
  // Trims the longer side evenly: 300 by 200 gives a square of 200 that starts at x = 50.
  const glm::ivec2 corner = (whole.size - square.size) / 2;
  for (int y = 0; y < square.size.y; ++y)
    std::copy_n(whole.pixel(corner.x, corner.y + y), square.size.x * 4, square.pixel(0, y));
  return square;
}

Picture Halved(const Picture& large) {
  // Rounds up, so an odd side keeps its last column: 5 becomes 3, and the third pixel averages
  // column 4 with itself because `right` stops at the edge.
  Picture small((large.size + 1) / 2);
  for (int y = 0; y < small.size.y; ++y)
    for (int x = 0; x < small.size.x; ++x) {
      const int right = std::min(2 * x + 1, large.size.x - 1), top = std::min(2 * y + 1, large.size.y - 1);
      for (int part = 0; part < 4; ++part)
        small.pixel(x, y)[part] = std::uint8_t((large.pixel(2 * x, 2 * y)[part] + large.pixel(right, 2 * y)[part] +
                                                large.pixel(2 * x, top)[part] + large.pixel(right, top)[part]) /
                                               4);
    }
  return small;
}

std::shared_ptr<Sheet> Unpack(const std::string& file) {
  // A side of 1000 goes to 500 and then 250. Smaller pictures are not enlarged, so the sheet may
  // have any side up to the limit.
  Picture picture = MiddleSquare(Decode(file));
  while (picture.size.x > keptSide) picture = Halved(picture);
  return std::make_shared<Sheet>(std::move(picture));
}

Task<std::string> Fetch(const Lifetime&, CloudStorage& cloud, const KnownHosts& hosts, std::string address) {
  CancelSource limit;
  limit.cancelAfter(patience, TimeKind::Real);
  try {
    if (address.starts_with(cloudScheme))
      co_return co_await cloud.download(address.substr(cloudScheme.size()), largestFile, limit.token());
    // Allows three moves, thus four requests. Each new address goes through the check of hosts
    // again, since a known host can point to an unknown one.
    for (int moves = 0; moves <= mostMoves; ++moves) {
      if (!hosts.have(address)) throw std::invalid_argument("pictures do not come from such addresses");
      WebRequest request(address, WebRequest::Moved::Tell);
      co_await nextFrameWhen([&] { return request.isDone(); }, limit.token());
      address = request.movedTo();
      if (address.empty()) co_return request.answer();
    }
    throw std::runtime_error("it moves about");
  } catch (const OperationCancelled&) {
    // The limit ends a wait by cancelling. Callers get an ordinary error instead, as for the other
    // failures.
    throw std::runtime_error("it takes too long");
  }
}

}  // namespace

std::string HarmlessName(std::string_view name) {
  std::string shown;
  std::size_t at = 0;
  // Counts characters, not bytes; `next` moves `at` past each one.
  for (int read = 0; read < longestName && at < name.size(); ++read) {
    const char32_t character = utf8::next(name, at);
    utf8::append(shown, Steers(character) ? ' ' : character);
  }
  // Comes last, on the finished text, so that neither the cut nor the added spaces can change its
  // result.
  return withoutMarkup(shown);
}

Task<std::shared_ptr<Sheet>> DownloadPicture(const Lifetime& owner, CloudStorage& cloud, const KnownHosts& hosts,
                                             std::string address) {
  std::string file = co_await Fetch(owner, cloud, hosts, std::move(address));
  // The job owns the file's bytes and does not lean on this coroutine's copy.
  auto unpacking = inBackground([file = std::move(file)] { return Unpack(file); });
  co_return co_await unpacking;
}

}  // namespace ladle::world::inline ui
