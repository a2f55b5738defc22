#pragma once
#include <deque>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/json.hpp"
#include "kernel/task.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

/// Records on their way to a service that never answers, played by a file of JSON lines. They wait in their order
/// while the line is bad or the device has no network. When too many wait, the oldest are lost; so is a full file.
class Outbox final : public Lifetime {
 public:
  /// Without a file, what arrives is gone.
  Outbox(std::filesystem::path file, const Device& device) : file_(std::move(file)), device_(device) {}
  /// What still waits gets through now, if the line lets it.
  ~Outbox();

  ServiceLine& line() { return line_; }
  void post(const JsonNode& record);
  /// What the file has, also of earlier runs, and what still waits.
  std::vector<JsonNode> posted() const;

 private:
  Task<> deliver();
  bool isOpen() const;
  void write();

  std::filesystem::path file_;
  const Device& device_;
  ServiceLine line_;
  std::deque<std::string> waiting_;
};

}  // namespace ladle
