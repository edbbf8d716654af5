// Claims each kind of prize twice, with two separate requests. The server must pay only once.
#include <gtest/gtest.h>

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
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"
#include "devtools/api/records/command_routes.h"
#include "devtools/api/records/diagnostics.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

// A request that claims a prize.
struct Claim {
    EndpointBase route;
    // Replaces "{}" in the route's path and everything behind it.
    Text pathEnd{};
    // Stays empty for claims that the path alone describes, such as a level's video.
    Bytes body{};

    // Cuts the path at the first "{}" and appends pathEnd. Without "{}", find returns npos and
    // substr keeps the whole path. The answer is not returned, because the test judges a claim by
    // what the player owns afterwards.
    void Send(const Client& client) const {
        const std::string path(route.Path);
        client.Send(route.Method, Concat(path.substr(0, path.find("{}")), pathEnd), body);
    }
};

// Gives the player a prize box and returns its id.
Text GiveBox(const Client& client) {
    client.Give("PrizeBox.Wood");
    return client.Get<PrizeBoxesResponse>("prizebox/unclaimed")->PrizeBoxes.at(0)->Id;
}

// Plays with the best words until the day's first chest is full. Returns the chest's id.
Text FillChest(const Client& client) {
    // Asks the server at each call, so that the loop below sees the points of the latest turn.
    auto chest = [&]() -> Ref<ChallengeDto> {
        const auto list = client.Get<ChallengesGetResponse>("challenges");
        for (auto& quest : list->Challenges) {
            if (quest->Type == ChallengeType::POINTS_IN_PERIOD) return quest;
        }
        return nullptr;
    };
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    Ref<GameDetailDto> game;
    while (!chest()->IsComplete()) {
        // One game may not bring enough points, so another begins whenever the last one is over.
        if (!game || game->IsGameOver()) game = client.Post<GameDetailDto>("hxgame", request);
        const std::string route = "hxgame/" + game->GameId.Str();
        client.Post<GameDetailDto>(route, BestTurn(*game));
        game = client.Get<GameDetailDto>(route);  // the opponent has answered
    }
    return chest()->Id;
}

// Wins the first levels of an adventure.
void WinLevels(const Client& client, const Text& adventureKey, int count) {
    // No turns are played. Each round creates a game for the adventure and at once sends an action
    // which says that the current player has won it.
    LexaroGameCreateRequest request;
    request.GameMode = Lexaro::GameMode::ADVENTURE;
    request.Locale = GameLocale::English_US;
    request.TreeClimbKey = adventureKey;
    for (int won = 0; won < count; ++won) {
        // The whole answer is read here, not only its data, so that a refused start can be
        // reported with the server's own error.
        const auto started = Client::Read<GameDetailDto>(
            client.Build(HttpMethod::Post, "hxgame", Server::Pack(request)).Send());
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
}

// The kinds of prizes. Each function earns a prize, and returns the request that claims it.
const std::pair<const char*, Claim (*)(const Client&)> claims[] = {
    {"a level",
        [](const Client& client) {
            // The stars have to be enough for level 2, which the request below claims.
            client.Give("Stars", 150);
            AchievementCompleteRequest request;
            request.Ids = {2};
            return Claim{Api::ClaimLevels, {}, Server::Pack(request)};
        }},
    {"a level's video",
        [](const Client& client) {
            client.ReachLevel(2);
            return Claim{Api::ClaimLevelVideo, "2"};
        }},
    {"a prize box", [](const Client& client) { return Claim{Api::ClaimPrizeBox, GiveBox(client)}; }},
    {"a box's video",
        [](const Client& client) {
            const Text id = GiveBox(client);
            // The box itself is claimed while the prize is still being earned. The test records
            // the possessions after that, so it measures only what the video adds.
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
            // The same item is named twice, so that a single request also contains a duplicate.
            request.InboxIds = {"welcome", "welcome"};
            return Claim{Api::ClaimInboxItems, {}, Server::Pack(request)};
        }},
    {"a day's tickets",
        [](const Client& client) {
            client.ReachLevel(8);
            // This route needs neither an end of the path nor a body.
            return Claim{Api::ClaimSubscriberTickets};
        }},
    {"a chest", [](const Client& client) { return Claim{Api::DismissChallenge, FillChest(client)}; }},
    {"a chest that was opened without the server",
        [](const Client& client) {
            // The chest's id travels as the action's key. The body is packed once, so both sends
            // carry the same action with the same id.
            auto open = Make<CompleteQuestClientAction>();
            open->Key = FillChest(client);
            open->Id = Guid::New().ToString();
            ClientActionsRequest request;
            request.ClientActions = {open};
            return Claim{Api::SendClientActions, {}, Server::Pack(request)};
        }},
    {"a purchase",
        [](const Client& client) {
            client.Give("Gems", 1000);
            HarbixPurchaseRequest request;
            request.StoreListingName = "SilverPack";
            // The id is made once, here. Both sends therefore name the same purchase, and the
            // second is a repeat rather than a new order.
            return Claim{Api::BuyWithCurrency, Guid::New().ToString(), Server::Pack(request)};
        }},
    {"the duels' top",
        [](const Client& client) {
            const auto duels = client.Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0);
            // Send drops everything behind the first "{}", so pathEnd has to bring the rest of the
            // path as well as the key.
            return Claim{Api::ForceCompleteDuels, Concat(duels->Key, "/force-complete")};
        }},
    {"an adventure's stage",
        [](const Client& client) {
            client.ReachLevel(3);
            client.Give("AdventureHearts", 5);
            const auto adventure = client.Get<LexaroTreeClimbAdventureResponse>("adventure")->Trees.at(0);
            WinLevels(client, adventure->Key, 5);  // the first stage has five levels
            // The 5 matches the five levels won above. As with the duels, the rest of the path has
            // to be given together with the key.
            return Claim{Api::ClaimAdventurePrize, Concat(adventure->Key, "/claim/5")};
        }},
    {"the puzzle's calendar",
        [](const Client& client) {
            // The pieces come from a command of the debug menu, so that no puzzles have to be
            // played first.
            CommandEvent command;
            command.Key = "puzzle-grant-puzzle-pieces";
            command.Arguments = {"4"};
            client.Post<CommandResponse>("debug-menu/commands", command);
            return Claim{Api::ClaimPuzzleReward, {}, Server::Pack(DailyPuzzleClaimCalendarRewardRequest())};
        }},
};

}

