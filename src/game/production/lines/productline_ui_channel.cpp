/*
 * Keeps a map from a line's identifier to the provider that lets a screen preview it.
 */
#include "game/production/lines/productline_ui_channel.hpp"

#include "foundation/logging/logger.hpp"

namespace ladle::world {

Task<> ProductlineUIChannel::RegisterPreviewDataProvider(Ref<IProductlinePreviewDataProvider> provider) {
  const std::string identifier = co_await provider->GetUniqueIdentifier();
  // An entry whose Ref is empty reads as null here, so a new provider may take over its
  // identifier.
  if (GetProvider(identifier))
    logger_.E("There is a second product line {0}", {identifier});
  else
    providers_[identifier] = provider;
}

void ProductlineUIChannel::UnregisterPreviewDataProvider(const IProductlinePreviewDataProvider& provider) {
  // Matches by address, since asking for the identifier would need a task.
  std::erase_if(providers_, [&](auto& entry) { return !entry.second || entry.second.get() == &provider; });
}

IProductlinePreviewDataProvider* ProductlineUIChannel::GetProvider(const std::string& identifier) const {
  auto found = providers_.find(identifier);
  return found == providers_.end() ? nullptr : found->second.get();
}

}  // namespace ladle::world
