/*
 * Finds pictures in memory, on the disk or in the network, in this order. Load answers at once
 * from _entries if the texture is there and not stale. Otherwise it connects the caller to the
 * entry's signal and, for a new entry, starts Fetch, which raises that signal for all waiting
 * callers when it ends. An entry without a texture stands for a load under way. UnloadContext
 * therefore leaves such an entry in the map, and Fetch drops it at the end if no context is left.
 */
#include "framework/assets/sprite_texture_cache.h"

#include "base/awaited.h"
#include "base/unicode.h"
#include "engine/http.h"
#include "framework/assets/api/download_event.h"
#include "framework/assets/api/records/settings.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/disk_service.h"

namespace Harbix {

// A kept file begins with the time of the download, in ticks. After that comes the picture's own file.
static constexpr size_t DateBytes = sizeof(int64_t);
// The date is copied byte for byte to and from the file, so this assertion fixes the byte order of
// the kept files.
static_assert(std::endian::native == std::endian::little);

static constexpr double PictureTimeoutSeconds = 30;
static constexpr size_t MaxPictureBytes = 16 << 20;

static bool IsStale(DateTime downloaded) {
    return DateTime::UtcNow() - downloaded > TimeSpan::FromDays(7);
}

// Decodes a picture on another thread, because a picture that a player has chosen may be large.
static Routine DecodeTexture(Bytes bytes, Ref<Texture>* to) {
    // A picture that can't be decoded leaves the texture null, and Fetch takes this as a sign to
    // try the next source. The pointer leads into an entry that Fetch keeps alive meanwhile.
    try {
        *to = Make<Texture>(co_await Worker([bytes = std::move(bytes)] {
            static constexpr int minSide = 1024;  // pixels on a side; the game shows these pictures small
            // Halving goes on from 4,194,304 pixels upwards: 2048 x 2048 is still halved, 2047 x
            // 2048 is not. The cast keeps the product of two large sides from overflowing an int.
            auto picture = Bitmap::Decode(bytes, minSide);
            while (int64_t(picture.width) * picture.height >= 4 * minSide * minSide) picture = picture.Half();
            return picture;
        }));
    } catch (const FormatError& broken) {
        Log::Warn(broken);
    }
}

static constexpr const char* PictureFolder = "cachedTextures";

static uintmax_t MaxDiskBytes() {
    if (!Settings::EnableLruCacheSystem()) return UINTMAX_MAX;
    // A negative setting counts as 0. The cast comes before the shift because 2048 MB would
    // already overflow an int.
    return uintmax_t(std::max(Settings::CacheDiskMaxMbAllowed(), 0)) << 20;
}

Text SpriteTextureCache::GetDiskPath(const Text& cacheName, int version) {
    std::string name = version ? Concat(cacheName, '_', version) : cacheName.Str();
    // Cuts the scheme and the host, up to the slash before the path. If there is no such slash,
    // nothing remains, and the name becomes "_" below.
    if (size_t scheme = name.find("://"); scheme != name.npos) {
        name.erase(0, std::min(name.find('/', scheme + 3), name.size()));
    }
    // With a signed char, the bytes of non-ASCII letters would be negative, so below ' ', and
    // would all turn into '_'.
    std::ranges::replace_if(
        name, [](unsigned char c) { return c < ' ' || std::strchr("/\\:*?\"<>|", c); }, '_');
    if (name.find_first_not_of('.') == name.npos) name += '_';  // "." and ".." are folders
    return Concat(PictureFolder, '/', name);
}

Connection SpriteTextureCache::Load(
    const Picture& requestedPicture, Function<void(const Ref<Texture>&)> done, const Text& context) {
    Picture picture = requestedPicture;
    if (picture.cacheName.Empty()) {
        // The search starts at 1, so a '?' in first place doesn't make the name empty. Without a
        // query, the whole URL is the name.
        picture.cacheName = picture.url.View().substr(0, picture.url.View().find('?', 1));
    }
    if (picture.cacheName.Empty()) {
        Log::Error("Tried to load cached texture with no name");
        done(nullptr);
        return Connection();
    }
    Text key = ToLower(picture.cacheName);
    auto& cachedEntry = _entries[key];
    // An entry that is still loading isn't new, so this call joins its download.
    bool isNew = !cachedEntry || (cachedEntry->texture && IsStale(cachedEntry->downloaded));
    if (isNew) cachedEntry = Make<Entry>();
    // This copy keeps the entry alive if `done` or Fetch removes it from the map, which would
    // leave cachedEntry dangling.
    auto entry = cachedEntry;
    entry->contexts.insert(context);
    if (entry->texture) {
        done(entry->texture);
        return Connection();
    }
    // Connects before Fetch starts, because `loaded` is raised just once.
    auto connection = entry->loaded.Connect(std::move(done));
    if (isNew) _routines.Start(Fetch(picture, key, entry));
    return connection;
}

Routine SpriteTextureCache::Fetch(Picture picture, Text key, Ref<Entry> entry) {
    auto disk = Service<DiskService>().Get();
    Text path = GetDiskPath(picture.cacheName, picture.version);
    const Awaited<std::optional<Bytes>> read;
    disk->ReadFile(path, read.Callback());
    const auto stored = co_await read;
    Bytes storedPicture;
    if (Enabled && stored && stored->size() > DateBytes) {
        int64_t ticks;
        std::memcpy(&ticks, stored->data(), DateBytes);
        // A date in the future, for example after the clock was set back, would give a negative
        // age and make the file look fresh until then.
        entry->downloaded = DateTime(std::clamp<int64_t>(ticks, 0, DateTime::UtcNow().Ticks()));
        storedPicture.assign(stored->begin() + DateBytes, stored->end());
        // Decodes a copy, because the bytes are needed again below if the network fails.
        if (!IsStale(entry->downloaded)) co_await DecodeTexture(storedPicture, &entry->texture);
    }

    if (!entry->texture) {
        HttpRequest request{
            .url = picture.url.Str(), .timeoutSeconds = PictureTimeoutSeconds, .maxBytes = MaxPictureBytes};
        const Text socialHost = Settings::SocialPictureHost();
        if (socialHost.Empty() || request.url.find(socialHost.View()) == request.url.npos) {
            request.headers = {{"x-xorvane", "true"}};
        }
        const double startTime = Frame::RealNow();
        auto answer = co_await Http::Send(std::move(request));
        DownloadEvent::Raise(picture.url, answer.status, answer.body.size(), Frame::RealNow() - startTime);
        if (answer.Ok()) co_await DecodeTexture(answer.body, &entry->texture);
        // Set after a failure too, so an outdated picture shown instead counts as fresh in memory.
        // Its file keeps the old date.
        entry->downloaded = DateTime::UtcNow();
        if (entry->texture && Enabled && disk->CanWriteToDisk()) {
            auto date = std::bit_cast<std::array<uint8_t, DateBytes>>(entry->downloaded.Ticks());
            answer.body.insert(answer.body.begin(), date.begin(), date.end());
            disk->SaveFile(path, std::move(answer.body));
            disk->TrimFolder(PictureFolder, MaxDiskBytes());
            // Removes up to 100 earlier versions: version 3 deletes 0 to 2, version 250 deletes
            // 150 to 249. A picture without a version deletes nothing.
            for (int older = std::max(0, picture.version - 100); older < picture.version; ++older) {
                disk->DeleteFile(GetDiskPath(picture.cacheName, older));
            }
        }
        // An outdated picture is better than none. After the next start, it is asked for again.
        if (!entry->texture && !storedPicture.empty()) {
            co_await DecodeTexture(std::move(storedPicture), &entry->texture);
        }
    }

    if (!entry->texture) Log::Warn("Texture download failed", {{"url", picture.url}});
    // After a failure, the next Load must find no entry, or it would wait for a signal that has
    // already been raised.
    if (!entry->texture || !Enabled || entry->contexts.empty()) _entries.erase(key);
    entry->loaded.RaiseGuarded("Picture from the network", entry->texture);
}

void SpriteTextureCache::UnloadContext(const Text& context) {
    std::erase_if(_entries, [&](auto& named) {
        auto& entry = *named.second;
        // The context is removed from loading entries too, but only those with a texture are
        // erased here.
        return entry.contexts.erase(context) && entry.contexts.empty() && entry.texture;
    });
}

void SpriteTextureCache::UnloadAll() {
    // Stops the loads first: a Fetch that ran on would later erase its key, which might belong to
    // a newer entry by then.
    _routines.StopAll();
    _entries.clear();
}

void SpriteTextureCache::LogMemory() const {
    constexpr int64_t bigSize = 512 << 10;  // bytes
    constexpr int64_t bytesPerPixel = 4;
    int count = 0, bigCount = 0;
    int64_t totalSize = 0, biggestSize = 0;
    for (auto& [name, entry] : _entries) {
        if (!entry->texture) continue;
        // An estimate from the size in pixels: 363 x 363 takes 527,076 bytes and counts as big,
        // 362 x 362 doesn't.
        const int64_t size = bytesPerPixel * entry->texture->Width() * entry->texture->Height();
        if (size > bigSize) Log::Warn("BIG texture found", {{"texture_name", name}, {"total_size", size}});
        ++count;
        bigCount += size > bigSize;
        totalSize += size;
        biggestSize = std::max(biggestSize, size);
    }
    Log::Warn("Calculated memory usage from textures in the sprite texture cache",
        {{"texture_count", count}, {"big_texture_count", bigCount}, {"total_allocated", totalSize},
            {"biggest_texture_size", biggestSize}});
}

std::vector<Text> SpriteTextureCache::PictureNames() const {
    std::vector<Text> names;
    for (auto& [name, entry] : _entries) names.push_back(name);
    return names;
}

}
