// The popup that shows a player's prizes is interrupted: by a notification, a link, a restart or the loss of
// the server. The player must get each prize exactly once all the same, and the client must count the same as
// the server. Each way to get or to spend something has a test here.
#include <gtest/gtest.h>

#include "education/api/exercise_service.h"
#include "education/exercises/exercise_model.h"
#include "engine/app.h"
#include "engine/hand.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/challenges/challenges_service.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/requests.h"
#include "modes/api/records/leagues.h"
#include "modes/leagues/leagues_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/records/game_routes.h"
#include "rules/modes/word_find.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/packing.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"

using namespace Lexaro;

namespace {

// What happens to the player while a prize is being shown.
enum class Interruption { NOTHING, OLD_INVENTORY, NOTICE, LINK, LOST_SERVER, RESTART };
ENUM_NAMES(Interruption, NOTHING, OLD_INVENTORY, NOTICE, LINK, LOST_SERVER, RESTART)

struct TakenAway : testing::Test, RunningMatch {
    using enum Interruption;
    using Step = std::function<void()>;
    // A moment at which the player can be interrupted.
    struct Moment {
        const char* name;
        Step reach;  // leads here from the moment before; the first one only asks for the prize
    };

    Service<ILexaroProfileService> profile;
    Service<ILevelUpService> levels;
    Service<IDailyPointChestService> chests;
    Service<IExerciseService> exercises;
    Service<LeaguesService> leagues;
    Service<IPopupsService> popups;
    Service<IInboxService> inbox;
    Service<INavigationService> navigation;

    // Like Wait, but with fewer frames.
    void PassTime(double seconds) {
        for (const double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) Frame(0.25);
    }
    template <class R>
    Ref<R> GetAnswer(TypedRequest<R> request) {
        const auto answer = SendRequest(std::move(request));
        WaitUntil([&] { return answer.Ready(); });
        return answer.Result()->Data;
    }

    // ---- What happens ----

