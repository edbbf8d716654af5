// Offers archives of screens and pictures, which clients download while they play. Some come with the
// server. Others can be put into the folder "archives" beside the database, under the names that the game
// uses. For example, "archives/dlc/events/spring.ab" is a new archive for the clients, or replaces the one
// that they have. If an archive was removed, clients forget their list of archives and load it again.
#include "server/core/archives.h"

#include <sys/stat.h>

#include "app/startup/api/records/startup_routes.h"
#include "base/files.h"
#include "base/hash.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/core/push.h"
#include "server/core/site.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// When the file was put here. The date of its last change may be much older.
static DateTime ArrivalOf(const fs::path& file) {
    struct stat status{};
    return ::stat(file.c_str(), &status) == 0
        ? DateTime::FromUnixSeconds(double(status.st_ctim.tv_sec) + double(status.st_ctim.tv_nsec) * 1e-9)
        : DateTime();
}

// All archives by their names. Those in the folder "archives" replace those that come with the server.
static std::map<std::string, fs::path> AllArchives() {
    std::map<std::string, fs::path> archives;
    for (auto& folder : {ContentFolder() / "served", Service<Site>()->archives}) {
        std::error_code none;
        const fs::recursive_directory_iterator end;
        for (fs::recursive_directory_iterator file(
                 folder, fs::directory_options::skip_permission_denied, none);
            file != end; file.increment(none)) {
            std::error_code unknown;
            if (file->is_regular_file(unknown) && file->path().extension() == ".ab") {
                archives[file->path().lexically_relative(folder)] = file->path();
            }
        }
    }
    return archives;
}

// An address such as "1/dlc/events/spring.ab/77.ab" contains the version, so that clients can keep the
// file as long as the address is the same.
std::optional<fs::path> FindArchive(std::string_view address) {
    const std::string name = fs::path(address).parent_path().string();
    const auto archives = AllArchives();
    const auto found = archives.find(name.substr(std::min(name.find('/') + 1, name.size())));
    return found == archives.end() ? std::nullopt : std::optional(found->second);
}

// Compares the archives with those that clients have been offered so far. Returns when one of them was last
// found missing. The names are saved in a file, because clients know them even after the server has ended.
// The first line of the file is the date.
static DateTime CheckForLosses() {
    static std::mutex lock;
    std::lock_guard hold(lock);
    const fs::path file = Service<Site>()->archives.string() + ".offered";
    const auto saved = ReadFile(file);
    const auto lines = Split(saved ? AsChars(*saved) : "", "\n", true);
    const DateTime lastLoss = lines.empty()
        ? DateTime()
        : DateTime(ParseNumber<int64_t>(lines[0].View()).value_or(0), DateTimeKind::Utc);
    const auto firstName = lines.begin() + (lines.empty() ? 0 : 1);
    const std::set<Text> offeredNames(firstName, lines.end());
    std::set<Text> names;
    for (auto& [name, archive] : AllArchives()) names.insert(name);
    if (names == offeredNames) return lastLoss;
    const DateTime loss = std::ranges::includes(names, offeredNames) ? lastLoss : DateTime::UtcNow();
    std::string content = std::to_string(loss.Ticks());
    for (auto& name : names) content += Concat("\n", name);
    return WriteFile(file, content) ? loss : lastLoss;
}

static DateTime LastArrival() {
    DateTime last;
    for (auto& [name, file] : AllArchives()) last = std::max(last, ArrivalOf(file));
    return last;
}

// Computes a number from the content of the file. Returns nothing if the file has just been removed.
static std::optional<int> VersionOf(const fs::path& file) {
    static std::map<fs::path, std::pair<DateTime, int>> versionsByFile;  // with the arrival of the file
    const DateTime arrival = ArrivalOf(file);
    if (auto entry = versionsByFile.find(file);
        entry != versionsByFile.end() && entry->second.first == arrival) {
        return entry->second.second;
    }
    const auto bytes = ReadFile(file);
    if (!bytes) return std::nullopt;
    const Bytes digest = Md5(*bytes);
    const int version = digest[0] | digest[1] << 8 | digest[2] << 16 | (digest[3] & 0x7f) << 24;
    versionsByFile[file] = {arrival, version};
    return version;
}

static Ref<Response> ListArchives(Call& call) {
    auto answer = Make<AssetBundlesGetResponse>();
    answer->CdnUrl = Service<Site>()->url + "/archives";
    const DateTime clientDate = call.Body<AssetBundlesGetRequest>()->LastUpdated;
    const DateTime loss = CheckForLosses();
    answer->LastModified = std::max(LastArrival(), loss);
    answer->FlushManifest = clientDate < loss;
    if (answer->LastModified <= clientDate) return Response::Success<AssetBundlesGetResponse>(answer);
    for (auto& [name, file] : AllArchives()) {
        const auto version = VersionOf(file);
        if (!version) continue;
        auto entry = Make<AssetBundleDto>();
        entry->AssetVersion = *version;
        entry->Path = Concat("1/", name, '/', entry->AssetVersion, ".ab");
        answer->AssetBundles.Set(name, entry);
    }
    return Response::Success<AssetBundlesGetResponse>(answer);
}

// ---- While clients play ----

static DateTime CheckForChanges() {
    return std::max(LastArrival(), CheckForLosses());
}

ArchiveWatch::ArchiveWatch(Push& push) : _push(push), _lastChange(CheckForChanges()) {}

void ArchiveWatch::NotifyOfChanges() {
    const DateTime previousChange = std::exchange(_lastChange, CheckForChanges());
    if (_lastChange <= previousChange) return;
    FlushAssetManifestEvent event;
    event.LastUpdateOverride = previousChange;
    _push.SendToAll(event);
}

Routes ArchiveRoutes() {
    return {{Api::GetAssetBundles, ListArchives, /*isForEverybody=*/true}};
}

}
