/*
 * Plays cosmetics and charms through a running game: collecting, buying and wearing items, the
 * lobby's featured rows, and charms with their toasts. The fixture joins a gtest fixture with
 * RunningMatch, so a test calls Start, gives items, taps nodes by name and waits until a model or
 * a text on the screen shows the result. Several tests quit and start again to see what was kept.
 * The last two tests need no running game: they call the charm rules and the inventory sort
 * directly on objects they build.
 */
#include <gtest/gtest.h>

#include "education/tutorial/ftue_service.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "match/board/testing.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/charms.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/requests.h"
#include "metagame/cosmetics/featured.h"
#include "metagame/cosmetics/inventory_order.h"
#include "metagame/cosmetics/vanity_views.h"
#include "modes/api/arena_models.h"
#include "modes/api/enums/events_lobby.h"
#include "platform/foundation/api/records/buff_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/testing.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/charm_rules.h"

using namespace Lexaro;
using enum MetagameObjectStatus;

namespace {

// The service handles are fields, and tests go on using them after Quit and a second Start.
struct Cosmetics : testing::Test, RunningMatch {
    Service<IVanityService> vanity;
    Service<ICharmsService> charms;
    Service<IPopupsService> popups;
    Service<ILexaroProfileService> profile;

    // Set in the constructor so that it is in place before a test calls Start.
    Cosmetics() { settings["inventory-adjust-may-credit"] = "true"; }  // this also allows charms

    void TapCard(const Text& key) {
        Wait(0.5);
        // Tap finds nodes by their names, so the card is named after its key.
        for (auto* card : AwaitNode("Grid").GetInChildren<BaseVanityVM>()) {
            // A card in the grid may have no model, so that is checked before its key is read.
            if (card->Model() && card->Model()->CommodityKey == key) card->node->name = key;
        }
        Tap(key.View());
    }
    // Needs an open popup: it waits for the count to fall below the one read before the key press,
    // which can't happen from zero.
    void GoBack() {
        const int open = popups->PopupCount();
        Wait(0.5);
        Hand::Press(Key::Back);
        WaitUntil([&] { return popups->PopupCount() < open; });
    }
    // Gives a null text if nothing is worn in the category, so a comparison with a key fails
    // instead of crashing.
    Text EquippedKey(const char* category) {
        auto item = profile->Self()->GetEquipped(category);
        return item ? item->CommodityKey : nullptr;
    }
    // Gives the player an active charm. Needs the console, and the setting developer-commands-enabled.
    static void ActivateCharm(std::string_view variant, int secondsLeft) {
        // "UnlimitedDuels.2h" and 7000 give "charms-active-get--t BF.Charms.UnlimitedDuels.2h
        // 7000". The time left is independent of the variant's name, so a charm of two hours can
        // start with ten minutes left.
        const std::string command = Concat("charms-active-get--t BF.Charms.", variant, ' ', secondsLeft);
        // Stops the test here, with the command in the message, instead of letting a later wait
        // run out without a clue.
        if (!GameConsole::Parse(command)) throw InvalidOperation("The console refuses " + command);
    }
};

}