// Each prize gets a new player, who earns it, claims it and claims it again. The first claim must
// change the possessions and the second must leave them alone. Both checks are needed: a claim
// that is refused both times would pass the second one.
TEST(Claims, APrizeIsPaidOnce) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    TestServer server;
    // The fixed clock and seed make the runs alike. With 0 to 0 seconds a word the opponent
    // answers at once. FillChest relies on this, because it loads the game right after its own
    // turn and then plays on.
    server.Set("clock=2027-03-10T12:00:00Z&seed=5&setting=opponents-seconds-a-word:[0,0]");
    for (auto* setting :
        {"developer-commands-enabled", "duels-force-complete-allowed", "collections-enabled"}) {
        server.Set(Concat("setting=", setting, ":true"));
    }
    for (auto& [prize, earn] : claims) {
        // A prize that can't be earned or claimed is reported by its name, and the loop goes on
        // with the others.
        try {
            const Player player(server);
            const Claim claim = earn(player);
            // Recorded only after the prize has been earned, so that things given on the way, such
            // as the 150 stars for a level, are not mistaken for the prize.
            const auto before = PossessionsOf(player);

            claim.Send(player);
            const auto after = PossessionsOf(player);
            EXPECT_NE(after, before) << prize;

            claim.Send(player);
            EXPECT_EQ(PossessionsOf(player), after) << prize;
        } catch (const std::exception& failure) {
            ADD_FAILURE() << prize << ": " << failure.what();
        }
    }
}

// Lists the exercises on one day and buys a step on the next, when the server already has a record
// of the player from the day before.
TEST(Claims, AnExerciseStepCanBeBoughtOnAnyDay) {
    TestServer server;
    server.Set("clock=2027-03-10T12:00:00Z");
    const Player player(server);
    player.ReachLevel(6);
    player.Give("Coins", 1000);
    auto exercises = [&]() -> Ref<ChallengeDto> {
        const auto list = player.Get<ChallengesGetResponse>("challenges");
        // Takes the first quest whose first milestone can be bought. The check for an empty list
        // has to come first, because Milestones[0] exists only if there is a milestone.
        return *std::ranges::find_if(list->Challenges,
            [](auto& quest) { return !quest->Milestones.empty() && quest->Milestones[0]->CanPurchase; });
    };
    exercises();  // the server counts what the player has done so far

    // From Wednesday to Thursday, so the day changes but the week does not.
    server.Set("clock=2027-03-11T12:00:00Z");
    PurchaseChallengeProgressRequest step;
    step.ChallengeId = exercises()->Id;
    step.Milestone = 1;
    EXPECT_FALSE(player.Failure(
        HttpMethod::Post, Concat("challenges/", step.ChallengeId, "/purchaseprogress"), Server::Pack(step)));
    // The list is loaded again, so this is the progress that the server has kept: step 1 was
    // bought, and the progress must be exactly 1.
    EXPECT_EQ(exercises()->Progress, 1);
}

// Compares the exercises of two Wednesdays, 10 and 17 March 2027, for the same player.
TEST(Claims, ExercisesChangeEachWeek) {
    TestServer server;
    server.Set("clock=2027-03-10T12:00:00Z");
    const Player player(server);
    player.ReachLevel(6);
    auto exercises = [&] {
        std::set<Text> labels;
        const auto list = player.Get<ChallengesGetResponse>("challenges");
        for (auto& quest : list->Challenges) {
            const bool isExercise = quest->Description.View().starts_with("EXERCISE_TIP");
            // The goal belongs to the label, so the same task with another goal counts as a
            // different exercise. Winning one game, for example, becomes "QUEST_TASK_WIN 1".
            if (isExercise) labels.insert(Concat(quest->Label, ' ', quest->Goal));
        }
        // The set drops duplicates, so this asks for seven different exercises, not just seven
        // entries.
        EXPECT_EQ(labels.size(), 7u);
        return labels;
    };
    const auto thisWeek = exercises();
    server.Set("clock=2027-03-17T12:00:00Z");
    const auto nextWeek = exercises();

    // Only the exercise to win one game may come in both weeks.
    for (auto& label : thisWeek) {
        EXPECT_TRUE(!nextWeek.contains(label) || label == "QUEST_TASK_WIN 1") << label;
    }
}
