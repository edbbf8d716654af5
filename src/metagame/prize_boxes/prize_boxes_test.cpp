/*
 * Plays through the prize popups of a running game and compares what they show with what the
 * profile and the server hold. The tests call Start() first, then mostly credit rewards with
 * Grant() and hand them to IPrizeBoxService::Show(), whose callback tells whether they were shown.
 * Other popups are opened straight from RewardPopups. Popups, requests and animations take time,
 * so waits stand between the taps, and an expectation placed before its wait would read the old
 * state.
 */
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "engine/hand.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/vanity.h"
#include "metagame/api/reward_popups.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/requests.h"
#include "metagame/prize_boxes/disclosure.h"
#include "sdk/ads/api/testing.h"

using namespace Lexaro;

namespace {

struct Prizes : testing::Test, RunningGame {
    Service<IPopupsService> popups;
    Service<ILexaroProfileService> profile;

    // Set in the constructor, so that it is in place before a test calls Start().
    Prizes() { settings["inventory-adjust-may-credit"] = "true"; }

    // Credits a reward on the server. The client doesn't know of it until it shows the reward.
    Ref<HarbixRewardModel> Grant(const Text& key, int quantity) {
        // Waits for the answer, so the credit has been handled before the reward is shown. The
        // returned model is built from the arguments and not from the answer, so a box from here
        // has no id of the server. Tests that really open a box take its id from ListBoxes().
        auto request = Make<CommodityCreditRequest>();
        request->CommodityKey = key;
        request->Quantity = quantity;
        const auto answer = SendRequest(Api::AdjustInventory(request));
        WaitUntil([&] { return answer.Ready(); });
        return Make<HarbixRewardModel>(key, quantity);
    }
    // Waits until no popup at all is open, so it doesn't fit where another popup is to remain
    // underneath. The default for `where` is evaluated at the call, which makes a failure point to
    // the test and not to this helper.
    void ClosePopup(std::string_view button = "Card/Accept", Where where = Where::current()) {
        Tap(button, where);
        WaitUntil([&] { return !popups->IsPopupOpen(); }, 10, where);
    }
    Ref<PurchaseItemModel> Listing(const Text& storefront, const Text& name) {
        const Awaited<Ref<PurchaseItemModel>> item;
        Service<ILexaroPurchaseService>()->GetSingleProduct(storefront, name, item.Callback());
        WaitUntil([&] { return item.Ready(); });
        return item.Result();
    }
    // Asks the server, not the client, so it also finds boxes that the client hasn't heard of yet.
    auto ListBoxes() {
        const auto answer = SendRequest(Api::ListPrizeBoxes());
        WaitUntil([&] { return answer.Ready(); });
        return answer.Result()->Data->PrizeBoxes;
    }
};

}

TEST_F(Prizes, ATileGetsItsOwnPopupAndCardsShowTheirProgress) {
    Start();
    // Empty until the callback comes, which keeps "no answer yet" apart from the answer false.
    std::optional<bool> shown;

    Service<IPrizeBoxService>()->Show("Test",
        {Grant("Card.Jewels.Emerald.1", 1), Grant("Card.Jewels.Emerald.2", 1), Grant("Tile.Garden.Rose", 1),
            Grant("Card.Jewels.Emerald.3", 1), Grant("Gems", 5)},
        [&](const HarbixResponse<>& answer) { shown = answer.IsSuccess(); });
    // The tile is third in the list, yet its popup comes before the cards.
    WaitUntil([&] { return popups->CurrentPopupName() == "BaseVanityAcquiredPopupContent"; });
    Tap("Choice/Continue");
    // The cards are shown one after another, without a tap.
    for (const char* progress : {"1/3", "2/3", "3/3 | Emerald is complete!"}) {
        WaitUntil([&] { return IsShown("Prize/Progress") && TextOf("Prize/Progress") == progress; });
    }
    // Nothing may wait between this line and the check below, because the cover over the button is
    // there only for a moment.
    AwaitNode("Summary/Done");
    EXPECT_FALSE(Hand::Obstacle("Summary/Done").empty())
        << "A click at this moment may still be meant for the last prize";
    ClosePopup("Summary/Done");
    WaitUntil([&] { return shown.has_value(); });
    EXPECT_TRUE(*shown);
    // The three shards granted above are the whole set, so the last one completes the model.
    EXPECT_TRUE(Service<IVanityService>()->GetBaseVanityModelByRefId(1021)->IsComplete());
}