// Follows one tile from loose cards to the board. It needs three cards, so the test looks at it
// with two, then with the third, then after a refused and an accepted request, and at last after a
// restart.
TEST_F(Cosmetics, ANewTileAndFrameAreWornInTheNextMatch) {
    Start();
    Testing::HeardLog log;
    // This one model is read until the tile is collected, so the service must update it in place
    // when cards arrive and when its state changes.
    const auto emerald = vanity->GetTileModel("Tile.Jewels.Emerald");
    Give("Card.Jewels.Emerald.1");
    Give("Card.Jewels.Emerald.2");
    Give("Card.Jewels.Ruby.1");  // one of the two that are needed
    popups->OpenPopup(VanityPopups::Inventory(CollectionTabs::TILES));
    WaitUntil([&] { return emerald->PartsCollected == 2; });
    // The node may not exist yet, so IsShown guards the reading of its text.
    WaitUntil([] { return IsShown("Tools/Count") && TextOf("Tools/Count") == "1/10"; });
    EXPECT_EQ(vanity->GetTileCardModel("Card.Jewels.Ruby.1")->State, UNLOCKED);

    // The tile still lacks a card.
    TapCard("Tile.Jewels.Emerald");
    AwaitNode("Sources/Source");
    EXPECT_EQ(TextOf("Source/Title"), "Silver chests") << "no golden one holds its shards";
    WaitUntilStill();
    // With two of three cards, neither button may appear. The wait before this matters: a check
    // that something is absent would also pass while the popup is still being built.
    EXPECT_FALSE(IsShown("Actions/Equip") || IsShown("Actions/Collect"));
    Give("Card.Jewels.Emerald.3");
    Wait(1);

    // Now the player can collect the tile, but at first, the server refuses.
    ControlServer("faults=400&route=metagame/complete");
    // Taken before the tap, so that the refused request can be shown to have neither opened nor
    // closed a popup.
    const int open = popups->PopupCount();
    Tap("Actions/Collect");
    Wait(1);
    EXPECT_EQ(emerald->State, PENDING_COMPLETION);
    EXPECT_EQ(popups->PopupCount(), open) << "The server hasn't given the tile, so it isn't celebrated";

    // The same button has to work again after the refusal. Nothing resets the server between the
    // two taps, so the fault is expected to hit only one request.
    Tap("Actions/Collect");
    AwaitNode("Choice/Actions/Equip");
    Tap("Choice/Actions/Equip");
    // Putting on Emerald must leave Tile.Global unworn. There is no wait here, so the model has to
    // change as soon as the tap is handled.
    EXPECT_FALSE(vanity->GetTileModel("Tile.Global")->IsEquipped);
    // GoBack compares with the count it reads at its start, so the popups that close by themselves
    // must be gone before it is called.
    WaitUntil([&] { return popups->PopupCount() == 2; });
    GoBack();

    // The player buys a frame.
    Tap("FramesTab");
    TapCard("AvatarFrame.0005");
    Tap("Actions/Buy");
    Tap("Card/Accept");
    AwaitNode("BaseVanityAcquiredPopupContentPopup");
    Tap("Choice/Actions/Equip");
    EXPECT_EQ(profile->GetInventory("Gems"), 20);

    // The player has just bought this frame, so the filter must drop it from the rewards and keep
    // the coins: two rewards become one.
    RewardUtils::Rewards rewards{
        Make<HarbixRewardModel>("AvatarFrame.0005", 1), Make<HarbixRewardModel>("Coins", 1)};
    RewardUtils::FilterOwnedVanityFrame(rewards, *vanity.Get());
    EXPECT_EQ(rewards.size(), 1u);

    // Both are worn after a restart.
    Wait(0.5);
    profile->SetDirty(profile->Self()->UserId);
    Quit();

    StartMatch();
    EXPECT_EQ(EquippedKey("Tiles"), "Tile.Jewels.Emerald");
    EXPECT_EQ(EquippedKey("AvatarFrames"), "AvatarFrame.0005");
    EXPECT_EQ(vanity->GetTileCardModel("Card.Jewels.Emerald.3")->State, COMPLETED);
    // The profile only tells what should be worn. The archive of the sprite shows that the board
    // really uses the art of the new tile.
    EXPECT_EQ(AwaitNode("Topper").Get<Image>()->sprite->Get()->archive, "dlc/tiles/jewels/emerald/board.ab");
    ASSERT_TRUE(LayWord(0.5));
}

TEST_F(Cosmetics, OnlyOwnedItemsCanBeWornAndLevelsUnlockSome) {
    Start();
    const auto laurel = vanity->GetFrameModel("AvatarFrame.0001");
    EXPECT_EQ(laurel->State, LOCKED);

    // None of these may be worn. The first is a locked frame, and Coins isn't a cosmetic item at
    // all.
    for (auto* key : {"AvatarFrame.0001", "AvatarFrame.0008", "Tile.Woods.Birch", "Coins"}) {
        profile->EquipVanity(key);
    }
    Wait(0.5);
    profile->SetDirty(profile->Self()->UserId);
    Quit();
    Start();
    // Checked after a restart, because what counts is what the server has stored and not what the
    // client showed in between.
    EXPECT_TRUE(profile->Self()->EquippedItems.empty());

    Give("Stars", 100);
    Service<ILevelUpService>()->ShowLevelup(nullptr);
    WaitUntil([&] {
        // The levels give the frame to the player outright, while the tile only becomes UNLOCKED
        // and isn't owned yet. Both models are fetched anew, since laurel dates from before the
        // restart.
        return vanity->GetFrameModel("AvatarFrame.0001")->State == OWNED &&
            vanity->GetTileModel("Tile.Woods.Birch")->State == UNLOCKED;
    });
    // An unknown key leads to the default tile, not to null.
    EXPECT_EQ(vanity->GetTileModelOrDefault("Tile.Nowhere")->CommodityKey, "Tile.Global");
}

