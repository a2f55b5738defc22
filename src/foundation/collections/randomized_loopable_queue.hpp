#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "foundation/collections/item_text.hpp"
#include "kernel/console.hpp"
#include "kernel/describe.hpp"
#include "kernel/random.hpp"

namespace ladle::zeph::inline data_structures {

template <class T>
class RandomizedLoopableQueue;

template <class T>
struct LoopableElement {
  using Type = T;
};
/// A queue in a queue is one and the same in the list, in the cycle and with whoever took it.
template <class T>
struct LoopableElement<RandomizedLoopableQueue<T>> {
  using Type = std::shared_ptr<RandomizedLoopableQueue<T>>;
};

/// Hands out the elements of a list in a random order, each once; then the next cycle begins, in an order of its own.
/// Changes of the list count from the next cycle on.
template <class T>
class RandomizedLoopableQueue {
 public:
  using Element = typename LoopableElement<T>::Type;
  enum class AutoSetupNewQueue { No, Yes };

  /// Begins the first cycle. `random` must outlive the queue.
  void Initialize(Random& random) {
    random_ = &random;
    SetupNewQueue();
  }
  void SetupNewQueue() {
    if (!random_ && !list_.empty()) throw std::logic_error("The queue has not been initialized");
    queue_ = list_;
    for (std::size_t left = queue_.size(); left > 1; --left) std::swap(queue_[left - 1], queue_[random_->index(left)]);
  }
  /// Throws std::out_of_range when the cycle is used up, or the list was empty when it began.
  Element GetNext(AutoSetupNewQueue autoSetupNewQueue) {
    if (queue_.empty()) throw std::out_of_range("The queue is empty");
    Element next = std::move(queue_.front());
    queue_.erase(queue_.begin());
    if (queue_.empty() && autoSetupNewQueue == AutoSetupNewQueue::Yes) SetupNewQueue();
    return next;
  }

  /// The list, free to be changed, and what is left of this cycle.
  std::vector<Element>& DefaultList() { return list_; }
  const std::vector<Element>& CurrentQueue() const { return queue_; }
  const Element& operator[](std::size_t index) const { return list_.at(index); }

  void AddElement(Element element) { list_.push_back(std::move(element)); }
  /// These three throw std::out_of_range where the list has no such element.
  void ReplaceElement(std::size_t index, Element element) { list_.at(index) = std::move(element); }
  void RemoveAt(std::size_t index) {
    if (index >= list_.size()) throw std::out_of_range("The list has no such element");
    list_.erase(list_.begin() + std::ptrdiff_t(index));
  }
  void RemoveLast() { RemoveAt(list_.size() - 1); }

  /// Writes what is left of this cycle to the engine's log.
  void LogQueue() const {
    std::string text;
    for (auto& element : queue_) (text += text.empty() ? "" : "\n") += TextOf(element);
    console::info(text);
  }

 private:
  std::vector<Element> list_, queue_;
  Random* random_ = nullptr;
  DESCRIBED_TEMPLATE(RandomizedLoopableQueue, list_);
};

}  // namespace ladle::zeph::inline data_structures
