/*
 * Connects the features to the router and to the game's rules. AllRoutes collects the routes of
 * each feature, and MakeRouterHooks hands them over along with the functions that the router calls
 * back, such as OnDateMoved and RecordUse. RegisterServices does the same for the services that
 * the rules ask for. The rest repairs stored data: RestoreDamagedRecords takes unreadable profiles
 * and games from an older copy, and RaiseGameVersions lifts running games above the versions that
 * clients may know.
 */
#include "server/features.h"

#include "rules/play/api/records/game.h"
#include "rules/triggers/rule_engine.h"
#include "server/core/world_clock.h"
#include "server/economy/adverts.h"
#include "server/economy/charms.h"
#include "server/economy/commodities.h"
#include "server/economy/inventory.h"
#include "server/economy/metagame.h"
#include "server/economy/store.h"
#include "server/games/board_games.h"
#include "server/games/game_store.h"
#include "server/modes/leagues.h"
#include "server/modes/live_matches.h"
#include "server/players/accounts.h"
#include "server/players/player_facts.h"
#include "server/players/players.h"
#include "server/players/statistics.h"
#include "server/social/inbox.h"
#include "server/social/residents.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

// Each of these functions is at the end of the file whose routes it returns.
Routes ContentRoutes(), DownloadRoutes(), ArchiveRoutes(), ClientLogRoutes(), DeveloperCommandRoutes();
Routes AccountRoutes(), PlayerRoutes(), LevelRoutes(), LooksRoutes(), PlaceRoutes(), RatingRoutes();
Routes AdvertRoutes(), CharmRoutes(), ClientActionRoutes(), CollectionRoutes(), CommodityRoutes(),
    HomeTurfRoutes(), InventoryRoutes(), LiveOpsRoutes(), MetagameRoutes(), PrizeBoxRoutes(), QuestRoutes(),
    StoreRoutes();
Routes DefinitionRoutes(), GameRoutes();
Routes AdventureRoutes(), ArenaRoutes(), CoachingRoutes(), DuelRoutes(), ExpressRoutes(), GauntletRoutes(),
    LeagueRoutes(), LiveMatchRoutes(), MastersRoutes(), PuzzleRoutes(), ShowdownRoutes();
Routes BlockRoutes(), ChannelRoutes(), ChatRoutes(), ContactRoutes(), FriendRoutes(), GameRoomRoutes(),
    GiftRoutes(), InboxRoutes(), InviteRoutes(), LeaderboardRoutes(), ResidentRoutes(), TournamentRoutes();

static Routes AllRoutes() {
    Routes routes;
    // A feature has to be declared above and listed here. If it is only declared, the code still
    // compiles, but its routes are missing.
    for (auto* featureRoutes : {
             ContentRoutes,
             DownloadRoutes,
             ArchiveRoutes,
             ClientLogRoutes,
             DeveloperCommandRoutes,
             AccountRoutes,
             PlayerRoutes,
             LevelRoutes,
             LooksRoutes,
             PlaceRoutes,
             RatingRoutes,
             AdvertRoutes,
             CharmRoutes,
             ClientActionRoutes,
             CollectionRoutes,
             CommodityRoutes,
             HomeTurfRoutes,
             InventoryRoutes,
             LiveOpsRoutes,
             MetagameRoutes,
             PrizeBoxRoutes,
             QuestRoutes,
             StoreRoutes,
             DefinitionRoutes,
             GameRoutes,
             AdventureRoutes,
             ArenaRoutes,
             CoachingRoutes,
             DuelRoutes,
             ExpressRoutes,
             GauntletRoutes,
             LeagueRoutes,
             LiveMatchRoutes,
             MastersRoutes,
             PuzzleRoutes,
             ShowdownRoutes,
             BlockRoutes,
             ChannelRoutes,
             ChatRoutes,
             ContactRoutes,
             FriendRoutes,
             GameRoomRoutes,
             GiftRoutes,
             InboxRoutes,
             InviteRoutes,
             LeaderboardRoutes,
             ResidentRoutes,
             TournamentRoutes,
         }) {
        std::ranges::copy(featureRoutes(), std::back_inserter(routes));
    }
    return routes;
}

// Called when the server's date has moved, because the machine's clock was corrected or set. Whatever is
// running keeps the time that it had left.
static void OnDateMoved(Call& call, TimeSpan by) {
    const DateTime startDate = Clock::Instance().As<WorldClock>()->StartDate();
    // For example, if the date jumps from 12:00 to 13:00, an end at 12:10 has to become 13:10 to
    // leave the same ten minutes.
    MoveCharms(call.database, by);
    MoveNoAds(call.database, startDate, by);
    MoveInboxDates(call.database, startDate, by);
    MoveErrands(call.database, by);
    MoveInvitations(call.database, by);
    RestartTurns(call);
    MoveVisits(call.database, startDate, by);
}

// Called before each request that isn't a GET.
static void RecordUse(Call& call) {
    RecordVisit(call);
    FinishRecovery(call);
}

RouterHooks MakeRouterHooks() {
    // Designated initialisers have to keep the order in which RouterHooks declares its fields.
    // AllRoutes runs right here, while the other functions are only passed on.
    return {
        .routes = AllRoutes(),
        .findUserBySession = FindUserBySession,
        .getOrCreateGuestAccount = GetOrCreateGuestAccount,
        .findGuest = FindGuest,
        .recordVisit = RecordUse,
        .purseState = PurseState,
        .countErrandTries = CountErrandTries,
        .popNextErrand = PopNextErrand,
        .nextErrandDate = NextErrand,
        .onDateMoved = OnDateMoved,
    };
}