    static void FollowNotice() {
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{
            Make<DeepLinkRoute>(IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::COIN_STORE), true)});
    }
    static void FollowLink() { Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GEM_STORE); }
    void Restart() {
        allowsOtherBalance = true;  // the client ends at once, before it has counted everything
        Quit();
        allowsOtherBalance = false;
        Start();
    }
    static void LoseServer() {
        // The server carries out the next request, but the answer breaks off. It refuses all others.
        std::string faults = "faults=cut";
        for (int i = 0; i < 200; ++i) faults += ",503";
        ControlServer(faults);
    }
    void ReconnectServer() {
        PassTime(8);
        ControlServer("faults=");
        PassTime(8);
    }

    // ---- Afterwards ----

    // Taps the first button that leads on.
    void TapOnward() {
        for (const char* button : {"Floating/Buttons/NextStep", "Collect", "Skip", "Summary/Done",
                 "Open/Done", "Onward/Continue", "Page/Continue", "EndLeague/Continue", "Choice/Later",
                 "Choice/Continue", "Card/Close", "Accept", "Anywhere"}) {
            if (TryTap(button)) return;
        }
    }
    void CloseAllPopups() {
        // Between two chests there is a pause, so it must be quiet for two seconds.
        int quiet = 0;  // half seconds
        WaitUntil(
            [&] {
                if (popups->IsPopupOpen()) TapOnward();
                PassTime(0.5);
                const bool isBusy = popups->IsPopupOpen() || popups->IsLoadingAnyPopup();
                quiet = isBusy ? 0 : quiet + 1;
                return quiet == 4;
            },
            90);
    }
    // Asks for a prize, and taps through its popups until it has been shown.
    void TapThroughPrize(const std::function<void(Step)>& ask) {
        const auto isSeen = Make<bool>(false);
        ask([isSeen] { *isSeen = true; });
        WaitUntil(
            [&] {
                TapOnward();
                PassTime(0.5);
                return *isSeen;
            },
            90);
    }
    // The messages in the inbox.
    std::vector<Ref<InboxModel>> FetchMessages() {
        const auto isFresh = Make<bool>(false);
        inbox->Refresh(true, [isFresh](auto&&) { *isFresh = true; });
        WaitUntil([&] { return *isFresh; });
        return inbox->GetInbox();
    }
    Ref<InboxModel> FindMessage(InboxTemplateType type) {
        const auto letters = FetchMessages();
        const auto found =
            std::ranges::find(letters, type, [](auto& letter) { return letter->TemplateType; });
        return found == letters.end() ? nullptr : *found;
    }
    // Collects everything that the player can collect now.
    void CollectEverything() {
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        CloseAllPopups();
        if (chests->IsReadyToCollect()) {
            TapThroughPrize([&](const Step& seen) { chests->Collect([seen](bool) { seen(); }); });
        }
        if (exercises->Exercise()->IsPendingComplete()) {
            TapThroughPrize([&](const Step& seen) { exercises->Collect([seen](auto) { seen(); }); });
        }
        for (auto& letter : FetchMessages()) {
            TapThroughPrize([&](const Step& seen) { inbox->Claim(letter, seen); });
        }
        CloseAllPopups();
    }
    // The goods of which this device and the server count different numbers.
    std::vector<std::string> FindDifferences() {
        const auto owned = GetAnswer(Api::GetFullInventory())->OwnedItems;
        std::vector<std::string> found;
        for (auto& [key, line] : owned) {
            // The client keeps the trophies of a week until the player has seen the result.
            const bool mayDiffer = key == "LexaroTrophies" && leagues->State() == LeagueState::OVER;
            const int here = profile->GetInventory(key);
            const int there = line->Count;
            if (!mayDiffer && here != there) found.push_back(Concat(key, ": ", here, " instead of ", there));
        }
        return found;
    }
    // The client fetches the inventory when it has been quiet for a second. Differences sends a request, so
    // there is a pause between the tries.
    void ExpectSameCountsAsServer() {
        for (int tries = 0; tries < 5 && !FindDifferences().empty(); ++tries) PassTime(2);
        EXPECT_EQ(FindDifferences(), std::vector<std::string>());
    }
    // Whether the player has no goods left whose keys begin like this.
    bool HasOpenedAll(std::string_view kind) {
        const auto owned = GetAnswer(Api::GetFullInventory())->OwnedItems;
        return std::ranges::none_of(owned,
            [&](auto& entry) { return entry.first.View().starts_with(kind) && entry.second->Count > 0; });
    }

    using Counts = std::map<std::string_view, int>;
    // The player's counts, or those in `atLeast` where they are higher.
    Counts CountPurse(const Counts& atLeast = {}) const {
        Counts counts = atLeast;
        for (const char* key : {"Coins", "Gems", "Tickets", "CollectionsMasterCoin"}) {
            counts[key] = std::max(counts[key], profile->GetInventory(key));
        }
        return counts;
    }

    // ---- Interruptions ----

    // Tries each interruption at each moment.
    void TryInterruptions(
        const Step& earn, const std::vector<Moment>& moments, const std::function<bool()>& isPaid) {
        CollectEverything();
        for (auto interruption : EnumValues<Interruption>()) {
            for (size_t last = 0; last < moments.size(); ++last) {
                if (!IsTriedAt(interruption, last, moments.size())) continue;
                SCOPED_TRACE(Concat(EnumName(interruption), ", ", moments[last].name));
                Interrupt(interruption, earn, std::span(moments).first(last + 1), isPaid);
            }
        }
    }
    static bool IsTriedAt(Interruption interruption, size_t moment, size_t momentCount) {
        if (interruption == NOTHING || interruption == OLD_INVENTORY) return moment == 0;
        // A restart takes more than ten times as long as the others, so it is tried at two moments.
        if (interruption == RESTART) return moment == 0 || moment == momentCount / 2;
        return true;
    }
    // The player earns a prize, gets to the last of these moments, is interrupted, and then collects what is
    // left to collect.
    void Interrupt(Interruption interruption, const Step& earn, std::span<const Moment> moments,
        const std::function<bool()>& isPaid) {
        earn();
        const Counts before = CountPurse();
        Counts highestCounts = before;
        const auto watching = DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
            [&](auto&) { highestCounts = CountPurse(highestCounts); });
        // This inventory is requested before the prize, so its answer doesn't contain the prize.
        if (interruption == OLD_INVENTORY) profile->RefreshInventory();
        // At the first moment, the server is lost before it can answer the request for the prize.
        const bool isLostAtOnce = moments.size() == 1;
        if (interruption == LOST_SERVER && isLostAtOnce) LoseServer();
        for (auto& moment : moments) moment.reach();
        if (interruption == LOST_SERVER && !isLostAtOnce) LoseServer();
        switch (interruption) {
            case NOTHING:
            case OLD_INVENTORY: break;
            case NOTICE: FollowNotice(); break;
            case LINK: FollowLink(); break;
            case LOST_SERVER: ReconnectServer(); break;
            case RESTART: Restart(); break;
        }
        PassTime(3);

        // If a popup is open, it may still have a chest that isn't counted yet.
        if (!popups->IsPopupOpen()) ExpectSameCountsAsServer();
        CollectEverything();
        // After a restart, unopened packs come to the inbox with a delay: first, the client has to load the
        // kinds of packs.
        if (!isPaid()) CollectEverything();
        EXPECT_TRUE(isPaid());
        ExpectSameCountsAsServer();
        EXPECT_EQ(CountPurse(highestCounts), CountPurse(before))
            << "The client has never counted more than the player got";
    }

    // ---- Moments ----

    void TapAndWait(std::string_view button, double seconds, Where where = Where::current()) {
        Tap(button, where);
        Wait(seconds);
    }
    std::vector<Moment> ChestMoments(Step ask) {
        return {{"as it is asked for", std::move(ask)},
            {"as it opens", [this] { AwaitPopup("PrizeBox_Popup"); }},
            {"at its first prize", [this] { AwaitNode("Box/OpenLid"); }},
            {"at its summary", [this] { AwaitNode("Summary/Done"); }},
            {"as its prizes fly", [this] { TapAndWait("Summary/Done", 0.1); }}};
    }
};

}