// Destroying the popups stands for the player being called away while the tile is shown. The gems
// and the chest after it must then be dropped, and the callback must still come, with false, so
// that the caller doesn't wait forever.
TEST_F(Prizes, NoChestOpensAfterATilesPopupIsInterrupted) {
    Start();
    const auto tile = Grant("Tile.Garden.Rose", 1);
    const auto chest = Grant("PrizeBox.Gold", 1);
    chest->PrizeBoxId = "his";
    std::optional<bool> shown;
    Service<IPrizeBoxService>()->Show("Test", {tile, Grant("Gems", 5), chest},
        [&](const HarbixResponse<>& answer) { shown = answer.IsSuccess(); });
    WaitUntil([&] { return popups->CurrentPopupName() == "BaseVanityAcquiredPopupContent"; });

    popups->DestroyAllPopups();

    WaitUntil([&] { return shown.has_value(); });
    EXPECT_FALSE(*shown);
    // A popup that is still loading would appear a little later, so an open one isn't the only
    // thing to look for.
    EXPECT_FALSE(popups->IsPopupOpen() || popups->IsLoadingAnyPopup());
}

TEST_F(Prizes, AChestsOddsAreShownAndAVideoAddsPrizes) {
    Start();
    const auto ads = FakeVideos::Install();
    popups->OpenPopup(RewardPopups::LootChestDisclosure("PrizeBox.Wood", Listing("ChestStore", "WoodChest")));
    WaitUntilStill();
    EXPECT_EQ(TextOf("Content/Jackpot"),
        "The rarest prize gets more likely with each chest of this kind that lacks it.");
    Tap("Content/Buy");
    Tap("Card/Accept");
    Tap("Skip");
    AwaitNode("Offer/Watch");
    Wait(20);
    EXPECT_TRUE(IsShown("Summary/Done")) << "The prizes stay until the player closes them";
    WaitUntilStill();

    // Read after the chest's own prizes have been counted, so that a later difference comes from
    // the video alone.
    const int coins = profile->GetInventory("Coins");
    // A video that is broken off earns nothing, but the offer has to become idle again, or the
    // next tap on it would be ignored.
    ads->IsWatched = false;
    Tap("Offer/Watch");
    Wait(0.5);
    EXPECT_EQ(profile->GetInventory("Coins"), coins);

    // No video can be loaded. After a while, the player gets the prize without it.
    ads->IsLoaded = false;
    Tap("Offer/Watch");
    Wait(1);
    Tap("Summary/Done");
    EXPECT_TRUE(IsShown("Offer/Watch")) << "The popup stays open, because it will show the video's prize";
    // By now PrizeBoxVideos::Play has stopped waiting for a video, and GrantWithoutVideo has
    // opened its prompt. It is the first timeout of the session, so the prompt announces a gift,
    // and its only button leads on to the prize.
    Wait(9);
    Tap("Button0");
    AwaitNode("Opening/Stage");
    EXPECT_FALSE(IsShown("Offer/Watch")) << "The video is offered only once";
    Tap("Skip");
    AwaitNode("Summary/Done");
    WaitUntilStill();
    const int withVideo = profile->GetInventory("Coins");
    EXPECT_GE(withVideo, coins + 80);

    Tap("Summary/Done");
    Wait(1);
    EXPECT_EQ(profile->GetInventory("Coins"), withVideo) << "The server has counted the same coins";
    // This closes the last popup, since ClosePopup returns only when none is left.
    ClosePopup("Card/Close");

    // The metadata of this box says what the box may contain.
    auto box = Make<HarbixRewardModel>("PrizeBox.Wood", 1);
    // A copy is changed, so whoever shares the box's original metadata doesn't see the values of
    // this test.
    auto metadata = Make<PrizeBoxMetadata>(*box->Metadata.As<PrizeBoxMetadata>());
    // The values are mixed on purpose: a number next to a number in quotes, a truth value as text,
    // an unknown charm, and rarities as JSON inside a string. The popup has to read them all.
    metadata->Metadata =
        R"({"GemsCountMin": 5, "GemsCountMax": "20", "LootCountMin": 2, "LootCountMax": 5, "CardPacksMin": 0, "CardPacksMax": 0,
                             "VouchersCountMax": 3, "NoDuplicates": "True", "LootCharms": {"Charm.UnlimitedDuels.30m": 1, "Unknown": 1},
                             "LootRarities": "{\"Legendary\": 0.1, \"Epic\": 0, \"Rare\": 29.4, \"Common\": 70.5}"})";
    box->Metadata = metadata;

    popups->OpenPopup(RewardPopups::Disclosure(box));
    AwaitNode("NoDuplicates");
    EXPECT_TRUE(IsShown("Content/Jackpot"));
    Wait(0.5);
    WaitUntilStill();
    // The gems run from 5 to the quoted "20", hence 5–20. The cards show only their maximum of 5
    // here, while CardCountText below names both ends, 2 and 5.
    EXPECT_TRUE(TextOf("Content/Odds").starts_with("5–20 | Gems | Always | Up to 5 | Cards | Always | 1 | "))
        << TextOf("Content/Odds");
    EXPECT_EQ(AwaitNode("Content/Odds").ChildCount(), 3);
    // The most likely rarity comes first, although the metadata lists it last. Epic has a chance
    // of 0 and gets no entry, and Legendary with its 0.1 isn't listed here either.
    EXPECT_EQ(TextOf("Content/Chances"), "Common | 70.5% | Rare | 29.4%");
    EXPECT_EQ(LootBoxDisclosureModel::CardCountText(*box), "You will receive between 2 and 5 cards");
}

