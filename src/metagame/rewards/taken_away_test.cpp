// What shows a player his prizes is taken away while it does: by a notice, a link, a restart or a server that is gone. They are
// his all the same, each once, and his purse is the server's. What a road brings to the purse, or takes from it, is a row here.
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

struct TakenAway : testing::Test, RunningMatch {
    using Step = std::function<void()>;
    struct Moment {
        const char* name;
        Step reach;  // from the one before; the first only asks
    };
    Service<ILexaroProfileService> profile;
    Service<ILevelUpService> levels;
    Service<IDailyPointChestService> chests;
    Service<IExerciseService> exercises;
    Service<LeaguesService> leagues;
    Service<IPopupsService> popups;
    Service<IInboxService> inbox;
    Service<INavigationService> navigation;

    void Pass(double seconds) {
        for (const double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) Frame(0.25);
    }
    template <class R>
    Ref<R> Get(TypedRequest<R> request) {
        const auto answer = Ask(std::move(request));
        Until([&] { return answer.Ready(); });
        return answer.Result()->Data;
    }
    Kindrel::SqliteFile OnTheServer() const { return Kindrel::SqliteFile(_serverData / "0" / "server.db"); }

    // ---- What happens ----

    static void FollowNotice() {
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{
            Make<DeepLinkRoute>(IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::COIN_STORE), true)});
    }
    static void FollowLink() { Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GEM_STORE); }
    void Restart() {
        purseDiffers = true;  // it ends at once
        Quit();
        purseDiffers = false;
        Start();
    }
    static void LoseServer() {
        std::string faults = "faults=cut";  // it has done what was asked, and nobody hears of it
        for (int i = 0; i < 200; ++i) faults += ",503";
        TellServer(faults);
    }
    void FindServer() {
        Pass(8);
        TellServer("faults=");
        Pass(8);
    }

    // ---- Afterwards ----

    void PressOn() {
        for (const char* button : {"Floating/Buttons/NextStep", "Collect", "Skip", "Summary/Done",
                 "Open/Done", "Onward/Continue", "Page/Continue", "EndLeague/Continue", "Choice/Later",
                 "Choice/Continue", "Card/Close", "Accept", "Anywhere"}) {
            if (Sees(button) && Hand::Obstacle(button).empty()) return Hand::Tap(button);
        }
    }
    void CloseAll() {
        int quiet = 0;  // half seconds: between two chests there is a pause
        Until(
            [&] {
                if (popups->IsPopupOpen()) PressOn();
                Pass(0.5);
                quiet = popups->IsPopupOpen() || popups->IsLoadingAnyPopup() ? 0 : quiet + 1;
                return quiet == 4;
            },
            90);
    }
    void SeeThrough(const std::function<void(Step)>& ask) {
        const auto isSeen = Make<bool>(false);
        ask([isSeen] { *isSeen = true; });
        Until([&] { return PressOn(), Pass(0.5), *isSeen; }, 90);
    }
    std::vector<Ref<InboxModel>> Letters() {
        const auto isFresh = Make<bool>(false);
        inbox->Refresh(true, [isFresh](auto&&) { *isFresh = true; });
        Until([&] { return *isFresh; });
        return inbox->GetInbox();
    }
    Ref<InboxModel> FindLetter(InboxTemplateType type) {
        const auto letters = Letters();
        const auto found =
            std::ranges::find(letters, type, [](auto& letter) { return letter->TemplateType; });
        return found == letters.end() ? nullptr : *found;
    }
    void TakeWhatWaits() {
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        CloseAll();
        if (chests->IsReadyToCollect()) {
            SeeThrough([&](const Step& seen) { chests->Collect([seen](bool) { seen(); }); });
        }
        if (exercises->Exercise()->IsPendingComplete()) {
            SeeThrough([&](const Step& seen) { exercises->Collect([seen](auto) { seen(); }); });
        }
        for (auto& letter : Letters()) SeeThrough([&](const Step& seen) { inbox->Claim(letter, seen); });
        CloseAll();
    }
    std::vector<std::string> Differences() {
        const auto owned = Get(Api::GetFullInventory())->OwnedItems;
        std::vector<std::string> found;
        for (auto& [key, line] : owned) {
            // until he has seen the week's end
            const bool isShown = key == "LexaroTrophies" && leagues->State() == LeagueState::OVER;
            const int here = profile->GetInventory(key), there = line->Count;
            if (!isShown && here != there) found.push_back(Concat(key, ": ", here, " instead of ", there));
        }
        return found;
    }
    // It is fetched once all has been quiet for a second, which to ask for the differences isn't.
    void ExpectTheServersPurse() {
        for (int tries = 0; tries < 5 && !Differences().empty(); ++tries) Pass(2);
        EXPECT_EQ(Differences(), std::vector<std::string>());
    }
    bool IsOpened(std::string_view kind) {
        const auto owned = Get(Api::GetFullInventory())->OwnedItems;
        return std::ranges::none_of(owned,
            [&](auto& entry) { return entry.first.View().starts_with(kind) && entry.second->Count > 0; });
    }

    using Counts = std::map<std::string_view, int>;
    Counts Purse(const Counts& atLeast = {}) const {
        Counts counts = atLeast;
        for (const char* key : {"Coins", "Gems", "Tickets", "CollectionsMasterCoin"}) {
            counts[key] = std::max(counts[key], profile->GetInventory(key));
        }
        return counts;
    }

    void TakeAway(const Step& earn, const std::vector<Moment>& moments, const std::function<bool()>& isPaid) {
        TakeWhatWaits();
        const std::pair<std::string_view, Step> ways[] = {{"nothing", [] {}}, {"an old list", [] {}},
            {"a notice", &FollowNotice}, {"a link", &FollowLink}, {"a lost server", [this] { FindServer(); }},
            {"a restart", [this] { Restart(); }}};
        for (auto& [way, happens] : ways) {
            const bool isLost = way == "a lost server", isRestart = way == "a restart",
                       isOldList = way == "an old list";
            for (size_t last = 0; last < moments.size(); ++last) {
                // a start takes longer than ten of the others
                if (isRestart && last > 0 && last != moments.size() / 2) continue;
                if ((isOldList || way == "nothing") && last > 0) continue;
                SCOPED_TRACE(Concat(way, ", ", moments[last].name));
                earn();
                const Counts before = Purse();
                Counts most = before;
                const auto watching = DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
                    [&](auto&) { most = Purse(most); });
                if (isOldList) profile->RefreshInventory();
                if (isLost && last == 0) LoseServer();
                for (size_t i = 0; i <= last; ++i) moments[i].reach();
                if (isLost && last > 0) LoseServer();
                happens();
                Pass(3);
                // else a chest may still be to be counted
                if (!popups->IsPopupOpen()) ExpectTheServersPurse();
                TakeWhatWaits();
                if (!isPaid()) TakeWhatWaits();  // a start sends packs to the inbox once it knows of them
                EXPECT_TRUE(isPaid());
                ExpectTheServersPurse();
                EXPECT_EQ(Purse(most), Purse(before)) << "it has shown what nobody gave";
            }
        }
    }
    std::vector<Moment> ChestAskedFor(Step ask) {
        return {{"as it is asked for", std::move(ask)},
            {"as it opens", [this] { AwaitPopup("PrizeBox_Popup"); }},
            {"at its first prize", [this] { Await("Box/OpenLid"); }},
            {"at its summary", [this] { Await("Summary/Done"); }},
            {"as its prizes fly", [this] { Tap("Summary/Done"), Wait(0.1); }}};
    }
};

}