TEST_F(TakenAway, AnInterruptedChestIsPaidOnce) {
    Start();
    Text id;
    auto earn = [&] {
        Give("PrizeBox.Wood");
        id = GetAnswer(Api::ListPrizeBoxes())->PrizeBoxes.at(0)->Id;
    };
    auto open = [&] {
        Service<IPrizeBoxService>()->Show(
            "Test", HarbixRewardModel::Parse("PrizeBox.Wood", 1, {id}), nullptr);
    };
    TryInterruptions(earn, ChestMoments(open), [&] { return HasOpenedAll("PrizeBox."); });
}

TEST_F(TakenAway, AnInterruptedDailyChestIsPaidOnce) {
    Start();
    Text id;
    auto earn = [&] {
        if (!chests->CurrentChallenge()) {
            Skip(TimeSpan::FromDays(1));
            PassTime(3);
        }
        const auto chest = chests->CurrentChallenge();
        id = chest->Id();
        ServerDatabase().Run(
            "INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, ?) ON CONFLICT DO UPDATE SET count = count + excluded.count",
            {profile->Self()->UserId, Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay,
                chest->ProgressGoal() - chest->Progress});
        Service<ChallengesService>()->RefreshAssignedChallenges();
        WaitUntil([&] { return chests->IsReadyToCollect(); });
    };
    TryInterruptions(earn, ChestMoments([&] { chests->Collect(nullptr); }), [&] {
        return HasOpenedAll("PrizeBox.") &&
            !(chests->CurrentChallenge() && chests->CurrentChallenge()->Id() == id);
    });
}

