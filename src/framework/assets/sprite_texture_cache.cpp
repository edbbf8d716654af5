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
static_assert(std::endian::native == std::endian::little);

static constexpr double PictureSeconds = 30;
static constexpr size_t MostBytes = 16 << 20;

static bool IsStale(DateTime downloaded) {
    return DateTime::UtcNow() - downloaded > TimeSpan::FromDays(7);
}

// Decodes a picture on another thread, because a picture that a player has chosen may be large.
static Routine Decode(Bytes bytes, Ref<Texture>* to) {
    try {
        *to = Make<Texture>(co_await Worker([bytes = std::move(bytes)] {
            static constexpr int Enough = 1024;  // pixels on a side; the game shows these pictures small
            auto picture = Bitmap::Decode(bytes, Enough);
            while (int64_t(picture.width) * picture.height >= 4 * Enough * Enough) picture = picture.Half();
            return picture;
        }));
    } catch (const FormatError& broken) {
        Log::Warn(broken);
    }
}

static constexpr const char* Folder = "cachedTextures";

static uintmax_t MostBytesKept() {
    if (!Settings::EnableLruCacheSystem()) return UINTMAX_MAX;
    return uintmax_t(std::max(Settings::CacheDiskMaxMbAllowed(), 0)) << 20;
}

Text SpriteTextureCache::GetDiskPath(const Text& cacheName, int version) {
    std::string name = version ? Concat(cacheName, '_', version) : cacheName.Str();
    if (size_t scheme = name.find("://"); scheme != name.npos) {
        name.erase(0, std::min(name.find('/', scheme + 3), name.size()));
    }
    std::ranges::replace_if(
        name, [](unsigned char c) { return c < ' ' || std::strchr("/\\:*?\"<>|", c); }, '_');
    if (name.find_first_not_of('.') == name.npos) name += '_';  // "." and ".." are folders
    return Concat(Folder, '/', name);
}

Connection SpriteTextureCache::Load(
    const Picture& asked, Function<void(const Ref<Texture>&)> done, const Text& context) {
    Picture picture = asked;
    if (picture.cacheName.Empty()) {
        picture.cacheName = picture.url.View().substr(0, picture.url.View().find('?', 1));
    }
    if (picture.cacheName.Empty()) {
        Log::Error("Tried to load cached texture with no name");
        done(nullptr);
        return Connection();
    }
    Text key = ToLower(picture.cacheName);
    auto& known = _entries[key];
    bool isNew = !known || (known->texture && IsStale(known->downloaded));
    if (isNew) known = Make<Entry>();
    auto entry = known;
    entry->contexts.insert(context);
    if (entry->texture) {
        done(entry->texture);
        return Connection();
    }
    auto waiting = entry->loaded.Connect(std::move(done));
    if (isNew) _routines.Start(Fetch(picture, key, entry));
    return waiting;
}

Routine SpriteTextureCache::Fetch(Picture picture, Text key, Ref<Entry> entry) {
    auto disk = Service<DiskService>().Get();
    Text path = GetDiskPath(picture.cacheName, picture.version);
    const Awaited<std::optional<Bytes>> read;
    disk->ReadFile(path, read.Taker());
    const auto stored = co_await read;
    Bytes old;
    if (Enabled && stored && stored->size() > DateBytes) {
        int64_t ticks;
        std::memcpy(&ticks, stored->data(), DateBytes);
        entry->downloaded = DateTime(std::clamp<int64_t>(ticks, 0, DateTime::UtcNow().Ticks()));
        old.assign(stored->begin() + DateBytes, stored->end());
        if (!IsStale(entry->downloaded)) co_await Decode(old, &entry->texture);
    }

    if (!entry->texture) {
        HttpRequest request{.url = picture.url.Str(), .timeout = PictureSeconds, .mostBytes = MostBytes};
        const Text socialHost = Settings::SocialPictureHost();
        if (socialHost.Empty() || request.url.find(socialHost.View()) == request.url.npos) {
            request.headers = {{"x-xorvane", "true"}};
        }
        const double began = Frame::RealNow();
        auto answer = co_await Http::Send(std::move(request));
        DownloadEvent::Raise(picture.url, answer.status, answer.body.size(), Frame::RealNow() - began);
        if (answer.Ok()) co_await Decode(answer.body, &entry->texture);
        entry->downloaded = DateTime::UtcNow();
        if (entry->texture && Enabled && disk->CanWriteToDisk()) {
            auto date = std::bit_cast<std::array<uint8_t, DateBytes>>(entry->downloaded.Ticks());
            answer.body.insert(answer.body.begin(), date.begin(), date.end());
            disk->SaveFile(path, std::move(answer.body));
            disk->Trim(Folder, MostBytesKept());
            for (int older = std::max(0, picture.version - 100); older < picture.version; ++older) {
                disk->DeleteFile(GetDiskPath(picture.cacheName, older));
            }
        }
        // An outdated picture is better than none. After the next start, it is asked for again.
        if (!entry->texture && !old.empty()) co_await Decode(std::move(old), &entry->texture);
    }

    if (!entry->texture) Log::Warn("Texture download failed", {{"url", picture.url}});
    if (!entry->texture || !Enabled || entry->contexts.empty()) _entries.erase(key);
    entry->loaded.RaiseGuarded("Picture from the network", entry->texture);
}

void SpriteTextureCache::UnloadContext(const Text& context) {
    std::erase_if(_entries, [&](auto& named) {
        auto& entry = *named.second;
        return entry.contexts.erase(context) && entry.contexts.empty() && entry.texture;
    });
}

void SpriteTextureCache::UnloadAll() {
    _routines.StopAll();
    _entries.clear();
}

void SpriteTextureCache::LogMemory() const {
    constexpr int64_t Big = 512 << 10;  // bytes
    constexpr int64_t BytesAPixel = 4;
    int count = 0, big = 0;
    int64_t total = 0, biggest = 0;
    for (auto& [name, entry] : _entries) {
        if (!entry->texture) continue;
        const int64_t size = BytesAPixel * entry->texture->Width() * entry->texture->Height();
        if (size > Big) Log::Warn("BIG texture found", {{"texture_name", name}, {"total_size", size}});
        ++count;
        big += size > Big;
        total += size;
        biggest = std::max(biggest, size);
    }
    Log::Warn("Calculated memory usage from textures in the sprite texture cache",
        {{"texture_count", count}, {"big_texture_count", big}, {"total_allocated", total},
            {"biggest_texture_size", biggest}});
}

std::vector<Text> SpriteTextureCache::Held() const {
    std::vector<Text> names;
    for (auto& [name, entry] : _entries) names.push_back(name);
    return names;
}

}
