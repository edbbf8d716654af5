/*
 * Brings together what the features offer. AllRooms joins their route tables into one list and
 * bundles it with the functions for sessions, guests and errands. RegisterServices fills
 * CommonServiceFactory with implementations that other code finds by their interface. To enter a
 * feature, declare its function here and also put it into the list in AllRoutes.
 */
#include "server/rooms.h"

#include "rules/triggers/rule_engine.h"
#include "server/economy/commodities.h"
#include "server/economy/inventory.h"
#include "server/economy/metagame.h"
#include "server/economy/store.h"
#include "server/modes/leagues.h"
#include "server/players/accounts.h"
#include "server/players/player_facts.h"
#include "server/players/players.h"
#include "server/players/statistics.h"
#include "server/social/residents.h"

namespace Lexaro::Server {

// Each stands at the end of the file that answers them.
Routes ContentRoutes(), DownloadRoutes(), ArchiveRoutes(), ClientLogRoutes(), DeveloperCommandRoutes();
Routes AccountRoutes(), PlayerRoutes(), LevelRoutes(), LooksRoutes(), RatingRoutes();
Routes AdvertRoutes(), CharmRoutes(), ClientActionRoutes(), CollectionRoutes(), CommodityRoutes(), HomeTurfRoutes(), InventoryRoutes(), LiveOpsRoutes(),
    MetagameRoutes(), PrizeBoxRoutes(), QuestRoutes(), StoreRoutes();
Routes DefinitionRoutes(), GameRoutes();
Routes AdventureRoutes(), ArenaRoutes(), CoachingRoutes(), DuelRoutes(), ExpressRoutes(), GauntletRoutes(), LeagueRoutes(), LiveMatchRoutes(), MastersRoutes(),
    PuzzleRoutes(), ShowdownRoutes();
Routes BlockRoutes(), ChannelRoutes(), ChatRoutes(), ContactRoutes(), FriendRoutes(), GameRoomRoutes(), GiftRoutes(), InboxRoutes(), InviteRoutes(),
    LeaderboardRoutes(), ResidentRoutes(), TournamentRoutes();

// Calls each function of the list once and appends its table, so the routes stand in the order of
// the list. The names are written without parentheses because they are pointers here. One loop can
// take them all since each has no parameters and returns Routes. A function that is declared above
// but not entered in the list still compiles, but its routes don't get into the result.
static Routes AllRoutes() {
    Routes all;
    for (auto* some : {
             ContentRoutes, DownloadRoutes, ArchiveRoutes, ClientLogRoutes, DeveloperCommandRoutes,
             AccountRoutes, PlayerRoutes, LevelRoutes, LooksRoutes, RatingRoutes,
             AdvertRoutes, CharmRoutes, ClientActionRoutes, CollectionRoutes, CommodityRoutes, HomeTurfRoutes, InventoryRoutes, LiveOpsRoutes,
             MetagameRoutes, PrizeBoxRoutes, QuestRoutes, StoreRoutes,
             DefinitionRoutes, GameRoutes,
             AdventureRoutes, ArenaRoutes, CoachingRoutes, DuelRoutes, ExpressRoutes, GauntletRoutes, LeagueRoutes, LiveMatchRoutes, MastersRoutes,
             PuzzleRoutes, ShowdownRoutes,
             BlockRoutes, ChannelRoutes, ChatRoutes, ContactRoutes, FriendRoutes, GameRoomRoutes, GiftRoutes, InboxRoutes, InviteRoutes,
             LeaderboardRoutes, ResidentRoutes, TournamentRoutes,
         }) {
        std::ranges::copy(some(), std::back_inserter(all));
    }
    return all;
}

Rooms AllRooms() {
    // Designated initializers must keep the order in which Rooms declares its members.
    return {
        .routes = AllRoutes(),
        .findSession = FindSession,
        .accountOfGuest = AccountOfGuest,
        .findGuest = FindGuest,
        .noteSeen = NoteSeen,
        .takeErrand = TakeErrand,
        .nextErrand = NextErrand,
    };
}

void RegisterServices(Database& database) {
    CommonServiceFactory::Register<IRuleEngineService, LexaroRuleEngineService>();
    // The services made with Make are given the database. PlayerStatistics keeps it as a
    // reference, so the database must live as long as the service is in use.
    CommonServiceFactory::Register<IRuleDataService>(Make<PlayerFacts>(database));
    CommonServiceFactory::Register<IPlayerStatsService>(Make<PlayerStatistics>(database));
    CommonServiceFactory::Register<ICommonInventoryService>(Make<Inventory>(database));
    CommonServiceFactory::Register<ICommonStorefrontService, Listings>();
    CommonServiceFactory::Register<ICommonCommodityService, CommodityCategories>();
    CommonServiceFactory::Register<ICommonMetagameObjectService, MetagameObjects>();
    CommonServiceFactory::Register<ICommonLeagueService>(Make<LeagueTiers>(database));
}

}