TEST_F(TakenAway, InterruptedExerciseMilestonesArePaidOnce) {
    Start();
    ReachLevel(6);
    Give("Coins", 10000);
    auto exercise = [&] { return exercises->Exercise(); };  // another object after a restart
    auto earn = [&] {
        // Each week has seven steps.
        if (exercise()->IsDisabled) {
            Skip(TimeSpan::FromDays(7));
            PassTime(3);
        }
        WaitUntil([&] { return exercise()->Cost != nullptr; });
    };
    int steps = 0;
    auto buy = [&] {
        steps = exercise()->ProgressModel->Progress;
        exercises->BuyProgress(nullptr);
    };
    // There is no popup to wait for, because coins and gems are paid without one.
    auto awaitStep = [&] { WaitUntil([&] { return exercise()->ProgressModel->Progress > steps; }); };
    const std::vector<Moment> moments{{"as it is bought", buy}, {"as its prize comes", awaitStep}};
    TryInterruptions(
        earn, moments, [&] { return HasOpenedAll("PrizeBox.") && !exercise()->IsPendingComplete(); });
}

TEST_F(TakenAway, InterruptedLevelPrizesArePaidOnce) {
    Start();
    auto earn = [&] {
        WaitUntil([&] { return levels->CheckLevelup(); });
        Give("Stars", levels->GetMinMaxXP(profile->Self()->Level).Max - profile->GetInventory("Stars"));
    };
    const std::vector<Moment> moments{
        {"as it is asked for", [&] { levels->ShowLevelup(nullptr); }},
        {"as it is told", [&] { AwaitNode("Collect"); }},
        {"as its prizes fly", [&] { TapAndWait("Collect", 0.2); }},
        {"at what follows", [&] { Wait(2.5); }},
    };
    TryInterruptions(earn, moments, [&] {
        return HasOpenedAll("PrizeBox.") &&
            profile->Self()->Level == levels->GetLevelByXp(profile->GetInventory("Stars"));
    });
}

TEST_F(TakenAway, AnInterruptedCardPackIsPaidOnce) {
    settings["collections-enabled"] = "true";
    settings["collections-free-pack-store-listing-id"] = "";
    Start();
    ReachLevel(12);
    auto earn = [&] {
        Give("Gems", 35);
        navigation->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
        AwaitNode("GoldPack/Buy");
    };
    const std::vector<Moment> moments{
        {"as it is bought", [&] { Tap("GoldPack/Buy"); }},
        {"as it opens", [&] { AwaitPopup("CardPackFlow"); }},
        {"at its cards", [&] { AwaitNode("Open/Done"); }},
        {"as they fly", [&] { TapAndWait("Open/Done", 0.2); }},
    };
    TryInterruptions(earn, moments, [&] { return HasOpenedAll("CardPack."); });
}

TEST_F(TakenAway, InterruptedInboxPrizesArePaidOnce) {
    Start();
    constexpr auto type = InboxTemplateType::CUSTOMER_SERVICE_CREDIT;
    Ref<InboxModel> message;
    auto earn = [&] {
        LexaroRewardInboxEntryModel entry;
        entry.RewardId = Guid::New().ToString();
        entry.ItemType = Make<RewardInboxItemTypeV2>();
        entry.ItemType->InternalValue = "CustomerService";
        entry.Created = Clock::Instance()->ServerTime();
        entry.Expiration = entry.Created.AddDays(1);
        for (auto [key, quantity] :
            {std::pair("Coins", 30), {"PrizeBox.Wood", 1}, {"Gems", 2}, {"PrizeBox.Silver", 1}}) {
            auto& prize = *entry.Rewards.emplace_back(Make<LineItemAdjustmentDto>());
            prize.CommodityKey = key;
            prize.Quantity = quantity;
        }
        ServerDatabase().Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
            {profile->Self()->UserId, entry.RewardId, Server::Pack(entry)});
        message = FindMessage(type);
        ASSERT_TRUE(message);
    };
    TryInterruptions(earn, ChestMoments([&] { inbox->Claim(message, nullptr); }),
        [&] { return HasOpenedAll("PrizeBox.") && !FindMessage(type); });
}