// Returns the keys of records that the disk has damaged. Records that are the same in the old copy are
// skipped, because they were examined when it was made.
template <class R>
static std::vector<Database::Cell> FindDamagedKeys(SqliteFile& file, const char* table, const char* record) {
    // IS NOT also compares NULL. A row that the old copy lacks gives NULL there, so a new record
    // counts as different and is examined. Table and column names are put into the text because
    // SQL parameters can't stand for names.
    const std::string nextRows = Concat("SELECT rowid, id, ", record, " FROM main.", table,
        " new WHERE rowid > ? AND ", record, " IS NOT (SELECT ", record, " FROM old.", table,
        " WHERE rowid = new.rowid) ORDER BY rowid LIMIT 100");
    std::vector<Database::Cell> keys;
    // Reads pages of 100 rows, so that a large table is never in memory as a whole. With 250
    // changed rows, the pages have 100, 100 and 50 rows, and the empty fourth one ends the loop.
    for (int64_t lastRow = 0;;) {
        const auto rows = file.Run(nextRows.c_str(), {lastRow});
        if (rows.empty()) return keys;
        for (auto& row : rows) {
            if (!UnpackStored<R>(row[2])) keys.push_back(row[1]);
        }
        // Continues after the last row of the page, whether it was damaged or not. Otherwise the
        // same page would come again.
        lastRow = rows.back()[0].As<int64_t>();
    }
}

bool RestoreDamagedRecords(Database& database, const std::filesystem::path& newCopy,
    const std::filesystem::path& oldCopy, const std::function<std::unique_lock<std::mutex>()>& pauseRouter) {
    SqliteFile newFile(newCopy);
    // FindDamagedKeys reads the older copy under the name "old", so this has to come first.
    newFile.Run("ATTACH ? AS old", {Text(oldCopy.string())});
    const auto players = FindDamagedKeys<ProfileDTO>(newFile, "accounts", "profile");
    const auto games = FindDamagedKeys<GameDetailDto>(newFile, "games", "game");
    // The search runs without stopping the router, which is paused only if there is something to
    // restore.
    if (players.empty() && games.empty()) return false;
    SqliteFile oldFile(oldCopy);
    // Declared before the transaction, so it is destroyed after it: requests go on only when the
    // changes are committed or rolled back.
    const auto routerPause = pauseRouter();
    Database::Transaction transaction(database);
    for (auto& id : players) {
        const auto rows = oldFile.Run("SELECT profile FROM accounts WHERE id = ?", {id});
        // If the profile in the database can be read, it has been saved again
        // since the copy was made.
        const auto profile = rows.empty() || FindProfile(database, id.To<int>())
            ? nullptr
            : UnpackStored<ProfileDTO>(rows[0][0]);
        // Nothing is saved if the old copy lacks the profile or can't be read either. The damaged
        // record then stays as it is.
        if (profile) SaveProfile(database, *profile);
    }
    const GameStore store(database);
    for (auto& id : games) {
        const auto rows = oldFile.Run("SELECT game FROM games WHERE id = ?", {id});
        // As with the profiles, a game that can be read in the database has been saved since the
        // copy, and the older state must not replace it.
        const auto game =
            rows.empty() || store.Find(id.As<Text>()) ? nullptr : UnpackStored<GameDetailDto>(rows[0][0]);
        if (!game) continue;
        // Clients refuse games with an older version than the one that they know.
        game->Version = database.Run("SELECT version FROM games WHERE id = ?", {id})[0][0].To<int>() + 1;
        // The new version is one above the version column, which is read on its own because the
        // damaged record can't be unpacked.
        store.Save(*game);
    }
    transaction.Commit();
    return true;
}

void RaiseGameVersions(const std::filesystem::path& file) {
    static constexpr int MaxLostVersions = 1000;
    Database database(file);
    const GameStore store(database);
    Database::Transaction transaction(database);
    // Takes only games without a summary, where NULL counts as empty. The loop then skips those
    // that can't be read or are over.
    for (auto& row : database.Run("SELECT id FROM games WHERE length(ifnull(summary, '')) = 0")) {
        const auto game = store.Find(row[0].As<Text>());
        if (!game || game->IsGameOver()) continue;
        // A game at version 40 goes to 1040, so a client that has already seen version 52 accepts
        // it. A client that is more than 1000 versions ahead would still refuse.
        game->Version += MaxLostVersions;
        ChangeSeparately(database, {{"game_id", game->GameId}}, [&] { store.Save(*game); });
    }
    transaction.Commit();
}

void RegisterServices(Database& database) {
    CommonServiceFactory::Register<IRuleEngineService, LexaroRuleEngineService>();
    // Services that look up stored data are passed as objects, because they need the database. The
    // others are registered by their type alone.
    CommonServiceFactory::Register<IRuleDataService>(Make<PlayerFacts>(database));
    CommonServiceFactory::Register<IPlayerStatsService>(Make<PlayerStatistics>(database));
    CommonServiceFactory::Register<ICommonInventoryService>(Make<Inventory>(database));
    CommonServiceFactory::Register<ICommonStorefrontService, Listings>();
    CommonServiceFactory::Register<ICommonCommodityService, CommodityCategories>();
    CommonServiceFactory::Register<ICommonMetagameObjectService, MetagameObjects>();
    CommonServiceFactory::Register<ICommonLeagueService>(Make<LeagueTiers>(database));
}

}
