#pragma once

// The settled classes of the foundation, for headers that only name them.

namespace ladle::zeph::inline application {
class IApplicationEventListener;
}  // namespace ladle::zeph::inline application

namespace ladle::zeph::inline asset_provider {
class AssetIcon;
class IAssetProvider;
class IIconProvider;
class ITrackableAssetProvider;
}  // namespace ladle::zeph::inline asset_provider

namespace ladle::zeph::inline diagnostics {
class ITrackableSystem;
}  // namespace ladle::zeph::inline diagnostics

namespace ladle::zeph::inline error_handler {
class IErrorHandler;
class SessionReloader;
class ZephCrashReporting;
}  // namespace ladle::zeph::inline error_handler

namespace ladle::zeph::inline localization {
class LocalizationUtils;
class LocalizedTimeSpanToStringConverter;
}  // namespace ladle::zeph::inline localization

namespace ladle::zeph::inline logging {
class IErrorWatch;
class IZephDevelopLogger;
class IZephLogger;
class LogFileIO;
struct LoggerConfig;
}  // namespace ladle::zeph::inline logging

namespace ladle::zeph::inline mission {
class MissionBase;
}  // namespace ladle::zeph::inline mission

namespace ladle::zeph::inline pooling {
class IPoolable;
}  // namespace ladle::zeph::inline pooling

namespace ladle::zeph::inline util {
class BucketRegionProvider;
class FileStream;
class IAsyncFileReader;
class IAsyncFileWriter;
class IDynamicRegistryIdentityProvider;
class IRegistryIdentityProvider;
class ISpeedTester;
class ZephRegionProvider;
}  // namespace ladle::zeph::inline util

namespace ladle::zeph::inline utility {
struct SerializableTimespan;
}  // namespace ladle::zeph::inline utility