TEST_F(TakenAway, AChest) {
    Start();
    Text id;
    auto earn = [&] {
        Give("PrizeBox.Wood");
        id = Get(Api::ListPrizeBoxes())->PrizeBoxes.at(0)->Id;
    };
    auto open = [&] {
        Service<IPrizeBoxService>()->Show(
            "Test", HarbixRewardModel::Parse("PrizeBox.Wood", 1, {id}), nullptr);
    };
    TakeAway(earn, ChestAskedFor(open), [&] { return IsOpened("PrizeBox."); });
}

TEST_F(TakenAway, ADailyChest) {
    Start();
    Text id;
    auto earn = [&] {
        if (!chests->CurrentChallenge()) Skip(TimeSpan::FromDays(1)), Pass(3);
        const auto chest = chests->CurrentChallenge();
        id = chest->Id();
        OnTheServer().Run(
            "INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, ?) ON CONFLICT DO UPDATE SET count = count + excluded.count",
            {profile->Self()->UserId, Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay,
                chest->ProgressGoal() - chest->Progress});
        Service<ChallengesService>()->RefreshAssignedChallenges();
        Until([&] { return chests->IsReadyToCollect(); });
    };
    TakeAway(earn, ChestAskedFor([&] { chests->Collect(nullptr); }), [&] {
        return IsOpened("PrizeBox.") &&
            !(chests->CurrentChallenge() && chests->CurrentChallenge()->Id() == id);
    });
}

