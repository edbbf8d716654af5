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
    static constexpr const char* Front = "GameBoosts_LEXARO_MODERN";
    static constexpr const char* Ladder = "IncreasingPriceQuickWordV2";

    TestServer server;
    Client client{server};
    int userId = client.Register()->Id;
    Ref<GameDetailDto> game;

    ServerBoosts() {
        server.Set("seed=3");
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::MODERN;
        game = client.Post<GameDetailDto>("hxgame", request);
    }
    // Uses a boost. Returns how many gems it has cost, or -1 if the server has refused it.
    template <class A>
    int Use(const Text& storefront = {}, const Text& listing = {}) {
        auto use = Make<A>();
        use->Id = Guid::New().ToString();
        use->UserId = userId;
        use->BoostStorefrontContext = storefront;
        use->BoostListing = listing;
        ProcessEventsRequest request;
        request.Actions = {use};
        int before = Gems();
        auto answer = client.Post<GameDetailDto>(Concat("hxgame/", game->GameId), request);
        if (answer) game = answer;
        return answer ? before - Gems() : -1;
    }
    int Gems() {
        return client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")
            ->OwnedItems.At("Gems")
            ->Count;
    }
};

}

TEST_F(ServerBoosts, AreFreeOnceAndThenCostTheirListedPrice) {
    EXPECT_EQ(Use<WordSpyAction>(), 0);
    EXPECT_EQ(Use<WordSpyAction>(), -1);
    EXPECT_EQ(Use<WordSpyAction>(Front, "WordRadar"), -1);  // the listing of a cheaper boost
    EXPECT_EQ(Use<WordSpyAction>(Front, "WordSpy"), 5);
    EXPECT_EQ(Use<WordHintAction>(Front, "WordRadar"), -1);  // not available in this mode

    EXPECT_EQ(Use<QuickWordV2Action>(Ladder, "QuickWordv2_Tier1"), -1);
    EXPECT_EQ(Use<QuickWordV2Action>(), 0);
    EXPECT_EQ(Use<QuickWordV2Action>(Ladder, "QuickWordv2_Tier1"), 4);
    EXPECT_EQ(Use<QuickWordV2Action>(Ladder, "QuickWordv2_Tier1"), -1);
    EXPECT_EQ(Use<QuickWordV2Action>(Ladder, "QuickWordv2_Tier2"), 8);
    while (Gems() >= 12) ASSERT_EQ(Use<QuickWordV2Action>(Ladder, "QuickWordv2_Tier3"), 12);
    EXPECT_EQ(Use<QuickWordV2Action>(Ladder, "QuickWordv2_Tier3"), -1);
}

TEST_F(ServerBoosts, SuggestWhichTilesToSwap) {
    auto advice = GetParcelOrFail<SwapTilesV2DataParcel>(game->Data)->UserContexts.At(userId);
    auto& rack = PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game->Data), userId)->Rack;
    std::string advised;
    for (auto& tile : advice->RecommendedTiles) {
        advised += tile->ToTile()->IsBlank ? " " : std::string(1, char('a' + tile->Flags - 1));
    }

    EXPECT_FALSE(advised.empty());
    for (char letter : advised) {
        EXPECT_NE(letter, ' ') << advised;  // a blank is too good to be swapped
        EXPECT_GT(std::ranges::count(rack, Text(std::string(1, letter))), 0) << advised;
    }
    EXPECT_TRUE(advice->Message.View().starts_with("SWAP_ADVICE"));
}

TEST_F(ServerBoosts, TheWheelDoesNotWasteABlankOnFewPoints) {
    SetUpRules("content/rules");
    const std::vector<Text> letters{"c", "a", "t", "u", "v", "v"};
    auto& rack = PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game->Data), userId)->Rack;
    rack = letters;
    rack.push_back(Tile::BLANK_LETTER);
    Lexaro::Server::PrepareBoosts(*game);

    for (auto& word : GetParcelOrFail<QuickWordV2DataParcel>(game->Data)->SortedWordMoves) {
        auto left = letters;
        for (char letter : word->Word.View()) {
            EXPECT_GT(std::erase(left, Text(std::string(1, letter))), 0u) << word->Word;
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
    const float best = GetParcelOrFail<WordSpyDataParcel>(game->Data)->HighScoringWordMoves.at(0)->Score;
    EXPECT_EQ(words.back()->Score, best);
    // Even the worst word is worth its price.
    for (auto& [score, weight] : wheel->Wheels[0]->Data) EXPECT_GE(score, 0.7f * best);

    Use<QuickWordV2Action>();
    ++wheel->UsesCounter;
    EXPECT_TRUE(Equal(wheel, GetParcelOrFail<QuickWordV2DataParcel>(game->Data)));
}

TEST_F(ServerBoosts, SellASecondRackBeforeTheFirstTurnOfARush) {
    client.ReachLevel(12);
    LexaroGameCreateRequest entry;
    entry.GameMode = Lexaro::GameMode::SIT_N_GO;
    entry.SitAndGoTierId = 3;
    game = client.Post<GameDetailDto>("hxgame", entry);
    ASSERT_TRUE(game);
    auto rack = [&] { return PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game->Data), userId)->Rack; };
    auto swap = [&](bool isPreGame, const Text& storefront, const Text& listing) {
        auto use = Make<SwapTilesBoostAction>();
        use->Id = Guid::New().ToString();
        use->UserId = userId;
        use->IsFullRackSwap = true;
        use->IsPreGame = isPreGame;
        use->BoostStorefrontContext = storefront;
        use->BoostListing = listing;
        ProcessEventsRequest request;
        request.Actions = {use};
        const int before = Gems();
        auto answer = client.Post<GameDetailDto>(Concat("hxgame/", game->GameId), request);
        if (answer) game = answer;
        return answer ? before - Gems() : -1;
    };

    const auto first = rack();
    constexpr const char* Store = "PreGameBoosts_LEXARO_SIT_N_GO";
    constexpr const char* Listing = "RushSecondRack";
    EXPECT_EQ(swap(true, "", ""), -1);           // never free
    EXPECT_EQ(swap(false, Store, Listing), -1);  // this price is only for swaps before the first turn
    EXPECT_EQ(rack(), first);

    EXPECT_EQ(swap(true, Store, Listing), 3);
    EXPECT_NE(rack(), first);
    EXPECT_EQ(rack().size(), 7u);
    EXPECT_EQ(swap(true, Store, Listing), -1);  // only one is sold
}