// The odds are shared out by the shards that are still missing, so they shift as the player
// collects. There are two sets of three shards.
TEST_F(Prizes, AChestListsOnlyShardsThePlayerCanStillGet) {
    Start();
    // Opens the popup anew for each reading, since the odds depend on what the player owns at that
    // time. The rows up to and including `before` are cut off, which leaves the part about shards.
    auto readShardOdds = [&] {
        popups->OpenPopup(RewardPopups::Disclosure(Make<HarbixRewardModel>("PrizeBox.Silver", 1)));
        AwaitNode("Content/Odds");
        WaitUntilStill();
        const std::string odds = TextOf("Content/Odds");
        const std::string before = "60 | Gems | 3% | ";
        ClosePopup();
        return odds.substr(odds.find(before) + before.size());
    };

    EXPECT_EQ(readShardOdds(), "1 | Emerald shard | 50% | 1 | Sapphire shard | 50%");
    for (int shard : {1, 2}) Give(Concat("Card.Jewels.Emerald.", shard));
    // One Emerald shard and three Sapphire shards are missing, so the chances are 1/4 and 3/4.
    EXPECT_EQ(readShardOdds(), "1 | Emerald shard | 25% | 1 | Sapphire shard | 75%");
    Give("Card.Jewels.Emerald.3");
    EXPECT_EQ(readShardOdds(), "1 | Sapphire shard | Always");
    for (int shard : {1, 2, 3}) Give(Concat("Card.Jewels.Sapphire.", shard));
    // With no shard left to win, gems take their place.
    EXPECT_EQ(readShardOdds(), "5 | Gems | Always");
}