TEST_F(TakenAway, AnExercisesMilestones) {
    Start();
    ReachLevel(6);
    Give("Coins", 10000);
    auto exercise = [&] { return exercises->Exercise(); };  // another one after a restart
    int steps = 0;
    auto earn = [&] {
        if (exercise()->IsDisabled) Skip(TimeSpan::FromDays(7)), Pass(3);  // a week has seven
        Until([&] { return exercise()->Cost != nullptr; });
    };
    const std::vector<Moment> moments{
        {"as it is bought",
            [&] { steps = exercise()->ProgressModel->Progress, exercises->BuyProgress(nullptr); }},
        // coins and gems open nothing
        {"as its prize comes", [&] { Until([&] { return exercise()->ProgressModel->Progress > steps; }); }},
    };
    TakeAway(earn, moments, [&] { return IsOpened("PrizeBox.") && !exercise()->IsPendingComplete(); });
}

TEST_F(TakenAway, ALevelsPrizes) {
    Start();
    auto earn = [&] {
        Until([&] { return levels->CheckLevelup(); });
        Give("Stars", levels->GetMinMaxXP(profile->Self()->Level).Max - profile->GetInventory("Stars"));
    };
    const std::vector<Moment> moments{
        {"as it is asked for", [&] { levels->ShowLevelup(nullptr); }},
        {"as it is told", [&] { Await("Collect"); }},
        {"as its prizes fly", [&] { Tap("Collect"), Wait(0.2); }},
        {"at what follows", [&] { Wait(2.5); }},
    };
    TakeAway(earn, moments, [&] {
        return IsOpened("PrizeBox.") &&
            profile->Self()->Level == levels->GetLevelByXp(profile->GetInventory("Stars"));
    });
}

TEST_F(TakenAway, ACardPack) {
    settings["collections-enabled"] = "true";
    settings["collections-free-pack-store-listing-id"] = "";
    Start();
    ReachLevel(12);
    auto earn = [&] {
        Give("Gems", 35);
        navigation->Navigate(NavigationViews::LOBBY_STORE, "CardPacksStore");
        Await("GoldPack/Buy");
    };
    const std::vector<Moment> moments{
        {"as it is bought", [&] { Tap("GoldPack/Buy"); }},
        {"as it opens", [&] { AwaitPopup("CardPackFlow"); }},
        {"at its cards", [&] { Await("Open/Done"); }},
        {"as they fly", [&] { Tap("Open/Done"), Wait(0.2); }},
    };
    TakeAway(earn, moments, [&] { return IsOpened("CardPack."); });
}

TEST_F(TakenAway, ALetterWithSeveralPrizes) {
    Start();
    constexpr auto type = InboxTemplateType::CUSTOMER_SERVICE_CREDIT;
    Ref<InboxModel> letter;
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
            prize.CommodityKey = key, prize.Quantity = quantity;
        }
        OnTheServer().Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
            {profile->Self()->UserId, entry.RewardId, Server::Pack(entry)});
        ASSERT_TRUE(letter = FindLetter(type));
    };
    TakeAway(earn, ChestAskedFor([&] { inbox->Claim(letter, nullptr); }),
        [&] { return IsOpened("PrizeBox.") && !FindLetter(type); });
}

TEST_F(TakenAway, AnArenasResult) {
    settings["level-locks-hold"] = "false";
    Start();
    Ref<InboxModel> letter;
    auto earn = [&] {
        Give("Tickets", 1);
        auto request = Make<LexaroGameCreateRequest>();
        request->GameMode = Lexaro::GameMode::SIT_N_GO, request->SitAndGoTierId = 1;
        const auto game = Get(TypedRequest<GameDetailDto>{NetworkRequestConfig::Post("hxgame", request)});
        HxGameProgressManager rules(game);
        rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        auto word = Make<WordSubmitAction>();
        word->SelectedIndices = rules.Module<VadiRiveGameModule>().BestWords().at(0).indices;
        word->UserId = profile->Self()->UserId, word->Id = Guid::New().ToString(),
        word->TurnDate = Clock::Instance()->ServerTime();
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions = {word};
        Get(TypedRequest<GameDetailDto>{NetworkRequestConfig::Post("hxgame/" + game->GameId, turn)});
        profile->RefreshInventory();  // the service has not heard of the entry
        Skip(TimeSpan::FromHours(2));
        Pass(0.5);
        ASSERT_TRUE(letter = FindLetter(InboxTemplateType::ARENA));
    };
    const std::vector<Moment> moments{
        {"as it is asked for", [&] { inbox->Claim(letter, nullptr); }},
        {"at its table", [&] { AwaitPopup("Arena_RewardPopup"); }},
        {"at its prizes", [&] { Tap("Page/Continue"), Wait(0.3); }},
        {"as they fly", [&] { Tap("Page/Continue"), Wait(0.5); }},
        {"as it closes", [&] { Until([] { return !Sees("Page/Continue"); }), Frame(); }},
    };
    TakeAway(earn, moments, [&] { return IsOpened("PrizeBox.") && !FindLetter(InboxTemplateType::ARENA); });
}

