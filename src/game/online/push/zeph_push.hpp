/*
 * Declares the push interface and its two implementations, one that hands everything to
 * PushService and one that drops nearly all of it. Callers use the same calls on either and need
 * not ask which device they run on. Tags and triggers travel as key and value pairs, and single
 * tags take the same path as whole sets.
 */
#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/push/push_service.hpp"

namespace ladle::zeph::inline push {

/// The game's way to push notifications. It outlives sessions, so whoever registers keeps the subscription.
class IZephPush {
 public:
  using Values = PushService::Values;

  virtual ~IZephPush() = default;

  /// False when the service has not taken it, so that it is worth another try.
  virtual Task<bool> SetExternalUserId(std::string userId) = 0;
  virtual void InitializePush(std::string appId) = 0;
  // Wraps the pair into a set of one, so an implementation has only SendTags to override.
  void SendTag(std::string key, std::string value) { SendTags({{std::move(key), std::move(value)}}); }
  virtual void DeleteTag(std::string key) = 0;
  virtual void SendTags(Values tags) = 0;
  virtual Subscription RegisterToOnOpenedFromNotification(std::function<void(const std::string& id)> callback) = 0;
  // The callback runs only for presses of the button with this name.
  virtual Subscription RegisterToInAppMessageButton(std::string buttonActionName, std::function<void()> callback) = 0;
  virtual void AddTriggers(Values triggers) = 0;
  virtual void SetSubscription(bool enable) = 0;
};

class ZephPush final : public Lifetime, public IZephPush {
 public:
  INJECTED(ZephPush, (PushService & service, IZephLogger& logger)) : service_(service), logger_(logger) {}

  // The id is taken by value, so that the coroutine still owns it after it has been suspended.
  Task<bool> SetExternalUserId(std::string userId) override;
  void InitializePush(std::string appId) override;
  void DeleteTag(std::string key) override { service_.deleteTag(std::move(key)); }
  void SendTags(Values tags) override { service_.setTags(std::move(tags)); }
  Subscription RegisterToOnOpenedFromNotification(std::function<void(const std::string&)> callback) override;
  Subscription RegisterToInAppMessageButton(std::string buttonActionName, std::function<void()> callback) override;
  void AddTriggers(Values triggers) override { service_.setTriggers(std::move(triggers)); }
  void SetSubscription(bool enable) override { service_.setEnabled(enable); }

 private:
  PushService& service_;
  IZephLogger& logger_;
};

/// For devices on which the service is not used.
class PassiveZephPush final : public Lifetime, public IZephPush {
 public:
  INJECTED(PassiveZephPush, (PushService & service, IZephLogger& logger, const Device& device))
      : service_(service), logger_(logger), device_(device) {}

  // Reports success at once, since false would tell the caller to try again.
  Task<bool> SetExternalUserId(std::string) override { co_return true; }
  void InitializePush(std::string appId) override;
  void DeleteTag(std::string) override {}
  void SendTags(Values) override {}
  // The callback is dropped and the subscription is empty, so the caller may store it like a real
  // one.
  Subscription RegisterToOnOpenedFromNotification(std::function<void(const std::string&)>) override { return {}; }
  Subscription RegisterToInAppMessageButton(std::string, std::function<void()>) override { return {}; }
  void AddTriggers(Values) override {}
  // The one call that still reaches the service here, so that the subscription can be switched on
  // or off on these devices too.
  void SetSubscription(bool enable) override { service_.setEnabled(enable); }

 private:
  PushService& service_;
  IZephLogger& logger_;
  const Device& device_;
};

}  // namespace ladle::zeph::inline push
