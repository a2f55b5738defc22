#pragma once

// The settled classes of the services, for headers that only name them.

namespace ladle {
class AnalyticsService;
class AttributionService;
class AuthService;
class CloudDependencies;
class CloudStorage;
class CrashReporter;
class DeviceLogin;
class DocumentStore;
class Geolocation;
class MessagingService;
class IRemoteConfig;
class SocialLogin;
}  // namespace ladle

namespace ladle::zeph::inline advertisements {
class IAdDataGetter;
class IAdManager;
class IAdMediationAdapter;
}  // namespace ladle::zeph::inline advertisements

namespace ladle::zeph::inline analytics {
class IAnalyticsManager;
class IAttributionManager;
}  // namespace ladle::zeph::inline analytics

namespace ladle::zeph::inline authentication {
class IAuthenticationManager;
class IFacebookAccess;
class IZephIDManager;
class ZephSignInWithAppleManager;
}  // namespace ladle::zeph::inline authentication

namespace ladle::zeph::inline feedback {
class IZephLogSender;
}  // namespace ladle::zeph::inline feedback
