/*
 * Filters, counts, sums and converts lists of texts, lists of whole numbers and text-to-number
 * dictionaries. Each node works out its answer in GetValue at every read, from what Find() on its
 * input gives, and keeps no result in between. The port's name is ignored, as each node has a
 * single output. Both filters rest on Pattern, but one compiles its expression in Init and the
 * other at each read.
 */
#include <optional>

#include "flow/graphs/node.hpp"
#include "flow/patterns/pattern.hpp"
#include "flow/variables/so_variable.hpp"
#include "kernel/console.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::flow_nodes {

// Each answers with no value where the node that it takes its list or dictionary from does.

using Texts = std::vector<std::string>;
using Numbers = std::vector<int>;

/// The texts in which the expression is found.
class FilterListNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto input = input_.Find();
    if (!input) return {};
    // The texts that remain keep their order. A search that Pattern gives up throws
    // std::runtime_error out of this call.
    std::erase_if(*input, [this](const std::string& text) { return !pattern_->isFoundIn(text); });
    return *input;
  }
  // The expression is a plain field and no input, so compiling it once is enough. An invalid one
  // throws std::invalid_argument here, and GetValue may only be called afterwards, since it
  // dereferences pattern_.
  void Init(GraphBuilder&) override { pattern_.emplace(filterRegex_); }
  std::string filterRegex_;
  std::optional<Pattern> pattern_;
  In<Texts> input_;
  Out output_;
  DESCRIBED(FilterListNode);
};
FIELDS_OF(FilterListNode, BaseNode, input_, filterRegex_, output_)

class GetListItemCountNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto list = list_.Find();
    if (!list) return {};
    // An empty list counts 0, while a missing one has given no value above.
    return int(list->size());
  }
  In<Texts> list_;
  Out count_;
  DESCRIBED(GetListItemCountNode);
};
FIELDS_OF(GetListItemCountNode, BaseNode, list_, count_)

/// Wraps round.
class SumListNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto input = input_.Find();
    if (!input) return {};
    // Added up as unsigned, because overflow of a signed int is undefined: 2147483647 and 1 make
    // 2147483648, which turns into -2147483648 as an int.
    unsigned sum = 0;
    for (int number : *input) sum += unsigned(number);
    return int(sum);
  }
  In<Numbers> input_;
  Out output_;
  DESCRIBED(SumListNode);
};
FIELDS_OF(SumListNode, BaseNode, input_, output_)

/// Fails at a text that is no whole number.
class ToIntListNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto input = input_.Find();
    if (!input) return {};
    Numbers numbers;
    for (const std::string& text : *input) numbers.push_back(Value(text).to<int>());
    return numbers;
  }
  In<Texts> input_;
  Out output_;
  DESCRIBED(ToIntListNode);
};
FIELDS_OF(ToIntListNode, BaseNode, input_, output_)

class ToStringListNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto input = input_.Find();
    if (!input) return {};
    Texts texts;
    // An empty list gives an empty list here, not the absence of a value.
    for (int number : *input) texts.push_back(toText(number));
    return texts;
  }
  In<Numbers> input_;
  Out output_;
  DESCRIBED(ToStringListNode);
};
FIELDS_OF(ToStringListNode, BaseNode, input_, output_)

/// The entries in whose key the expression is found. One that is invalid is logged, and gives no value.
class FilterDictionaryByKeysNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto input = input_.Find();
    if (!input) return {};
    // The expression is an input here and may differ between reads, so it is compiled each time.
    // Only std::invalid_argument is caught: a search that is given up throws std::runtime_error,
    // which goes on to the caller.
    try {
      const Pattern pattern(filterRegex_());
      StringIntDictionary kept;
      for (auto& [key, number] : *input)
        if (pattern.isFoundIn(key)) kept.Add(key, number);
      return kept;
    } catch (const std::invalid_argument& failure) {
      console::error(failure.what());
      return {};
    }
  }
  In<std::string> filterRegex_;
  In<StringIntDictionary> input_;
  Out output_;
  DESCRIBED(FilterDictionaryByKeysNode);
};
FIELDS_OF(FilterDictionaryByKeysNode, BaseNode, input_, filterRegex_, output_)

class GetDictionaryItemCountNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto dictionary = dictionary_.Find();
    if (!dictionary) return {};
    return int(dictionary->Count());
  }
  In<StringIntDictionary> dictionary_;
  Out count_;
  DESCRIBED(GetDictionaryItemCountNode);
};
FIELDS_OF(GetDictionaryItemCountNode, BaseNode, dictionary_, count_)

class GetKeysFromDictionaryNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto dictionary = dictionary_.Find();
    if (!dictionary) return {};
    Texts keys;
    // In the dictionary's own order of iteration, as in GetValuesFromDictionaryNode.
    for (auto& [key, number] : *dictionary) keys.push_back(key);
    return keys;
  }
  In<StringIntDictionary> dictionary_;
  Out keys_;
  DESCRIBED(GetKeysFromDictionaryNode);
};
FIELDS_OF(GetKeysFromDictionaryNode, BaseNode, dictionary_, keys_)

class GetValuesFromDictionaryNode final : public BaseNode {
  Value GetValue(std::string_view) override {
    auto dictionary = dictionary_.Find();
    if (!dictionary) return {};
    Numbers numbers;
    // Equal numbers are all kept: "a" and "b" that both hold 1 give two ones.
    for (auto& [key, number] : *dictionary) numbers.push_back(number);
    return numbers;
  }
  In<StringIntDictionary> dictionary_;
  Out values_;
  DESCRIBED(GetValuesFromDictionaryNode);
};
FIELDS_OF(GetValuesFromDictionaryNode, BaseNode, dictionary_, values_)

}  // namespace ladle::zeph::flow_nodes
