#pragma once
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/background.hpp"
#include "kernel/event.hpp"
#include "kernel/json.hpp"
#include "kernel/task.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

/// Somebody else was faster.
struct DocumentChanged : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// A document as the store had it when it was asked.
struct DocumentSnapshot {
  std::string id;
  bool exists = false;
  JsonNode fields = JsonNode::object();
};

/// Stands in for the cloud's store of documents, which are objects of JSON in collections. They lie in one file on this
/// device, and a line of its own lies between them and the game, which can be as slow and unreliable as any.
///
/// What is asked happens on another thread, in the order of the questions, and is on the disk when the answer comes. It
/// happens also when nobody waits for the answer any more.
class DocumentStore final : public Lifetime {
 public:
  using Line = ServiceLine;

  /// Makes the file and its folder where they are missing. A damaged one is kept beside the new one. While
  /// the disk allows neither, every question fails with the reason.
  DocumentStore(const std::string& file, const Device& device);

  Line& line() { return line_; }
  /// The store's one rule of access: a user who has been deleted is refused, so that no device brings his documents
  /// back.
  void refuseWhile(std::function<bool()> isUserDeleted) { isUserDeleted_ = std::move(isUserDeleted); }
  Event<>& refused() { return refused_; }

  Task<DocumentSnapshot> get(std::string collection, std::string id);
  /// All of a collection, by their ids. One below a document is named "collection/id/name".
  Task<std::vector<DocumentSnapshot>> list(std::string collection);
  /// Fails when there is such a document already.
  Task<> create(std::string collection, std::string id, JsonNode fields);
  /// Makes the document, or replaces all of it.
  Task<> set(std::string collection, std::string id, JsonNode fields);
  /// Sets these fields and leaves the others. Fails when there is no such document. Where some are `expected` to be as
  /// they were, it throws DocumentChanged, and has changed nothing, when one is not: null for a field that is not
  /// there.
  Task<> update(std::string collection, std::string id, JsonNode fields, JsonNode expected = JsonNode::object());
  Task<> removeFields(std::string collection, std::string id, std::vector<std::string> names);
  Task<> remove(std::string collection, std::string id);

 private:
  class Database;
  void open();
  template <class Work>
  Task<std::invoke_result_t<Work&, Database&>> ask(Work work);

  std::string file_;
  std::shared_ptr<Database> database_;  // none until the file could be opened
  Lane lane_;
  const Device& device_;
  Line line_;
  std::function<bool()> isUserDeleted_;
  Event<> refused_;
};

}  // namespace ladle