TEST_F(Cosmetics, TheLobbyFeaturesNewTilesAndCardsExpandInPlace) {
    Start();
    Testing::HeardLog log;
    Give("Tile.Space.Nebula");

    Wait(1);
    WaitUntil([&] { return vanity->GetPipCount() == 1; });
    // The date must be that of the gift, with a minute of tolerance for the time the steps take.
    EXPECT_NEAR((Now() - vanity->GetTileModel("Tile.Space.Nebula")->EarnedDate).TotalMinutes(), 0, 1);
    popups->OpenPopup(VanityPopups::Lobby());
    Tap("Featured/FeaturedRow");
    AwaitNode("Open/Sheet/Tiles/VanityCard");
    EXPECT_EQ(AwaitNode("Open/Sheet/Tiles").Children().size(), 4u);
    // Opening the row that holds the new tile counts as seeing it, so the pip goes from 1 to 0.
    EXPECT_EQ(vanity->GetPipCount(), 0);
    Tap("Expanded/Collapse");
    // Follows the tap without a wait, because it looks at the moment in which the card is still
    // shrinking.
    EXPECT_TRUE(IsShown("Open/Sheet/Tiles")) << "The card shrinks into its row";
    Wait(0.5);
    Hand::Drag("List", {0, 250});
    Wait(1);
    // Scrolling has moved some rows out of sight. The first row that can be tapped gets the name "Chosen".
    for (auto& row : Hand::Find("All/Tiles").Children()) {
        // Obstacle looks a node up by its name, so the row is named before it is checked. A
        // covered row is renamed at once, which leaves a single node called "Chosen" for the tap
        // below.
        row->name = "Chosen";
        if (Hand::Obstacle("Chosen").empty()) break;
        row->name = "Above";
    }

    Tap("Chosen");
    AwaitNode("Open/Sheet/Details");
    Tap("Expanded/Collapse");
    GoBack();

    popups->OpenPopup(
        VanityPopups::CollectionsInventory({{"Tile.Space.Nebula", "Space"}}, CollectionTabs::TILES));
    Tap("Tools/Sort");
    Tap("Menu/COLLECTIONS_NAME");
    Wait(0.3);
    EXPECT_TRUE(TextOf("Grid").starts_with("Nebula | Amethyst"));
    Tap("Tools/Filter");
    Tap("Tools/Reverse");
    Wait(0.3);
    // Amethyst was second before and is gone, so the filter has left 2 of the 25 tiles. The
    // reversed order now puts Nebula last.
    EXPECT_EQ(TextOf("Grid"), "Classic | Nebula");
    EXPECT_EQ(TextOf("Tools/Count"), "2/25");
    // The log has listened since the start of the test. Comparing with an empty list, instead of
    // checking the size, prints the messages if this fails.
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());

    // A featured arena leads to the room that is open now, not to the one before.
    std::vector<Ref<BaseVanityFeaturedModel>> featured;
    // The handler writes to featured, which is declared first and therefore outlives this
    // connection.
    auto featuredConnection = DomainEvents::RegisterDomainEventHandler<VanityFeaturedUpdatedEvent>(
        [&](auto& event) { featured = event.FeaturedList; });
    // Both rooms have the same name and differ only in their ids. The card of the first may be
    // kept for the second, but its touch action must then be the new one.
    for (const char* id : {"before", "now"}) {
        auto room = Make<LexaroArenaModel>();
        room->Id = id;
        room->Name = "Rush";
        // MakeArenaCard makes no card for an arena without a chest among its rewards.
        room->Rewards = {Make<HarbixRewardModel>("PrizeBox.Wood", 1)};
        LexaroArenaUpdateEvent::Raise(std::vector{room});
    }
    const auto rush = std::ranges::find(featured, "Rush", [](auto& card) { return card->Name; });
    (*rush)->OnTouch();
    EXPECT_EQ(Service<INavigationService>()->Current()->Id, "now");
}

