// Screens and pictures that clients fetch while they play: packed archives in the folder "archives" beside the database, by
// the names that the game knows. "archives/dlc/events/spring.ab" is new to the clients, or replaces the one that came with
// them. What is taken away again is asked for in vain, and their own serves.
#include "server/core/archives.h"

#include <sys/stat.h>

#include "app/startup/api/records/startup_routes.h"
#include "base/files.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/core/site.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// When the file came here: its own date may be older.
static DateTime ArrivalOf(const fs::path& file) {
    struct stat facts {};
    return ::stat(file.c_str(), &facts) == 0 ? DateTime::FromUnixSeconds(double(facts.st_ctim.tv_sec) + double(facts.st_ctim.tv_nsec) * 1e-9) : DateTime();
}

// "1/dlc/events/spring.ab/77.ab": another address for each arrival, by which clients keep it.
std::optional<fs::path> ArchiveAt(std::string_view address) {
    const std::string name = fs::path(address).parent_path().string();
    const auto file = PathBelow(Service<Site>()->archives, name.substr(std::min(name.find('/') + 1, name.size())));
    return file && file->extension() == ".ab" && fs::is_regular_file(*file) ? file : std::nullopt;
}

static Ref<Response> ListArchives(Call& call) {
    auto answer = Make<AssetBundlesGetResponse>();
    answer->CdnUrl = Service<Site>()->url + "/archives";
    const auto& archives = Service<Site>()->archives;
    std::error_code none;
    for (auto& file : fs::recursive_directory_iterator(archives, none)) {
        if (!file.is_regular_file() || file.path().extension() != ".ab") continue;
        const auto name = fs::relative(file.path(), archives).string();
        const auto arrival = ArrivalOf(file.path());
        auto entry = Make<AssetBundleDto>();
        entry->AssetVersion = int(arrival.Ticks() / TimeSpan::PerMillisecond % std::numeric_limits<int>::max());
        entry->Path = Concat("1/", name, '/', entry->AssetVersion, ".ab");
        answer->AssetBundles.Set(name, entry);
        answer->LastModified = std::max(answer->LastModified, arrival);
    }
    if (answer->LastModified <= call.Body<AssetBundlesGetRequest>()->LastUpdated) answer->AssetBundles.Clear();
    return Response::Success<AssetBundlesGetResponse>(answer);
}

Routes ArchiveRoutes() { return {{Api::GetAssetBundles, ListArchives, true}}; }

}
