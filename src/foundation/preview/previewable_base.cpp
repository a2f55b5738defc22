/*
 * Registers a component with the previewer when it is enabled and takes it out again when it is
 * disabled. Enter first puts the identity into the key if one is wanted, and only then starts the
 * registration, which asks GetUniqueIdentifier for the finished key.
 */
#include "foundation/preview/previewable_base.hpp"

#include <stdexcept>

#include "kernel/waits.hpp"

namespace ladle::zeph::inline preview {
namespace {

constexpr std::string_view identityMark = "{id}";

}  // namespace

FIELDS(PreviewableBase, useIdentityProvider_, provider_, key_)

void PreviewableBase::Inject(IPreviewer& previewer) {
  previewer_ = previewer;
}

Task<std::string> PreviewableBase::GetUniqueIdentifier() {
  co_await when([this] { return !useIdentityProvider_ || hasIdentity_; });
  co_return key_;
}

void PreviewableBase::enabled() {
  entering_ = CancelSource();
  Enter(entering_.token()).forget();
}

void PreviewableBase::disabled() {
  entering_.cancel();
  if (previewer_) previewer_->UnregisterPreviewable(*this);
  Exit();
}

IPreviewIdentityProvider& PreviewableBase::Provider() const {
  if (key_.find(identityMark) == key_.npos)
    throw std::logic_error("This previewable must have {id} in its key if it wants to use an identity provider.");
  if (!provider_) throw std::logic_error("This previewable must have a provider");
  auto* provider = provider_->get<IPreviewIdentityProvider>();
  if (!provider) throw std::logic_error("This previewable must have a VALID provider");
  return *provider;
}

Task<> PreviewableBase::Enter(CancelToken token) {
  // The filled key outlasts disabling. Without the check on hasIdentity_, enabling again would
  // call Provider(), which throws once the mark is gone from the key.
  if (useIdentityProvider_ && !hasIdentity_) {
    std::string identity = co_await Provider().GetIdentifier().endedBy(token);
    // The search goes on behind the inserted text, so an identity that itself contains the mark is
    // not replaced over and over.
    for (auto at = key_.find(identityMark); at != key_.npos; at = key_.find(identityMark, at + identity.size()))
      key_.replace(at, identityMark.size(), identity);
    hasIdentity_ = true;
  }
  previewer_->RegisterPreviewable(*this).forget();
  Initialize();
}

}  // namespace ladle::zeph::inline preview