TEST_F(TakenAway, ALeaguesPrize) {
    settings["developer-commands-enabled"] = "true";
    GameConsole::Enable();
    Start();
    ReachLevel(4);
    auto earn = [&] {
        Until([&] { return leagues->State() == LeagueState::ONGOING; });
        GameConsole::Parse("leagues-debug-grant 500");
        Until([&] { return leagues->CurrentLeague()->Status.Trophies() == 500; });
        Skip(*leagues->CurrentLeague()->Status.Dto->EndDate - Clock::Instance()->ServerTime());
        Pass(1);
    };
    const std::vector<Moment> moments{
        {"as the result is asked for", [&] { leagues->OpenLeague(); }},
        {"as the prize is asked for", [&] { Await("EndLeague/Table"), Tap("EndLeague/Continue"); }},
    };
    TakeAway(earn, moments, [&] { return IsOpened("PrizeBox.") && !FindLetter(InboxTemplateType::LEAGUE); });
    GameConsole::Disable();
}

TEST_F(TakenAway, WhatFillsAnAlbumAndWhatItPays) {
    settings["collections-enabled"] = "true";
    settings["collections-free-pack-store-listing-id"] = "";
    Start();
    ReachLevel(12);
    auto album = [] { return Collections().Albums->Model->GetAlbums(AlbumsFilter::FEATURED).at(0); };
    auto owns = [this](const Text& key) {
        return Get(Api::GetFullInventory())->OwnedItems.Get(key) && profile->GetInventory(key) > 0;
    };
    auto card = [&](const std::function<bool(const CardModel&)>& isIt) {
        const auto cards = album()->AllCards();
        return *std::ranges::find_if(cards, [&](auto& card) { return !card->IsWildCard && isIt(*card); });
    };
    Text wanted;
    int coins = 0;
    const struct {
        const char* name;
        Step earn, ask;
        std::function<bool()> isPaid;
    } roads[] = {
        {"a wildcard",
            [&] {
                Give(album()->Wildcards.back()->CommodityKey());
                wanted = card([](auto& card) { return !card.Owned(); })->CommodityKey();
            },
            [&] {
                Collections().Albums->CreateCardFromWildcard(*album()->Wildcards.back(),
                    *card([&](auto& card) { return card.CommodityKey() == wanted; }));
            },
            [&] { return owns(wanted) || owns(album()->Wildcards.back()->CommodityKey()); }},
        {"a book",
            [&] {
                OnTheServer().Run("DELETE FROM album_claims");
                album()->Books[0]->Claimed = false;
                for (auto& card : album()->Books[0]->Cards) {
                    if (!card->Owned()) Give(card->CommodityKey());
                }
                coins = profile->GetInventory(album()->ThemedCoinCommodityKey);
            },
            [&] { Collections().Albums->ClaimBooks(album()); },
            [&] { return profile->GetInventory(album()->ThemedCoinCommodityKey) == coins + 3; }},
        {"a tile",
            [&] {
                Give(album()->ThemedCoinCommodityKey, 3);
                coins = profile->GetInventory(album()->ThemedCoinCommodityKey);
            },
            [&] { Collections().Gacha->ClaimThemedCoinGatcha(*album()); },
            [&] { return (coins - profile->GetInventory(album()->ThemedCoinCommodityKey)) % 3 == 0; }},
        {"scrap",
            [&] {
                Give(album()->Dto->ScrapCommodityKey, album()->ScrapProgress->ProgressGoal);
                coins = profile->GetInventory(album()->ThemedCoinCommodityKey);
            },
            [&] { Collections().Albums->RedeemThemeCoinFromScrap(album()); },
            [&] { return profile->GetInventory(album()->ThemedCoinCommodityKey) == coins + 1; }},
    };
    for (auto& road : roads) {  // what a restart kept from the server has cost nothing
        SCOPED_TRACE(road.name);
        TakeAway(road.earn, {{"as it is asked for", road.ask}}, road.isPaid);
    }
}

TEST_F(TakenAway, APurchase) {
    settings["prepurchase-threshold-gems"] = "0";
    Start();
    int coins = 0, gems = 0;
    auto earn = [&] {
        Give("Gems", 25);
        navigation->Navigate(NavigationViews::LOBBY_STORE, "CoinStore");
        Await("Coins600/Buy");
        coins = profile->GetInventory("Coins"), gems = profile->GetInventory("Gems");
    };
    // What never came to the server isn't bought, and costs nothing.
    TakeAway(earn, {{"as it is paid", [&] { Tap("Coins600/Buy"); }}}, [&] {
        return (profile->GetInventory("Coins") - coins) * 25 == (gems - profile->GetInventory("Gems")) * 600;
    });
}
