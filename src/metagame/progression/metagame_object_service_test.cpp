/*
 * Drives the service against a pretend server whose manifest has a single tile. The fixture's
 * constructor registers the services, prepares the manifest answer and loads it, so each test
 * starts with just that tile known. One test checks that a status change is still sent to the
 * server and reported after a teardown, the other that a completion pays once and a refusal holds
 * back the next request.
 */
#include "metagame/progression/metagame_object_service.h"

#include <gtest/gtest.h>

#include "engine/device.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/testing.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/testing.h"
#include "sdk/analytics/api/records/client_events.h"

using namespace Lexaro;
using enum MetagameObjectStatus;

namespace {

// SendWaitingChecks sends nothing unless the state is COMPLETE, so this reports it from the start.
struct Started : IStartupService {
    StartupState State() const override { return StartupState::COMPLETE; }
    LocalizableString ProblemText() const override { return {}; }
    void ChangeState(StartupState /*next*/) override {}
    void Retry() override {}
};

struct MetagameObjects : testing::Test {
    Kindrel::Testing::PretendServer server;
    MetagameObjectService metagame;
    Service<ILexaroProfileService> profile;
    std::vector<Text> reportedEvents;
    // Declared after reportedEvents and thus destroyed before it, as its handler writes to that
    // list.
    Connection eventConnection;

    MetagameObjects() {
        // A manifest saved by an earlier test would make LoadRootManifest answer from disk instead
        // of from the server.
        std::filesystem::remove_all(Engine::Device::DataFolder());
        CommonServiceFactory::Register<IClock, Clock>();
        CommonServiceFactory::Register<IStartupService, Started>();
        CommonServiceFactory::Register<IDataEventService, DataEventService>();
        CommonServiceFactory::Register<ILexaroProfileService, QuietProfile>();
        eventConnection = Service<IDataEventService>()->Subscribe<AnalyticsEvent>(
            [this](auto& e) { reportedEvents.push_back(e.GetAnalyticsEventName()); });
        auto manifest = Make<ManifestResponse>();
        auto tile = manifest->Objects.emplace_back(Make<MetagameObjectDto>());
        tile->Key = "Tile.Oak";
        tile->MetagameObjectType = MetagameObjectType::Tile;
        tile->Active = true;
        tile->DateEnd = DateTime::Max();
        server.Answer("metagame/manifest", Response::Success<ManifestResponse>(manifest));
        // Has to match the number in the check's route, inventory/metagame/7.
        profile->Self()->UserId = 7;
        LoadManifest();
    }
    void LoadManifest() {
        bool loaded = false;
        // In the constructor the callback waits for the server. After that the manifest is on
        // disk, and the callback runs before RunUntil is reached.
        metagame.LoadRootManifest([&](bool success) { loaded = success; });
        server.RunUntil([&] { return loaded; });
    }
    static Ref<UserMetagameObjectDto> Oak(MetagameObjectStatus status, int amount = 0) {
        auto user = Make<UserMetagameObjectDto>();
        user->Key = "Tile.Oak";
        user->Status = status;
        user->Amount = amount;
        return user;
    }
    // The server answers that the tile now has this status. Returns whether the tile counts as completed.
    bool CompleteTile(MetagameObjectStatus answered) {
        auto answer = Make<CompleteMetagameObjectResponse>();
        // The comparison gives the amount, 1 for OWNED and 0 for any other status.
        answer->UserMetagameObjectDto = Oak(answered, answered == OWNED);
        answer->InventoryAdjustmentDto = Make<InventoryAdjustmentDto>();
        answer->InventoryAdjustmentDto->Adjustments.emplace_back(Make<LineItemAdjustmentDto>())->Quantity = 5;
        server.Answer("metagame/complete", Response::Success<CompleteMetagameObjectResponse>(answer));
        std::optional<bool> done;
        metagame.Complete("Tile.Oak", [&](bool success) { done = success; });
        // During a cool-down Complete has already answered, so done is set before the server runs.
        server.RunUntil([&] { return done.has_value(); });
        return *done;
    }
};

}

TEST_F(MetagameObjects, StatusChangesAreStillCheckedAfterATeardown) {
    auto checked = Make<UserMetagameObjectsResponse>();
    checked->UserMetagameObjects = {Oak(UNLOCKED)};
    server.Answer("inventory/metagame/7", Response::Success<UserMetagameObjectsResponse>(checked));

    // No rule keeps the tile locked, so the client asks the server to check it.
    metagame.LoadUserInventory(*profile->Self(), {Oak(LOCKED)});
    // RunUntil hasn't been called since the first load, so its check can still be open here. The
    // teardown clears the inventory, and the same LOCKED record then has to lead to a new check.
    TeardownStartEvent::Raise();
    LoadManifest();
    metagame.LoadUserInventory(*profile->Self(), {Oak(LOCKED)});

    server.RunUntil([&] { return !reportedEvents.empty(); });
    EXPECT_EQ(reportedEvents, std::vector<Text>{"metagame_status.unlocked.tile"});
    EXPECT_FALSE(profile->Self()->MetagameInventory->Get("Tile.Oak")->IsAheadOfServer());
}

TEST_F(MetagameObjects, CompletionPaysRewardsAndARefusalDelaysRetries) {
    int creditedCount = 0;
    auto creditConnection = DomainEvents::RegisterDomainEventHandler<LocalInventoryEvent>(
        [&](auto& e) { creditedCount += e.Credits.at(0).Quantity; });
    metagame.LoadUserInventory(*profile->Self(), {Oak(UNLOCKED)});

    EXPECT_TRUE(CompleteTile(OWNED));
    EXPECT_EQ(profile->Self()->CountCollectedTiles(), 1);
    EXPECT_FALSE(CompleteTile(UNLOCKED));
    // After a refusal, the client doesn't ask again for some seconds.
    EXPECT_FALSE(CompleteTile(OWNED));
    // Only the first answer is paid. The refusal also carries 5, but OnCompleted returns before
    // the rewards, and the third call sends no request.
    EXPECT_EQ(creditedCount, 5);

    bool equipped = false;
    server.Answer("metagame/equip", Response::Success());
    metagame.EquipMetagameObject(
        Make<EquipMetagameObjectRequest>(), [&](bool success) { equipped = success; });
    server.RunUntil([&] { return equipped; });
}