// The same kind of reward is shown twice from the same place, and only the visibility of the
// counter differs. An answer without a popup means that the coins flew to their counter.
TEST_F(Prizes, InboxCoinsOpenNoPopupIfTheirCounterIsVisible) {
    Start();
    // Shows coins from the inbox. Returns whether a popup has opened for them. If not, they just fly to their
    // counter.
    auto showCoinsInPopup = [&](int coins) {
        std::optional<bool> shown;
        Service<IPrizeBoxService>()->Show(PrizeBoxPlace::INBOX, {Grant("Coins", coins)},
            [&](const auto& answer) { shown = answer.IsSuccess(); });
        WaitUntil([&] { return shown || popups->CurrentPopupName() == "PrizeBox_Popup"; });
        return !shown;
    };

    EXPECT_FALSE(showCoinsInPopup(10));
    Wait(3);

    // This popup covers the counter.
    popups->OpenPopup(RewardPopups::ClaimConfirmation(Make<HarbixRewardModel>("Coins", 250), nullptr));
    Wait(1);
    EXPECT_TRUE(showCoinsInPopup(20));
}

// A slow server must not cost the player a prize. First the claim of the chest gets no answer in
// time, then the claim of the video's prize, and each prize must appear in a popup of its own
// later.
TEST_F(Prizes, ALateChestOrVideoPrizeIsStillShown) {
    Start();
    const auto ads = FakeVideos::Install();
    Grant("PrizeBox.Wood", 1);
    // Claiming needs the id that the server gave the box, which Grant's return value lacks.
    const auto chest = HarbixRewardModel::Parse("PrizeBox.Wood", 1, {ListBoxes().at(0)->Id});

    ControlServer("route=prizebox/claim&faults=silence,silence");
    Service<IPrizeBoxService>()->Show(PrizeBoxPlace::INBOX, chest, nullptr);
    Wait(16);
    ClosePopup();  // the notice about the delay
    AwaitPopup("PrizeBox_Popup");
    Tap("Skip");
    AwaitNode("Offer/Watch");

    ControlServer("route=prizebox/claim/adrewards&faults=silence,silence");
    Tap("Offer/Watch");
    Wait(16);
    // The first popup can be closed although the video's prize is still missing. That prize then
    // opens a new popup, which is awaited next.
    ClosePopup("Summary/Done");
    AwaitPopup("PrizeBox_Popup");
    Tap("Skip");
    ClosePopup("Summary/Done");
    Wait(1);
}

// Only one call can show its prizes at a time. Later calls are answered with false at once, but
// their rewards aren't lost: the chest is shown when the screen is free, which excludes a match,
// and the charm arrives without being awaited by its caller.
TEST_F(Prizes, ASecondChestOpensAfterTheFirstButNotInAMatch) {
    Start();
    Grant("PrizeBox.Wood", 2);
    const auto boxes = ListBoxes();
    ASSERT_EQ(boxes.size(), 2u);

    // Collects the answers in the order in which they come, which differs from the order of the
    // calls.
    std::vector<bool> answers;
    auto showPrizes = [&](std::vector<Ref<HarbixRewardModel>> rewards) {
        Service<IPrizeBoxService>()->Show("Test", std::move(rewards),
            [&](const HarbixResponse<>& answer) { answers.push_back(answer.IsSuccess()); });
    };
    for (auto& box : boxes) showPrizes(HarbixRewardModel::Parse("PrizeBox.Wood", 1, {box->Id}));
    // The second caller needn't wait, although the second chest is shown later.
    EXPECT_EQ(answers, std::vector{false});
    showPrizes({Grant("Charm.UnlimitedDuels.30m", 1)});
    WaitUntil([&] { return Service<ICharmsService>()->GetInactiveCharms().size() == 1; });

    AwaitPopup("PrizeBox_Popup");
    Tap("Skip");
    AwaitNode("Summary/Done");

    const Connection hold = HoldRequests();
    ClosePopup("Summary/Done");
    AwaitPopupAfterMatch("PrizeBox_Popup");
    Tap("Skip");
    ClosePopup("Summary/Done");

    // The second chest and the charm were answered first, both with false. The true belongs to the
    // first chest, whose call lasted until its prizes had been shown.
    EXPECT_EQ(answers, (std::vector{false, false, true}));
    EXPECT_TRUE(ListBoxes().empty());
}

