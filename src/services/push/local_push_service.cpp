#include "services/push/local_push_service.hpp"

#include "kernel/waits.hpp"

namespace ladle {

FIELDS(LocalPushService::Known, appId, externalUserId, isEnabled, isPermitted, opensLinksInApp, tags, triggers)

Task<bool> LocalPushService::arrives() {
  try {
    co_await cross(*this, line(), device_, "the push service");
    co_return true;
  } catch (const std::exception&) {
    co_return false;
  }
}

Task<bool> LocalPushService::askForPermission() {
  co_await nextFrame();
  co_return known_.isPermitted = true;
}

Task<bool> LocalPushService::setExternalUserId(std::string id) {
  if (!co_await arrives()) co_return false;
  known_.externalUserId = std::move(id);
  co_return true;
}

void LocalPushService::setTags(Values tags) {
  JsonNode change = JsonNode::object();
  for (auto& [key, value] : tags) change.set(key, known_.tags[key] = std::move(value));
  outbox_->post(change);
  std::erase_if(known_.tags, [](auto& tag) { return tag.second.empty(); });
}

void LocalPushService::setTriggers(Values triggers) {
  for (auto& [key, value] : triggers) known_.triggers[key] = std::move(value);
}

}  // namespace ladle