TEST_F(TakenAway, InterruptedArenaPrizesArePaidOnce) {
    settings["level-locks-hold"] = "false";
    Start();
    Ref<InboxModel> message;
    auto earn = [&] {
        Give("Tickets", 1);
        auto request = Make<LexaroGameCreateRequest>();
        request->GameMode = Lexaro::GameMode::SIT_N_GO;
        request->SitAndGoTierId = 1;
        const auto game =
            GetAnswer(TypedRequest<GameDetailDto>{NetworkRequestConfig::Post("hxgame", request)});

        HxGameProgressManager rules(game);
        rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        auto word = Make<WordSubmitAction>();
        word->SelectedIndices = rules.Module<VadiRiveGameModule>().BestWords().at(0).indices;
        word->UserId = profile->Self()->UserId;
        word->Id = Guid::New().ToString();
        word->TurnDate = Clock::Instance()->ServerTime();
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions = {word};
        GetAnswer(TypedRequest<GameDetailDto>{NetworkRequestConfig::Post("hxgame/" + game->GameId, turn)});

        // The client's services haven't heard that the game has cost a ticket.
        profile->RefreshInventory();
        Skip(TimeSpan::FromHours(2));
        PassTime(0.5);
        message = FindMessage(InboxTemplateType::ARENA);
        ASSERT_TRUE(message);
    };
    auto awaitEnd = [&] {
        WaitUntil([] { return !IsShown("Page/Continue"); });
        Frame();
    };
    const std::vector<Moment> moments{
        {"as it is asked for", [&] { inbox->Claim(message, nullptr); }},
        {"at its table", [&] { AwaitPopup("Arena_RewardPopup"); }},
        {"at its prizes", [&] { TapAndWait("Page/Continue", 0.3); }},
        {"as they fly", [&] { TapAndWait("Page/Continue", 0.5); }},
        {"as it closes", awaitEnd},
    };
    TryInterruptions(
        earn, moments, [&] { return HasOpenedAll("PrizeBox.") && !FindMessage(InboxTemplateType::ARENA); });
}

TEST_F(TakenAway, AnInterruptedLeaguePrizeIsPaidOnce) {
    settings["developer-commands-enabled"] = "true";
    GameConsole::Enable();
    Start();
    ReachLevel(4);
    auto earn = [&] {
        WaitUntil([&] { return leagues->State() == LeagueState::ONGOING; });
        GameConsole::Parse("leagues-debug-grant 500");
        WaitUntil([&] { return leagues->CurrentLeague()->Status.Trophies() == 500; });
        Skip(*leagues->CurrentLeague()->Status.Dto->EndDate - Clock::Instance()->ServerTime());
        PassTime(1);
    };
    auto askForPrize = [&] {
        AwaitNode("EndLeague/Table");
        Tap("EndLeague/Continue");
    };
    const std::vector<Moment> moments{
        {"as the result is asked for", [&] { leagues->OpenLeague(); }},
        {"as the prize is asked for", askForPrize},
    };
    TryInterruptions(
        earn, moments, [&] { return HasOpenedAll("PrizeBox.") && !FindMessage(InboxTemplateType::LEAGUE); });
    GameConsole::Disable();
}

