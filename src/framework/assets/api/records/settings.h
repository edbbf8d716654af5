// Settings of archives and pictures.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

// A fraction from 0 to 1, despite its key: with 0.1, about one in ten failed downloads is logged
// as an error.
inline const Setting<float> ArchiveErrorSampling{"ab-download-failed-error-sampling-percentage", 0.1f};
inline const Setting<int> CacheDiskMaxMbAllowed{"cache-disk-max-mb-allowed", 80};
// While this is true, as it is by default, a memory warning only publishes its event and unloads
// nothing.
inline const Setting<bool> DisableResourcesUnloadUnusedAssetsForLowMemoryEvent{
    "disable-resources-unload-unused-assets-for-low-memory-event", true};
inline const Setting<bool> EnableLruCacheSystem{"enable-lru-cache-system"};
// If on, the folder named by the manifest is deleted before a new download is saved.
inline const Setting<bool> EnableRemoveOldBundleVersions{"enable-remove-old-bundle-versions"};
inline const Setting<float> LoadingScreenTransparentAutoCancelSeconds{
    "loading-screen-transparent-autocancel-seconds", 10.f};
inline const Setting<Text> SocialPictureHost{"social-picture-host"};
inline const Setting<bool> SpriteAtlasTiersEnabled{"sprite-atlas-tiers-enabled"};
inline const Setting<int> TimeBetweenMemoryWarningsConfig{"time-between-memory-warnings-config", 60};

}
