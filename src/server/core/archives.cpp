// Screens and pictures that clients fetch while they play. Some come with the server. Others are packed archives in the folder
// "archives" beside its database, by the names that the game knows: "archives/dlc/events/spring.ab" is new to the clients, or
// replaces the one that they have. What is taken away again is asked for in vain, and their own serves.
#include "server/core/archives.h"

#include <sys/stat.h>

#include "app/startup/api/records/startup_routes.h"
#include "base/files.h"
#include "base/hash.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/core/push.h"
#include "server/core/site.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// When the file came here: its own date may be older.
static DateTime ArrivalOf(const fs::path& file) {
    struct stat facts {};
    return ::stat(file.c_str(), &facts) == 0 ? DateTime::FromUnixSeconds(double(facts.st_ctim.tv_sec) + double(facts.st_ctim.tv_nsec) * 1e-9) : DateTime();
}

// By name.
static std::map<std::string, fs::path> AllArchives() {
    std::map<std::string, fs::path> archives;
    for (auto& folder : {ContentFolder() / "served", Service<Site>()->archives}) {
        std::error_code none;
        for (auto& file : fs::recursive_directory_iterator(folder, none)) {
            if (file.is_regular_file() && file.path().extension() == ".ab") archives[fs::relative(file.path(), folder)] = file.path();
        }
    }
    return archives;
}

// "1/dlc/events/spring.ab/77.ab": another address for each version, by which clients keep it.
std::optional<fs::path> ArchiveAt(std::string_view address) {
    const std::string name = fs::path(address).parent_path().string();
    const auto archives = AllArchives();
    const auto found = archives.find(name.substr(std::min(name.find('/') + 1, name.size())));
    return found == archives.end() ? std::nullopt : std::optional(found->second);
}

static Ref<Response> ListArchives(Call& call) {
    auto answer = Make<AssetBundlesGetResponse>();
    answer->CdnUrl = Service<Site>()->url + "/archives";
    for (auto& [name, file] : AllArchives()) {
        const auto bytes = ReadFile(file);
        if (!bytes) continue;  // it has just gone
        const Bytes digest = Md5(*bytes);
        auto entry = Make<AssetBundleDto>();
        entry->AssetVersion = digest[0] | digest[1] << 8 | digest[2] << 16 | (digest[3] & 0x7f) << 24;
        entry->Path = Concat("1/", name, '/', entry->AssetVersion, ".ab");
        answer->AssetBundles.Set(name, entry);
        answer->LastModified = std::max(answer->LastModified, ArrivalOf(file));
    }
    if (answer->LastModified <= call.Body<AssetBundlesGetRequest>()->LastUpdated) answer->AssetBundles.Clear();
    return Response::Success<AssetBundlesGetResponse>(answer);
}

// ---- While clients play ----

static DateTime LastArrival() {
    DateTime last;
    for (auto& [name, file] : AllArchives()) last = std::max(last, ArrivalOf(file));
    return last;
}

ArchiveWatch::ArchiveWatch(Push& push) : _push(push), _newest(LastArrival()) {}

void ArchiveWatch::Look() {
    const DateTime before = std::exchange(_newest, LastArrival());
    if (_newest <= before) return;
    FlushAssetManifestEvent news;
    news.LastUpdateOverride = before;
    _push.SendToAll(news);
}

void ArchiveWatch::Attend() {
    for (;; std::this_thread::sleep_for(std::chrono::seconds(5))) Look();
}

Routes ArchiveRoutes() { return {{Api::GetAssetBundles, ListArchives, true}}; }

}
