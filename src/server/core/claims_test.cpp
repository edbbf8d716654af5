// Claims each kind of prize twice, with two separate requests. The server must pay only once.
#include <gtest/gtest.h>

#include "base/strings.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/purchases.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/challenges.h"
#include "modes/api/records/ladder_routes.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/client_action_routes.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/modes/api/records/puzzle_routes.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/testing.h"
#include "devtools/api/records/command_routes.h"
#include "devtools/api/records/diagnostics.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

// A request that claims a prize.
struct Claim {
    EndpointBase route;
    // Replaces "{}" in the route's path and everything behind it.
    Text name{};
    Bytes body{};

    void Send(const Client& client) const {
        const std::string path(route.Path);
        client.Build(route.Method, Concat(path.substr(0, path.find("{}")), name), body).Send();
    }
};

// The body of a request that claims this level.
Bytes Levels(int level) {
    AchievementCompleteRequest request;
    request.Ids = {level};
    return Server::Pack(request);
}

void Give(const Client& client, const Text& key, int quantity) {
    CommodityCreditRequest request;
    request.CommodityKey = key;
    request.Quantity = quantity;
    ASSERT_FALSE(client.Failure(HttpMethod::Post, "inventory/adjust", Server::Pack(request)));
}

// Gives the player a prize box and returns its id.
Text NewBox(const Client& client) {
    Give(client, "PrizeBox.Wood", 1);
    return client.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.at(0)->Id;
}

// Plays with the best words until the day's first chest is full. Returns the chest's id.
Text FullChest(const Client& client) {
    auto chest = [&]() -> Ref<ChallengeDto> {
        const auto list = client.Get<ChallengesGetResponse>("challenges");
        for (auto& quest : list->Challenges) {
            if (quest->Type == ChallengeType::POINTS_IN_PERIOD) return quest;
        }
        return nullptr;
    };
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    for (Ref<GameDetailDto> game; !chest()->IsComplete();) {
        if (!game || game->IsGameOver()) game = client.Post<GameDetailDto>("hxgame", request);
        auto play = Make<PlayTilesAction>();
        play->Tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(*game);
        ProcessEventsRequest turn;
        turn.Actions = {play->Tiles.empty() ? Ref<ActionBase>(Make<PassTurnAction>()) : play};
        turn.Actions[0]->UserId = game->CurrentPlayerId;
        turn.Actions[0]->Id = Guid::New().ToString();
        const std::string route = "hxgame/" + game->GameId.Str();
        client.Post<GameDetailDto>(route, turn);
        game = client.Get<GameDetailDto>(route);  // the opponent has answered
    }
    return chest()->Id;
}

// The kinds of prizes. Each function earns a prize, and returns the request that claims it.
const std::pair<const char*, Claim (*)(const Client&)> claims[] = {
    {"a level",
        [](const Client& client) {
            Give(client, "Stars", 150);
            return Claim{Api::ClaimLevels, {}, Levels(2)};
        }},
    {"a level's video",
        [](const Client& client) {
            client.ReachLevel(2);
            return Claim{Api::ClaimLevelVideo, "2"};
        }},
    {"a prize box", [](const Client& client) { return Claim{Api::ClaimPrizeBox, NewBox(client)}; }},
    {"a box's video",
        [](const Client& client) {
            const Text id = NewBox(client);
            Claim{Api::ClaimPrizeBox, id}.Send(client);
            return Claim{Api::ClaimPrizeBoxVideo, id};
        }},
    {"the inbox",
        [](const Client& client) {
            client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
            return Claim{Api::ClaimInboxItem, "welcome"};
        }},
    {"the whole inbox",
        [](const Client& client) {
            client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
            ClaimMultipleRewardsRequest request;
            request.InboxIds = {"welcome", "welcome"};
            return Claim{Api::ClaimInboxItems, {}, Server::Pack(request)};
        }},
    {"a day's tickets",
        [](const Client& client) {
            client.ReachLevel(8);
            return Claim{Api::ClaimSubscriberTickets};
        }},
    {"a chest", [](const Client& client) { return Claim{Api::DismissChallenge, FullChest(client)}; }},
    {"a chest that was opened without the server",
        [](const Client& client) {
            auto open = Make<CompleteQuestClientAction>();
            open->Key = FullChest(client);
            open->Id = Guid::New().ToString();
            ClientActionsRequest request;
            request.ClientActions = {open};
            return Claim{Api::SendClientActions, {}, Server::Pack(request)};
        }},
    {"a purchase",
        [](const Client& client) {
            Give(client, "Gems", 1000);
            HarbixPurchaseRequest request;
            request.StoreListingName = "SilverPack";
            return Claim{Api::BuyWithCurrency, Guid::New().ToString(), Server::Pack(request)};
        }},
    {"the duels' top",
        [](const Client& client) {
            return Claim{Api::ForceCompleteDuels,
                Concat(
                    client.Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0)->Key, "/force-complete")};
        }},
    {"an adventure's stage",
        [](const Client& client) {
            client.ReachLevel(3);
            Give(client, "AdventureHearts", 5);
            LexaroGameCreateRequest level;
            level.GameMode = Lexaro::GameMode::ADVENTURE;
            level.Locale = GameLocale::English_US;
            level.TreeClimbKey = client.Get<LexaroTreeClimbAdventureResponse>("adventure")->Trees.at(0)->Key;
            for (int won = 0; won < 5; ++won) {
                const auto started = Client::Read<GameDetailDto>(
                    client.Build(HttpMethod::Post, "hxgame", Server::Pack(level)).Send());
                const auto game = started->Data;
                if (!game) throw InvalidOperation(started->Error->ToString());
                auto over = Make<GameOverAction>();
                over->Id = Guid::New().ToString();
                over->UserId = game->CurrentPlayerId;
                over->ResultingStatus = GameStatus::Won;
                over->Reason = GameOverReason::WINNING_CONDITIONS_REACHED;
                ProcessEventsRequest end;
                end.Actions = {over};
                client.Post<GameDetailDto>(Concat("hxgame/", game->GameId), end);
            }
            return Claim{Api::ClaimAdventurePrize, Concat(level.TreeClimbKey, "/claim/5")};
        }},
    {"the puzzle's calendar",
        [](const Client& client) {
            CommandEvent command;
            command.Key = "puzzle-grant-puzzle-pieces";
            command.Arguments = {"4"};
            client.Post<CommandResponse>("debug-menu/commands", command);
            return Claim{Api::ClaimPuzzleReward, {}, Server::Pack(DailyPuzzleClaimCalendarRewardRequest())};
        }},
};

}

