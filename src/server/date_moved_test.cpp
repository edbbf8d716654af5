// Tests what happens when the date of the server's machine is changed. Whatever is running then must keep
// the time that it had left.
#include <gtest/gtest.h>

#include "metagame/api/records/charms.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/showdown.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "server/core/database.h"
#include "server/core/testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

// A server on which Ann and Ben play.
struct Town {
    TestServer server;
    Client ann{server}, ben{server};
    int annId = 0, benId = 0;
    Text gameId, event;

    Town() {
        server.Set("clock=2027-03-10T15:10:00Z&seed=5&setting=inventory-adjust-may-credit:true");
        annId = ann.Register("Annabel")->Id;
        benId = ben.Register("Benedict")->Id;
        ann.ReachLevel(12);
    }
    // The server's date, as Ann's client is told.
    DateTime Now() {
        return ann.Post<HarbixGameHistory>("hxgame/history", LexaroGameListRequest())->LastRefresh;
    }
    // Sets "date", the date that the machine shows, or "clock", the server's time (test_control.h).
    void Set(const char* key, DateTime date) {
        server.Set(Concat(key, '=', date.Format("yyyy-MM-ddTHH:mm:ssZ")));
    }

    // Ann creates a game. `completeRequest` can change her request.
    void CreateGame(
        ::Lexaro::GameMode mode,
        const std::function<void(LexaroGameCreateRequest&)>& completeRequest = [](auto&) {}) {
        LexaroGameCreateRequest request;
        request.GameMode = mode;
        request.Locale = GameLocale::English_US;
        completeRequest(request);
        gameId = ann.Post<GameDetailDto>("hxgame", request)->GameId;
    }
    // Ann acts in this game.
    void Act(Ref<ActionBase> action) {
        action->Id = Guid::New().ToString();
        action->UserId = annId;
        ProcessEventsRequest turn;
        turn.Actions = {action};
        EXPECT_FALSE(ann.Failure(HttpMethod::Post, Concat("hxgame/", gameId), Server::Pack(turn)));
    }
    // Returns a part of the game's data, or null if the game is over.
    template <class Parcel>
    Ref<Parcel> ParcelOf() {
        const auto game = ann.Get<GameDetailDto>("hxgame/" + gameId.Str());
        return game->IsGameOver() ? nullptr : GetParcel<Parcel>(game->Data);
    }
    // Invites the opponent to play the game live, or accepts the invitation.
    void OpenLiveMatch(const Client& client) {
        LivePVPOpenSessionRequest request;
        request.GameId = *Guid::Parse(gameId);
        client.Post<LivePVPOpenSessionResponse>("livepvp", request);
    }
    // What Ben's client is told about live matches.
    Ref<LivePVPStateResponse> LiveState() {
        return ben.Post<LivePVPStateResponse>("livepvp/state", LivePVPStateRequest());
    }
};

// Something that runs for a limited time. `end` returns when it ends, as the player is told, or nothing if
// it is over.
struct TimedActivity {
    const char* name;
    void (*begin)(Town& town);
    std::optional<DateTime> (*end)(Town& town);
};

std::optional<DateTime> EndOfRound(Town& town) {
    const auto limit = town.ParcelOf<TimeLimitDataParcel>();
    return limit ? std::optional(limit->Expiration) : std::nullopt;
}

constexpr double DateShiftsInHours[] = {
    -1, 2 * 52 * 7 * 24};  // in hours: one back, and about two years forward

}

TEST(DateMoved, TimedRoundsEndBeforeTheNewDateApplies) {
    using enum ::Lexaro::GameMode;
    static constexpr TimedActivity rounds[] = {
        {"a duel",
            [](Town& town) {
                town.CreateGame(DUEL, [&](auto& request) {
                    request.TreeClimbKey =
                        town.ann.Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0)->Key;
                });
                town.Act(Make<AnteUpAction>());
            },
            EndOfRound},
        {"an arena",
            [](Town& town) { town.CreateGame(SIT_N_GO, [](auto& request) { request.SitAndGoTierId = 3; }); },
            EndOfRound},
        {"a showdown",
            [](Town& town) {
                const int id = town.ann.Get<ShowdownOverviewResponse>("showdown")->Events.at(0)->EventId;
                town.event = Concat("showdown/events/", id);
                town.ann.Failure(HttpMethod::Post, town.event.Str() + "/ack");
                ShowdownClaimRewardsRequest last;
                last.ExitType = ShowdownExitType::FORFEIT;
                town.ann.Failure(HttpMethod::Post, town.event.Str() + "/claim", Server::Pack(last));
                ShowdownStartRequest request;
                request.EventId = id;
                request.Locale = GameLocale::English_US;
                request.StartMode = ShowdownGameStartMode::Join;
                request.ExpectedEntryCost = Make<LineItemAdjustmentDto>();
                request.ExpectedEntryCost->CommodityKey = "FreeEntry.Showdown";
                request.ExpectedEntryCost->Quantity = 1;
                EXPECT_FALSE(
                    town.ann.Failure(HttpMethod::Post, "showdown/events/join", Server::Pack(request)));
            },
            [](Town& town) {
                const auto ownEvent = town.ann.Get<ShowdownPlayerEventResponse>(town.event.Str() + "/me");
                return ownEvent->Status == ShowdownPlayerStatus::In ? ownEvent->Game->Expires : std::nullopt;
            }},
    };
    Town town;
    for (auto& round : rounds) {
        for (const double hours : DateShiftsInHours) {
            SCOPED_TRACE(Concat(round.name, ' ', hours));
            round.begin(town);
            const DateTime now = town.Now();
            const DateTime date = now.AddHours(hours);
            const auto end = round.end(town);
            ASSERT_TRUE(end);
            ASSERT_GT(*end, now);

            // The server keeps its own date until the round is over.
            town.Set("date", date);
            EXPECT_EQ(round.end(town), end);
            EXPECT_EQ(town.Now(), now);

            town.Set("clock", now.AddMinutes(20));
            EXPECT_EQ(town.Now(), date.AddMinutes(20));
        }
    }
}