TEST_F(Cosmetics, AStartedTileComesFirstWhileItsTutorialIsDue) {
    // Reports the VANITY sequence as due and no other, so that the lobby behaves as it does during
    // that tutorial.
    struct Teacher : FtueService {
        bool IsSequenceAvailable(FtueSequences sequence) const override {
            return sequence == FtueSequences::VANITY;
        }
    };
    Start();
    // Sapphire gets one card and Amethyst two. Amethyst leads the list at first; with the tutorial
    // due, Sapphire has to lead it and be expanded.
    for (auto* card : {"Card.Jewels.Sapphire.1", "Card.Jewels.Amethyst.1", "Card.Jewels.Amethyst.2"}) {
        Give(card);
    }
    WaitUntil([&] {
        return vanity->GetTileModel("Tile.Jewels.Sapphire")->HasProgress() &&
            vanity->GetTileModel("Tile.Jewels.Amethyst")->HasProgress();
    });

    popups->OpenPopup(VanityPopups::Lobby());
    AwaitNode("All/Tiles/TileRow");
    EXPECT_TRUE(TextOf("All/Tiles").starts_with("Amethyst")) << TextOf("All/Tiles");
    EXPECT_FALSE(IsShown("First_Expando"));
    GoBack();

    // Registered while the lobby is closed, so the popup that opens next is built with this
    // service.
    CommonServiceFactory::Register<IFtueService>(Make<Teacher>());
    popups->OpenPopup(VanityPopups::Lobby());
    AwaitNode("First_Expando");
    EXPECT_TRUE(TextOf("First_Expando").starts_with("Sapphire")) << TextOf("All/Tiles");
    EXPECT_TRUE(Shows("First_Expando", "1/3"));
    EXPECT_TRUE(TextOf("All/Tiles").starts_with("Sapphire")) << TextOf("All/Tiles");
}

TEST_F(Cosmetics, ACharmKeepsItsTimeWhenTheServersClockChanges) {
    GameConsole::Enable();
    settings["developer-commands-enabled"] = "true";
    Start();
    const auto indicator = charms->GetActiveCharmUpdaterModel(LobbyEventId::Duels);
    // The console command names a variant, so the variants must have been loaded first.
    WaitUntil([&] { return !charms->CharmVariants().empty(); });
    ActivateCharm("UnlimitedDuels.2h", 7000);
    WaitUntil([&] { return indicator->HasCharm(); });

    // The charm has less than two hours left. If its end stayed a fixed date, the jump of ten
    // hours ahead would end it at once; the second jump goes back.
    for (const double hours : {10, -11}) {
        ControlServer("date=" + Now().AddHours(hours).Format("yyyy-MM-ddTHH:mm:ssZ"));
        Service<ILexaroProfileService>()->RefreshInventory();
        Wait(3);
        ASSERT_TRUE(indicator->HasCharm()) << hours;
        // 7000 / 60 is an integer division and gives 116 minutes. The tolerance of 2 covers the
        // lost 40 seconds and the time the test itself takes.
        EXPECT_NEAR((*indicator->TimerModel()->ExpireTime() - Now()).TotalMinutes(), 7000 / 60, 2) << hours;
    }
}