TEST(Claims, APrizeIsPaidOnce) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    TestServer server;
    server.Set("clock=2027-03-10T12:00:00Z&seed=5&setting=opponents-seconds-a-word:[0,0]");
    for (auto* setting : {"inventory-adjust-may-credit", "developer-commands-enabled",
             "duels-force-complete-allowed", "collections-enabled"}) {
        server.Set(Concat("setting=", setting, ":true"));
    }
    for (auto& [what, earn] : claims) {
        try {
            Client client(server);
            client.Register();
            const Claim claim = earn(client);
            const auto before = PossessionsOf(client);

            claim.Send(client);
            const auto paid = PossessionsOf(client);
            EXPECT_NE(before, paid) << what;

            claim.Send(client);
            EXPECT_EQ(paid, PossessionsOf(client)) << what;
        } catch (const std::exception& failure) {
            ADD_FAILURE() << what << ": " << failure.what();
        }
    }
}

TEST(Claims, AnExerciseStepCanBeBoughtOnAnyDay) {
    TestServer server;
    server.Set("clock=2027-03-10T12:00:00Z&setting=inventory-adjust-may-credit:true");
    Client client(server);
    client.Register();
    client.ReachLevel(6);
    Give(client, "Coins", 1000);
    auto exercises = [&]() -> Ref<ChallengeDto> {
        const auto list = client.Get<ChallengesGetResponse>("challenges");
        return *std::ranges::find_if(list->Challenges,
            [](auto& quest) { return !quest->Milestones.empty() && quest->Milestones[0]->CanPurchase; });
    };
    exercises();  // the server counts what the player has done so far

    server.Set("clock=2027-03-11T12:00:00Z");
    PurchaseChallengeProgressRequest step;
    step.ChallengeId = exercises()->Id;
    step.Milestone = 1;
    EXPECT_FALSE(client.Failure(
        HttpMethod::Post, Concat("challenges/", step.ChallengeId, "/purchaseprogress"), Server::Pack(step)));
    EXPECT_EQ(exercises()->Progress, 1);
}

TEST(Claims, ExercisesChangeEachWeek) {
    TestServer server;
    Client client(server);
    std::vector<std::set<Text>> weeks;
    for (const char* day : {"2027-03-10", "2027-03-17"}) {
        server.Set(Concat("clock=", day, "T12:00:00Z"));
        if (weeks.empty()) {
            client.Register();
            client.ReachLevel(6);
        }
        auto& labels = weeks.emplace_back();
        const auto list = client.Get<ChallengesGetResponse>("challenges");
        for (auto& task : list->Challenges) {
            if (task->Description.View().starts_with("EXERCISE_TIP")) {
                labels.insert(Concat(task->Label, ' ', task->Goal));
            }
        }
        EXPECT_EQ(labels.size(), 7u);
    }
    // Only the exercise to win one game may come in both weeks.
    for (auto& label : weeks[0]) {
        EXPECT_TRUE(!weeks[1].contains(label) || label == "QUEST_TASK_WIN 1") << label;
    }
}
