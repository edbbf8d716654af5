/*
 * Uses boosts through requests to a test server and checks what they cost, when they are refused
 * and what the server prepares for them. The fixture creates a game in MODERN mode; Use posts an
 * action and, if the server accepts it, replaces `game` with the answer. Racks and parcels read
 * after that belong to the new state, while a Ref taken before still shows the old one. One test
 * changes the rack locally and calls PrepareBoosts itself.
 */
#include <gtest/gtest.h>

#include "metagame/api/records/inventory.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/records/board.h"
#include "rules/modes/set_up_rules.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/board/tile.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/rack_tiles.h"
#include "server/core/testing.h"
#include "server/games/boosts.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

struct ServerBoosts : testing::Test {
    static constexpr int Refused = -1;
    // The parts of the store that sell boosts. On the wheel's, the price rises with each spin.
    static constexpr const char* Storefront = "GameBoosts_LEXARO_MODERN";
    static constexpr const char* WheelStorefront = "IncreasingPriceQuickWordV2";

    TestServer server;
    const Player player{server};
    Ref<GameDetailDto> game;

    ServerBoosts() {
        server.Set("seed=3");
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::MODERN;
        game = player.Post<GameDetailDto>("hxgame", request);
    }
    // Uses a boost: a free one unless a listing is given. Returns how many gems it has cost, or Refused.
    int Use(const Ref<BoostUsageAction>& boost, const Text& storefront = {}, const Text& listing = {}) {
        boost->Id = Guid::New().ToString();
        boost->UserId = player.userId;
        boost->BoostStorefrontContext = storefront;
        boost->BoostListing = listing;
        ProcessEventsRequest request;
        request.Actions = {boost};
        const int gems = player.OwnedCount("Gems");
        const auto answer = player.Post<GameDetailDto>(Concat("hxgame/", game->GameId), request);
        if (!answer) return Refused;
        game = answer;
        return gems - player.OwnedCount("Gems");
    }
    // Refers to the rack inside `game`, so assigning to it changes the local state, and a test
    // that wants to compare racks later must copy it before the next Use.
    std::vector<Text>& Rack() const {
        return PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game->Data), player.userId)->Rack;
    }
};

}

TEST_F(ServerBoosts, AreFreeOnceAndThenCostTheirListedPrice) {
    EXPECT_EQ(Use(Make<WordSpyAction>()), 0);
    EXPECT_EQ(Use(Make<WordSpyAction>()), Refused);
    EXPECT_EQ(Use(Make<WordSpyAction>(), Storefront, "WordRadar"), Refused);  // a cheaper boost's listing
    EXPECT_EQ(Use(Make<WordSpyAction>(), Storefront, "WordSpy"), 5);
    EXPECT_EQ(Use(Make<WordHintAction>(), Storefront, "WordRadar"), Refused);  // not available in this mode

    auto spinWheel = [&](const char* listing) {
        return Use(Make<QuickWordV2Action>(), WheelStorefront, listing);
    };
    // The first tier isn't for sale while the free spin is still unused; after that spin the same
    // listing costs 4.
    EXPECT_EQ(spinWheel("QuickWordv2_Tier1"), Refused);
    EXPECT_EQ(Use(Make<QuickWordV2Action>()), 0);
    EXPECT_EQ(spinWheel("QuickWordv2_Tier1"), 4);
    // The first two tiers sell one spin each. The third keeps selling at 12 gems, so the loop
    // below ends when fewer than 12 are left.
    EXPECT_EQ(spinWheel("QuickWordv2_Tier1"), Refused);
    EXPECT_EQ(spinWheel("QuickWordv2_Tier2"), 8);
    while (player.OwnedCount("Gems") >= 12) ASSERT_EQ(spinWheel("QuickWordv2_Tier3"), 12);
    // Now the tier is right but the price can't be paid. The loop needs its ASSERT: a refused spin
    // costs nothing, so with EXPECT the number of gems would stay the same and the loop would
    // never end.
    EXPECT_EQ(spinWheel("QuickWordv2_Tier3"), Refused);
}