TEST_F(Cosmetics, CharmsAreActivatedFromTheInboxStackAndExpire) {
    settings["developer-commands-enabled"] = "true";  // for the console commands that create charms
    settings["level-locks-hold"] = "false";
    Start();
    Testing::HeardLog log;
    const auto indicator = charms->GetActiveCharmUpdaterModel(LobbyEventId::Duels);
    Give("Charm.UnlimitedDuels.30m", 2);
    Give("Charm.UnlimitedAdventureHearts.2h");
    WaitUntil([&] { return charms->GetInactiveCharms().size() == 3; });

    Tap("InboxButton");
    EXPECT_EQ(TextOf("CharmsTab/Pip"), "3");
    Tap("CharmsTab");
    Tap("Inactive/Charm/Activate");
    WaitUntilStill();
    EXPECT_FALSE(IsShown("Watch"));
    Tap("Confirm");
    WaitUntil([&] { return indicator->HasCharm(); });
    const DateTime end = *indicator->TimerModel()->ExpireTime();
    // Half an hour is 1800 seconds. It is measured against the server's time, with 5 seconds for
    // the steps in between.
    EXPECT_NEAR((end - Clock::Instance()->ServerTime()).TotalSeconds(), 1800, 5);
    EXPECT_TRUE(charms->HasActiveEventsLobbyCharm());

    Wait(1);
    Tap("Inactive/Charm/Activate");
    Tap("Confirm");
    // Two of the three charms are used up, which leaves the one for adventure hearts.
    WaitUntil([&] { return charms->GetInactiveCharms().size() == 1; });
    EXPECT_EQ(charms->GetActiveCharms().size(), 1u);
    // A second charm of the same kind adds its 30 minutes to the old end, instead of starting a
    // new charm or counting from now.
    EXPECT_EQ(indicator->TimerModel()->ExpireTime(), end.AddMinutes(30));

    // The two charms last 60 minutes together, and some seconds of them have already passed, so an
    // hour goes just beyond the end.
    Skip(TimeSpan::FromHours(1));
    WaitUntil([&] { return !indicator->HasCharm(); });
    AwaitNode("ToastCard");
    EXPECT_EQ(TextOf("ToastCard"), "Unlimited duels | This charm has ended.")
        << "No toast announces the end of a charm that has already ended";

    Tap("Inactive/Charm/Activate");
    AwaitNode("Confirm");
    // The last charm runs out in the inbox while the player is being asked to confirm it. The
    // question must close by itself and the list must turn empty.
    Skip(TimeSpan::FromDays(14));
    WaitUntil([&] { return !IsShown("Confirm") && IsShown("Charms/Content/Nothing"); });
    GoBack();

    GameConsole::Enable();
    Quit();
    Start();
    WaitUntil([&] { return !charms->CharmVariants().empty(); });
    // 603 seconds are ten minutes and a little more, which leaves a few seconds for the toast to
    // appear while it still says 10m.
    ActivateCharm("UnlimitedGauntlet.2h", 603);
    AwaitNode("ToastCard");
    EXPECT_EQ(TextOf("ToastCard"), "Unlimited gauntlet | This charm expires in 10m.");
    Skip(TimeSpan::FromMinutes(11));
    WaitUntil([] {
        return IsShown("ToastCard") && TextOf("ToastCard") == "Unlimited gauntlet | This charm has ended.";
    });

    // A toast that had to wait tells how much time is left when it is shown.
    Service<IToastService> toasts;
    toasts->SetPaused(true);
    ActivateCharm("UnlimitedGauntlet.2h", 603);
    Wait(5);
    // 603 seconds less the 5 waited and the 240 skipped leave 358, shown as 6m. A text made when
    // the toast was queued would still say 10m.
    Skip(TimeSpan::FromMinutes(4));
    Frame();
    toasts->SetPaused(false);
    WaitUntil([] {
        return IsShown("ToastCard") &&
            TextOf("ToastCard") == "Unlimited gauntlet | This charm expires in 6m.";
    });

    // 360 seconds are more than the 358 that were left, so the charm ends.
    Skip(TimeSpan::FromMinutes(6));
    WaitUntil([&] { return charms->GetActiveCharms().empty(); });

    ActivateCharm("UnlimitedGauntlet.2h", 7000);
    WaitUntil([&] { return !charms->GetActiveCharms().empty(); });
    // Almost two hours are left, so only the command can empty the list.
    ASSERT_TRUE(GameConsole::Parse("charms-remove 0"));
    WaitUntil([&] { return charms->GetActiveCharms().empty(); });

    // The platform's list of buffs contains the charms. It is sent only to clients that don't have it yet.
    const auto buffs = SendRequest(Api::GetBuffsManifest());
    WaitUntil([&] { return buffs.Ready(); });
    EXPECT_FALSE(buffs.Result()->Data->Buffs.Empty());
    const auto unchanged =
        SendRequest(Api::GetBuffsManifest().With("version", buffs.Result()->Data->Version));
    WaitUntil([&] { return unchanged.Ready(); });
    EXPECT_TRUE(unchanged.Result()->Data->Buffs.Empty());
}