TEST_F(Prizes, ALockedCardPackNamesTheLevelThatOpensIt) {
    settings["collections-enabled"] = "true";
    Start();
    Service<IPrizeBoxService>()->Show("Test", {Grant("CardPack.Bronze", 1), Grant("Gems", 5)}, nullptr);
    Tap("Skip");
    AwaitNode("Summary/Done");
    // Searches for a part of the text, because the gems are listed too and the number of the level
    // may change.
    EXPECT_NE(TextOf("Prizes/Won").find("Bronze pack\nFrom level "), std::string::npos)
        << TextOf("Prizes/Won");
    ClosePopup("Summary/Done");
}

// Opens the smaller popups one after another. Each must be closed before the next, as ClosePopup
// waits for an empty screen.
TEST_F(Prizes, RefundClaimOfferAndInfoPopupsWork) {
    Start();
    const int gems = profile->GetInventory("Gems");
    auto refund = Make<RefundDTO>();
    refund->Mode = Lexaro::GameMode::SIT_N_GO;
    refund->RoomName = "Quick Fire";
    popups->OpenPopup(RewardPopups::Refund(refund));
    Wait(0.5);
    // This refund has no items yet, so the popup must cope with RefundedItems being null.
    EXPECT_TRUE(TextOf("Content/Message").starts_with("Your round in Quick Fire"));
    ClosePopup();

    refund->RefundedItems = Make<LineItemAdjustmentDto>();
    refund->RefundedItems->CommodityKey = "Gems";
    refund->RefundedItems->Quantity = 20;
    Grant("Gems", 20);  // the server has already refunded the gems
    popups->OpenPopup(RewardPopups::Refund(refund));
    profile->RefreshInventory();
    ClosePopup();
    // The refund may count only once: with 100 gems at the start, 120 is right, and 140 would mean
    // that the client added them on top of the server's count.
    EXPECT_EQ(profile->GetInventory("Gems"), gems + 20);

    // Shared by the next three popups, so the expected value rises by one with each and also
    // reveals a callback that runs twice.
    int closedCount = 0;
    popups->OpenPopup(
        RewardPopups::ClaimConfirmation(Make<HarbixRewardModel>("Coins", 250), [&] { ++closedCount; }));
    ClosePopup("Card/Close");
    EXPECT_EQ(closedCount, 1);

    // The handler stays registered as long as this connection lives, here until the end of the
    // test.
    const Connection offers =
        DomainEvents::RegisterDomainEventHandler<UpsellPopupCloseEvent>([&](auto&) { ++closedCount; });
    // Even an offer from a store that doesn't exist has to publish its close event, or a caller
    // waiting for it would be stuck.
    popups->OpenPopup(
        RewardPopups::FastPlayBoostUpsell("NoSuchStore", {"", "More"}, {"", "For your round"}, "test"));
    WaitUntil([&] { return closedCount == 2; });

    popups->OpenPopup(
        RewardPopups::FastPlayBoostUpsell("CoinStore", {"", "More"}, {"", "For your round"}, "test"));
    AwaitNode("Content/Buy");
    Tap("Content/Buy");
    Tap("Card/Accept");
    Tap("Collect");
    WaitUntil([&] { return closedCount == 3 && !popups->IsPopupOpen(); });

    for (const char* id :
        {"InfoPopupUnlockedMapleTile", "InfoPopupUnlockedVouchers", "InfoPopupLexaroBoosts"}) {
        popups->OpenPopup(Service<IDynamicContentRuleService>()->GetRegisteredPopup(id));
        ClosePopup();
    }
    popups->OpenPopup(Service<IDynamicContentRuleService>()->GetRegisteredPopup("InfoPopupMeta"));
    // Two taps turn the pages, and the third, in ClosePopup, closes the popup from the last page
    // with the same button.
    for (int slide = 0; slide < 2; ++slide) Tap("Next");
    ClosePopup("Next");
}
