/*
 * Collects records as JSON text and appends them to the file in batches. The post() that finds the
 * queue empty starts deliver(), and whatever is posted until that writes goes along with it.
 */
#include "services/line/outbox.hpp"

#include <fstream>

#include "engine/device/device.hpp"
#include "kernel/console.hpp"
#include "kernel/stored_file.hpp"
#include "kernel/waits.hpp"

namespace ladle {
namespace {

constexpr std::size_t mostWaiting = 10'000;
// In bytes: 4 * 2^20 = 4,194,304. The size is checked before a batch is added, so the file can
// grow past it by one batch.
constexpr std::uintmax_t fullFile = 4 << 20;

}  // namespace

Outbox::~Outbox() {
  if (!waiting_.empty() && isOpen()) write();
}

void Outbox::post(const JsonNode& record) {
  if (waiting_.size() == mostWaiting) waiting_.pop_front();
  waiting_.push_back(toJson(record));
  if (waiting_.size() == 1) deliver().forget();
}

std::vector<JsonNode> Outbox::posted() const {
  std::vector<JsonNode> records;
  std::ifstream file(file_);
  for (std::string line; std::getline(file, line);) records.push_back(JsonNode::parse(line));
  for (auto& line : waiting_) records.push_back(JsonNode::parse(line));
  return records;
}

Task<> Outbox::deliver() {
  co_await seconds(line_.delay, TimeKind::Real);
  if (!line_.failure.empty()) console::warn(file_.filename().string() + " takes nothing: " + line_.failure);
  co_await when([this] { return isOpen(); });
  write();
}

bool Outbox::isOpen() const {
  return device_.isOnline() && !line_.isSilent && line_.failure.empty();
}

void Outbox::write() {
  // Empties the queue even without a file, so that the next post() starts a delivery again.
  auto records = std::exchange(waiting_, {});
  if (file_.empty()) return;
  makeWayFor(file_);
  std::error_code none;
  // For a missing file the size comes back as the largest number, which only the error code tells
  // from a full one.
  bool isFull = std::filesystem::file_size(file_, none) > fullFile && !none;
  std::ofstream file(file_, isFull ? std::ios::trunc : std::ios::app);
  for (auto& record : records) file << record << '\n';
}

}  // namespace ladle