TEST(CharmRules, DefineConflictsAndExtensionsByGroupAndLevel) {
    auto charm = [](Text group, int level, std::optional<TimeSpan> lasts = TimeSpan::FromHours(1)) {
        CharmVariantDto variant;
        variant.Buff = Make<BuffDto>();
        variant.Buff->Group = group;
        variant.Buff->Level = level;
        variant.Buff->Duration = lasts;
        return variant;
    };
    // Within a group, charms of different levels exclude each other, while equal levels go
    // together. Charms of different groups don't affect each other.
    EXPECT_FALSE(AreCharmsCompatible(charm("G", 1), charm("G", 2)));
    EXPECT_TRUE(AreCharmsCompatible(charm("G", 2), charm("G", 2)));
    EXPECT_TRUE(AreCharmsCompatible(charm("G", 1), charm("H", 2)));

    // The most specific key wins: group and level, then the group, then "default". So H at level 2
    // gets 1 second, G at level 1 gets 2, and G at level 2 gets 3 through "g.2", whatever the case
    // of the letters.
    const OrderedMap<Text, int> mapping{{"default", 1}, {"G", 2}, {"g.2", 3}};
    EXPECT_EQ(CalculateCharmExtendedDurationWithVideoAd(mapping, charm("H", 2)), TimeSpan::FromSeconds(1));
    EXPECT_EQ(CalculateCharmExtendedDurationWithVideoAd(mapping, charm("G", 1)), TimeSpan::FromSeconds(2));
    EXPECT_EQ(CalculateCharmExtendedDurationWithVideoAd(mapping, charm("G", 2)), TimeSpan::FromSeconds(3));
    // A charm without a duration can't be extended, and without a fitting entry in the mapping
    // there is nothing to extend by.
    EXPECT_FALSE(CalculateCharmExtendedDurationWithVideoAd(mapping, charm("G", 2, std::nullopt)));
    EXPECT_FALSE(CalculateCharmExtendedDurationWithVideoAd({}, charm("G", 2)));
}

TEST(InventoryOrder, GoesByStateAndThenByTheChosenSort) {
    VanityItems items;
    auto addItem = [&](Text name, MetagameObjectStatus state, MetagameRarity rarity = {}) {
        // Refers to the model and not to its slot in the vector, so the returned pointer stays
        // valid when more items are added.
        auto& item = *items.emplace_back(Make<BaseVanityModel>());
        item.Name = name;
        item.State = state;
        item.Rarity = rarity;
        item.MaxRarity = rarity;
        return &item;
    };
    addItem("a", LOCKED);
    addItem("b", UNLOCKED);
    addItem("c", UNLOCKED)->PartsCollected = 1;
    addItem("d", OWNED, MetagameRarity::COMMON);
    addItem("e", OWNED, MetagameRarity::EPIC);
    addItem("f", OWNED)->IsEquipped = true;
    addItem("g", PENDING_COMPLETION);

    auto sortedNames = [&](VanitySort sort) {
        Sort(items, sort);
        // Runs second and must keep the order of items that rank equally, or the chosen sort would
        // be lost.
        SortByState(items);
        std::string names;
        for (auto& item : items) names += item->Name.View();
        return names;
    };
    // First the tile that can be collected (g), then the worn one (f), the owned ones (d, e), the
    // unlocked one with a part (c), the one without (b) and the locked one (a).
    EXPECT_EQ(sortedNames(VanitySort::NAME), "gfdecba");
    // Only d and e swap, as the epic one goes before the common one. The rarity doesn't move an
    // item past another state.
    EXPECT_EQ(sortedNames(VanitySort::RARITY), "gfedcba");
}