TEST_F(TakenAway, InterruptedAlbumActionsCountAtMostOnce) {
    settings["collections-enabled"] = "true";
    settings["collections-free-pack-store-listing-id"] = "";
    Start();
    ReachLevel(12);
    auto album = [] { return Collections().Albums->Model->GetAlbums(AlbumsFilter::FEATURED).at(0); };
    auto owns = [this](const Text& key) {
        return GetAnswer(Api::GetFullInventory())->OwnedItems.Get(key) && profile->GetInventory(key) > 0;
    };
    auto findCard = [&](const std::function<bool(const CardModel&)>& isIt) {
        const auto cards = album()->AllCards();
        return *std::ranges::find_if(cards, [&](auto& card) { return !card->IsWildCard && isIt(*card); });
    };

    Text wantedCardKey;
    auto earnWildcard = [&] {
        Give(album()->Wildcards.back()->CommodityKey());
        wantedCardKey = findCard([](auto& card) { return !card.Owned(); })->CommodityKey();
    };
    auto useWildcard = [&] {
        const auto card = findCard([&](auto& it) { return it.CommodityKey() == wantedCardKey; });
        Collections().Albums->CreateCardFromWildcard(*album()->Wildcards.back(), *card);
    };
    // If the client restarted before the server got the request, the player still has the wildcard.
    auto hasCardOrWildcard = [&] {
        return owns(wantedCardKey) || owns(album()->Wildcards.back()->CommodityKey());
    };

    auto albumCoins = [&] { return profile->GetInventory(album()->ThemedCoinCommodityKey); };
    int coins = 0;
    auto completeBook = [&] {
        ServerDatabase().Run("DELETE FROM album_claims");
        album()->Books[0]->Claimed = false;
        for (auto& card : album()->Books[0]->Cards) {
            if (!card->Owned()) Give(card->CommodityKey());
        }
        coins = albumCoins();
    };
    auto claimBook = [&] { Collections().Albums->ClaimBooks(album()); };
    auto isBookPaid = [&] { return albumCoins() == coins + 3; };

    auto earnCoins = [&] {
        Give(album()->ThemedCoinCommodityKey, 3);
        coins = albumCoins();
    };
    auto drawTile = [&] { Collections().Gacha->ClaimThemedCoinGatcha(*album()); };
    // A tile costs three coins. If the server never got the request, it costs nothing.
    auto isTilePaid = [&] { return (coins - albumCoins()) % 3 == 0; };

    auto earnScrap = [&] {
        Give(album()->Dto->ScrapCommodityKey, album()->ScrapProgress->ProgressGoal);
        coins = albumCoins();
    };
    auto redeemScrap = [&] { Collections().Albums->RedeemThemeCoinFromScrap(album()); };
    auto isScrapPaid = [&] { return albumCoins() == coins + 1; };

    const struct {
        const char* name;
        Step earn, ask;
        std::function<bool()> isPaid;
    } cases[] = {
        {"a wildcard", earnWildcard, useWildcard, hasCardOrWildcard},
        {"a book", completeBook, claimBook, isBookPaid},
        {"a tile", earnCoins, drawTile, isTilePaid},
        {"scrap", earnScrap, redeemScrap, isScrapPaid},
    };
    for (auto& [name, earn, ask, isPaid] : cases) {
        SCOPED_TRACE(name);
        TryInterruptions(earn, {{"as it is asked for", ask}}, isPaid);
    }
}

TEST_F(TakenAway, AnInterruptedPurchaseCountsAtMostOnce) {
    settings["prepurchase-threshold-gems"] = "0";
    Start();
    int coins = 0, gems = 0;
    auto earn = [&] {
        Give("Gems", 25);
        navigation->Navigate(NavigationViews::LOBBY_STORE, "CoinStore");
        AwaitNode("Coins600/Buy");
        coins = profile->GetInventory("Coins");
        gems = profile->GetInventory("Gems");
    };
    // 600 coins cost 25 gems. If the server never got the request, both counts are as before.
    TryInterruptions(earn, {{"as it is paid", [&] { Tap("Coins600/Buy"); }}}, [&] {
        return (profile->GetInventory("Coins") - coins) * 25 == (gems - profile->GetInventory("Gems")) * 600;
    });
}
