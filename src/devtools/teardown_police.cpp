/*
 * Takes a census of event handlers, scene nodes and unfinished requests when the client enters
 * INIT_ANONYMOUS_SERVICES_ENTER while the toggle is on. The first census becomes the baseline, and
 * later ones are compared with it name by name. Between checkpoints the network events keep a map
 * of the running requests, which a checkpoint empties. Bundles and sprites have no baseline, so
 * whatever is found of them counts as growth. All comparisons end in ReportGrowth, which keeps one
 * report file for each kind.
 */
#include "devtools/teardown_police.h"

#include "base/files.h"
#include "base/strings.h"
#include "engine/device.h"
#include "engine/node.h"
#include "engine/scene.h"
#include "framework/assets/asset_service.h"
#include "framework/shell/api/startup_service.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/event_census.h"
#include "platform/foundation/log.h"
#include "platform/network/network_service.h"
#include "devtools/console/toggle_command.h"

namespace Lexaro {

namespace {

using Census = std::map<std::string, int>;  // how many there are of each name

// Nodes with the same path share one entry, so a second copy of a node raises its number from 1 to
// 2 and shows up as growth.
Census CountNodesByPath() {
    Census nodes;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node& node) {
                ++nodes[node.Path()];
                return true;
            });
        }
    }
    return nodes;
}

Census CountNames(const std::vector<Text>& names) {
    Census counts;
    for (auto& name : names) ++counts[name.Str()];
    return counts;
}

std::filesystem::path ReportFolder() {
    return Device::DataFolder() / "TeardownReports";
}

// Counts event handlers, nodes and requests whenever the client starts. At each restart it reports what has
// become more since the first start.
class TeardownPolice : public Object {
public:
    TeardownPolice() {
        _connections +=
            DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& change) {
                // The toggle is read at each start, so the baseline comes from the first start at
                // which it is on.
                if (change.State == StartupState::INIT_ANONYMOUS_SERVICES_ENTER && _toggle.IsOn()) {
                    RunCheckPoint();
                }
            });
        _connections += _network->NetworkRequestQueued.Connect(
            [this](const Ref<NetworkRequest>& request) { _requests[request->Id] = request->Endpoint; });
        // Erasing an unknown id does nothing, which covers requests that a checkpoint has already
        // taken out of the map.
        _connections += _network->NetworkRequestFinished.Connect(
            [this](const NetworkService::FinishedRequest& finished) { _requests.erase(finished.RequestId); });
    }

private:
    void RunCheckPoint() {
        Census requests;
        // The exchange leaves an empty map, so a request that never finishes is counted at one
        // checkpoint and not again at the next. Two running requests to the same endpoint give 2.
        for (auto& [id, endpoint] : std::exchange(_requests, {})) ++requests[endpoint.Str()];
        if (!_baseline.empty()) AuditAssets();
        std::map<std::string, Census> counts{{"domain_events", CountDomainEventHandlers()},
            {"game_objects", CountNodesByPath()}, {"network_requests", requests}};
        // After the first checkpoint the baseline holds three kinds, even if each census in it is
        // empty, so this branch is taken just once.
        if (_baseline.empty()) {
            _baseline = counts;
        } else {
            // The baseline stays as it was, so growth adds up: a handler counted 3, 4 and 5 times
            // is reported with 1, then with 2.
            for (auto& [kind, census] : counts) ReportGrowth(kind, census, _baseline[kind]);
        }
    }

    // Reports all assets that are still held. After a restart there should be none, because all are loaded
    // again.
    static void AuditAssets() {
        // The cast is to a reference, so another implementation of the interface would throw
        // std::bad_cast here.
        auto& assets = dynamic_cast<AssetService&>(*Service<IAssetService>().Get());
        const Census none;
        ReportGrowth("asset_bundles", CountNames(assets.Bundles().ArchiveNames(/*onlyInUse=*/true)), none);
        ReportGrowth("cached_bundles", CountNames(assets.Bundles().ArchiveNames(/*onlyInUse=*/false)), none);
        ReportGrowth("cached_sprites", CountNames(assets.Textures().PictureNames()), none);
    }

    // Writes and logs the names that occur more often than before, and removes an earlier report if there are
    // none.
    static void ReportGrowth(const std::string& kind, const Census& now, const Census& before) {
        std::vector<Text> lines;
        for (auto& [name, count] : now) {
            // A name that is missing in the baseline counts as 0. With 5 now and 3 before, the
            // line ends in 2; a name that became rarer or vanished gives no line.
            const auto earlier = before.find(name);
            const int increase = count - (earlier == before.end() ? 0 : earlier->second);
            if (increase > 0) lines.push_back(Concat(name, ", ", increase));
        }
        const auto file = ReportFolder() / Concat("leaked_", kind, ".txt");
        // With an error code the removal doesn't throw, and a report that doesn't exist is no
        // error.
        std::error_code ignored;
        if (lines.empty()) {
            std::filesystem::remove(file, ignored);
            return;
        }
        constexpr size_t maxLogged = 10;
        // Of 12 lines the log gets the first 10 and a hint, while the file gets all 12. The number
        // leaks_count is that of the names, not the sum of their increases.
        std::vector<Text> first(lines.begin(), lines.begin() + std::min(lines.size(), maxLogged));
        if (lines.size() > maxLogged) first.push_back("... (see the disk report for the total list)");
        Log::Error("Something has outlived the teardown",
            {{"kind", kind}, {"leaks_count", lines.size()}, {"entries", Join(first, "\n")},
                {"report", file.string()}});
        WriteFile(file, Join(lines, "\n"));
    }

    std::map<std::string, Census> _baseline;
    std::map<Text, Text> _requests;  // running ones: the endpoint of each id
    Service<NetworkService> _network;
    Connections _connections;
    // The callback is empty because switching needs no action: the state is read at the next
    // start.
    ToggleCommand _toggle{{.preference = "teardown-police",
                              .enable = "enable-teardown-police",
                              .disable = "disable-teardown-police",
                              .description = "reports what outlives a restart of the client"},
        [](bool) {}};
};

}

void AddTeardownPolice(Connections& commands) {
    auto police = Make<TeardownPolice>();  // exists as long as the command
    commands += GameConsole::AddCallback(
        "share-teardown-police-reports",
        [police] {
            const std::string folder = ReportFolder().string();
            System::CopyText(folder);
            Log::Info("The path of the reports is copied", {{"path", folder}});
        },
        "copies the path of the reports");
}

}