TEST_F(ServerBoosts, SuggestWhichTilesToSwap) {
    auto advice = GetParcelOrFail<SwapTilesV2DataParcel>(game->Data)->UserContexts.At(player.userId);
    std::string letters;
    for (auto& tile : advice->RecommendedTiles) {
        // Flags counts the letters from 1, so 1 gives 'a' and 3 gives 'c'. A blank becomes a
        // space, which the check below looks for.
        letters += tile->ToTile()->IsBlank ? ' ' : char('a' + tile->Flags - 1);
    }

    // Without this check an empty recommendation would pass, as the loop would have nothing to
    // test.
    EXPECT_FALSE(letters.empty());
    for (char letter : letters) {
        EXPECT_NE(letter, ' ') << letters << ": A blank is too good to be swapped";
        EXPECT_GT(std::ranges::count(Rack(), Text(std::string(1, letter))), 0) << letters;
    }
    EXPECT_TRUE(advice->Message.View().starts_with("SWAP_ADVICE"));
}

TEST_F(ServerBoosts, TheWheelDoesNotWasteABlankOnFewPoints) {
    SetUpRules("content/rules");
    const std::vector<Text> letters{"c", "a", "t", "u", "v", "v"};
    Rack() = letters;
    Rack().push_back(Tile::BLANK_LETTER);
    Lexaro::Server::PrepareBoosts(*game);

    for (auto& word : GetParcelOrFail<QuickWordV2DataParcel>(game->Data)->SortedWordMoves) {
        // Each word starts with a full copy of the letters: "cat" uses up c, a and t. If erase
        // finds nothing and returns 0, the blank must have stood for that letter.
        auto unusedLetters = letters;
        for (char letter : word->Word.View()) {
            EXPECT_GT(std::erase(unusedLetters, Text(std::string(1, letter))), 0u) << word->Word;
        }
    }
}

TEST_F(ServerBoosts, EachSpinOfTheWheelIsBetterThanTheLast) {
    auto wheel = GetParcelOrFail<QuickWordV2DataParcel>(game->Data);
    auto& words = wheel->SortedWordMoves;
    ASSERT_FALSE(words.empty());
    for (size_t i = 0; i < words.size(); ++i) {
        EXPECT_TRUE(wheel->Wheels.at(i)->Data.Contains(words[i]->Score));
        if (i > 0) EXPECT_GT(words[i]->Score, words[i - 1]->Score);
    }
    // The spy's first word is the yardstick: with a best score of 30, the last spin must give 30
    // and the first wheel may show no score below 21.
    const float best = GetParcelOrFail<WordSpyDataParcel>(game->Data)->HighScoringWordMoves.at(0)->Score;
    EXPECT_EQ(words.back()->Score, best);
    // Even the worst word is worth its price.
    for (auto& [score, weight] : wheel->Wheels[0]->Data) EXPECT_GE(score, 0.7f * best);

    Use(Make<QuickWordV2Action>());
    // `wheel` still points to the parcel from before the spin, since Use has replaced `game`. Once
    // the counter is raised by hand the two must be equal, so a spin may change nothing else in
    // the parcel.
    ++wheel->UsesCounter;
    EXPECT_TRUE(Equal(wheel, GetParcelOrFail<QuickWordV2DataParcel>(game->Data)));
}

TEST_F(ServerBoosts, SellASecondRackBeforeTheFirstTurnOfARush) {
    player.ReachLevel(12);
    LexaroGameCreateRequest entry;
    entry.GameMode = Lexaro::GameMode::SIT_N_GO;
    entry.SitAndGoTierId = 3;
    game = player.Post<GameDetailDto>("hxgame", entry);
    // Post gives null when the server refuses, and Use needs the id of this game.
    ASSERT_TRUE(game);
    auto swapRack = [&](bool isPreGame, const Text& storefront, const Text& listing) {
        auto swap = Make<SwapTilesBoostAction>();
        swap->IsFullRackSwap = true;
        swap->IsPreGame = isPreGame;
        return Use(swap, storefront, listing);
    };

    const auto firstRack = Rack();
    constexpr const char* PreGameStorefront = "PreGameBoosts_LEXARO_SIT_N_GO";
    constexpr const char* Listing = "RushSecondRack";
    EXPECT_EQ(swapRack(/*isPreGame=*/true, "", ""), Refused);  // never free
    EXPECT_EQ(swapRack(/*isPreGame=*/false, PreGameStorefront, Listing), Refused)
        << "This price is only for swaps before the first turn";
    EXPECT_EQ(Rack(), firstRack);

    EXPECT_EQ(swapRack(/*isPreGame=*/true, PreGameStorefront, Listing), 3);
    EXPECT_NE(Rack(), firstRack);
    EXPECT_EQ(Rack().size(), 7u);
    EXPECT_EQ(swapRack(/*isPreGame=*/true, PreGameStorefront, Listing), Refused);  // only one is sold
}