TEST(DateMoved, OtherTimeLimitsMoveWithTheDate) {
    using enum ::Lexaro::GameMode;
    static constexpr TimedActivity kinds[] = {
        {"a computer player's answer",
            [](Town& town) {
                town.CreateGame(MODERN, [](auto& request) { request.SetOpponentUserId(44); });
                town.Act(Make<PassTurnAction>());
            },
            [](Town& town) {
                const auto due = Server::Database(town.server.Folder() / "server.db")
                                     .Run("SELECT due FROM errands WHERE user = 44");
                return due.empty() ? std::nullopt
                                   : std::optional(DateTime(due[0][0].To<int64_t>(), DateTimeKind::Utc));
            }},
        {"an invitation",
            [](Town& town) {
                town.CreateGame(MODERN, [&](auto& request) { request.SetOpponentUserId(town.benId); });
                town.OpenLiveMatch(town.ann);
            },
            [](Town& town) {
                const auto invites = town.LiveState()->Invites;
                return invites.empty() ? std::nullopt : std::optional(invites[0]->ExpirationTime);
            }},
        {"a live match",
            [](Town& town) {
                town.CreateGame(MODERN, [&](auto& request) { request.SetOpponentUserId(town.benId); });
                town.OpenLiveMatch(town.ann);
                town.OpenLiveMatch(town.ben);
            },
            [](Town& town) {
                // In these 16 seconds, the server checks whether both players are still there. If not, it
                // ends the match.
                const DateTime now = town.Now();
                town.Set("clock", now.AddSeconds(16));
                return town.LiveState()->OpenSessions.empty() ? std::nullopt
                                                              : std::optional(now.AddSeconds(16));
            }},
        {"a match with clocks",
            [](Town& town) {
                town.CreateGame(BLITZ, [&](auto& request) { request.SetOpponentUserId(town.benId); });
            },
            [](Town& town) {
                const auto clocks = town.ParcelOf<BlitzTimerDataParcel>();
                return clocks ? clocks->CurrentTurnExpiration : std::nullopt;
            }},
        {"a charm",
            [](Town& town) {
                CommodityCreditRequest charm;
                charm.CommodityKey = "Charm.UnlimitedDuels.2h";
                charm.Quantity = 1;
                town.ann.Failure(HttpMethod::Post, "inventory/adjust", Server::Pack(charm));
                const auto owned =
                    town.ann.Get<UserCharmsResponse>("charms/me")->UserCharms.at(0)->InboxRewardId;
                EXPECT_FALSE(town.ann.Failure(HttpMethod::Post, Concat("charms/activate/", owned)));
            },
            [](Town& town) {
                const auto charms = town.ann.Get<UserCharmsResponse>("charms/me")->UserCharms;
                return charms.empty() ? std::nullopt : charms[0]->Expiration;
            }},
    };
    // The first turn of a match with clocks has these extra seconds, and loses them when the date moves.
    static constexpr double SecondsToTheBoard = 4;
    Town town;
    for (const double hours : DateShiftsInHours) {
        for (auto& kind : kinds) {
            SCOPED_TRACE(Concat(kind.name, ' ', hours));
            kind.begin(town);
            const auto end = kind.end(town);
            ASSERT_TRUE(end);
            const TimeSpan timeLeft = *end - town.Now();

            town.Set("date", town.Now().AddHours(hours));
            town.Now();  // the server notices the new date with this request

            const auto newEnd = kind.end(town);
            ASSERT_TRUE(newEnd);
            EXPECT_NEAR((*newEnd - town.Now()).TotalSeconds(), timeLeft.TotalSeconds(), SecondsToTheBoard);
        }
    }
}
