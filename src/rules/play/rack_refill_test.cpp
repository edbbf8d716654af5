/*
 * Checks refills against small bags with known contents. GameWith builds a match, Refill computes
 * the constraints and deals the tiles, and the tests then inspect the racks and the bag. Fixed
 * seeds make the random draws repeatable. The last two tests cover bags that are full again after
 * each draw.
 */
#include "rules/play/rack_refill.h"

#include <gtest/gtest.h>

#include "platform/foundation/random.h"
#include "rules/board/api/records/board.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/auto_refill_bag.h"

using namespace Lexaro;

namespace {

// `bag` has pairs of a letter id and the number of such tiles.
ClassicLexaroDataParcel GameWith(std::vector<std::vector<Text>> racks, Bytes bag) {
    ClassicLexaroDataParcel game;
    game.TileBag = Make<TileBagState>();
    game.TileBag->Locale = "en-us";
    game.TileBag->SetAvailableTiles(std::move(bag));
    for (auto& rack : racks) {
        auto player = Make<LexaroPlayerStateDataParcel>();
        player->UserId = 10 + int(game.Players.size());
        player->Rack = rack;
        game.Players.push_back(player);
    }
    return game;
}
LexaroPlayerStateDataParcel& Player(ClassicLexaroDataParcel& game, int seat) {
    return *game.Players[seat].As<LexaroPlayerStateDataParcel>();
}

// The constraints are an argument of the call, so they are computed, and take their random
// numbers, before the first tile is drawn.
auto Refill(ClassicLexaroDataParcel& game, IRandom& random, std::optional<Lexaro::GameMode> mode = {}) {
    return CommonRackRefill(
        game, mode, random, GetRackConstraints(game, GameLocale::English_US, mode, random, /*inTurn=*/false));
}

}

TEST(RackRefill, FillsRacksInTheOrderOfSeats) {
    auto game = GameWith({std::vector<Text>(7, "x"), std::vector<Text>(4, "x"), {}, {}}, {1, 10, 2, 2, 5, 8});
    Player(game, 3).Status = LexaroPlayerStatus::Left;
    PseudoRandom random(42);

    auto drawn = Refill(game, random);
    // The player who has left has no entry, while the full rack has an empty one. The others draw
    // 3 + 7 = 10 of the 20 tiles, and `Stage` is expected to match the number of draws.
    EXPECT_EQ(drawn.size(), 3u);
    EXPECT_EQ(drawn[0].size(), 0u);
    EXPECT_EQ(drawn[1].size(), 3u);
    EXPECT_EQ(drawn[2].size(), 7u);
    EXPECT_EQ(random.Stage, 10);
    EXPECT_EQ(game.TileBag->TilesLeft(), 10);

    // With only two tiles for two empty racks, the first seat takes both and nothing is left for
    // the second.
    auto endgame = GameWith({{}, {}}, {1, 2});
    drawn = Refill(endgame, random);
    EXPECT_EQ(drawn[0].size(), 2u);
    EXPECT_EQ(drawn[1].size(), 0u);
}

TEST(RackRefill, CanGuaranteeVowelsAndConsonants) {
    // The bag has mostly consonants and blanks, so without the rig the racks would hardly have two vowels.
    auto game = GameWith({{}, {}}, {1, 3, 5, 2, 2, 15, 3, 15, 4, 15, 0, 15});
    game.RiggedRack = Make<RiggedRackConfig>();
    game.RiggedRack->Turns = 1;
    game.RiggedRack->Vowels = 2;
    game.RiggedRack->Consonants = 3;
    auto isVowel = [](auto& letter) { return CharacterMappings::IsVowel(GameLocale::English_US, letter); };

    PseudoRandom random(7);
    Refill(game, random);
    for (int seat : {0, 1}) {
        auto& rack = Player(game, seat).Rack;
        EXPECT_EQ(rack.size(), 7u);
        EXPECT_EQ(std::ranges::count(rack, Text(" ")), 0);
        // This is a lower bound because the two places of each rack that the rig leaves open may
        // get vowels too.
        EXPECT_GE(std::ranges::count_if(rack, isVowel), 2);
    }

    game.Actions.push_back(Make<PassTurnAction>());  // the rig applies only to the first turn
    // One turn has been played, and 1 < 1 is false, so the constraints must come back empty.
    auto constraints = GetRackConstraints(game, GameLocale::English_US, {}, random, /*inTurn=*/false);
    EXPECT_TRUE(constraints.RequiredLetters.empty());
}

TEST(RackRefill, LimitsRepeatedLetters) {
    auto game = GameWith({{}}, {5, 30, 2, 1});
    game.RiggedRack = Make<RiggedRackConfig>();
    game.RiggedRack->Turns = 1;
    game.RiggedRack->MaxRepeatLetters = 2;

    PseudoRandom random(3);
    Refill(game, random);
    // Once the rack has two "e", further ones are put back until the tries run out. Only the
    // single other tile can still be added, so the rack ends with three tiles at most. That is why
    // the next check uses the rack's real size instead of seven.
    EXPECT_EQ(std::ranges::count(Player(game, 0).Rack, Text("e")), 2);
    EXPECT_EQ(game.TileBag->TilesLeft(), 31 - int(Player(game, 0).Rack.size()));
}

TEST(RackRefill, DealsTheChosenLettersFirst) {
    auto game = GameWith({{}, {}}, {1, 20, 17, 2, 26, 2});
    game.RiggedRack = Make<RiggedRackConfig>();
    game.RiggedRack->Turns = 1;
    game.RiggedRack->ExplicitPlayerRigs.Set(0, {"q", "z"});
    game.RiggedRack->ExplicitPlayerRigs.Set(1, {"z", "q", "b"});  // the bag has no "b"
    EXPECT_EQ(game.RiggedRack->CombinedExplicitRig().size(), 14u);

    // The expectations for the second player depend on the seed: the first player's five free
    // tiles are random and could include the other "q" or "z".
    PseudoRandom random(3);
    Refill(game, random);

    EXPECT_EQ(Player(game, 0).Rack[0], "q");
    EXPECT_EQ(Player(game, 1).Rack[0], "z");
    EXPECT_EQ(Player(game, 1).Rack[1], "q");
    EXPECT_EQ(Player(game, 1).Rack.size(), 7u);
}

TEST(RackRefill, ClearingKeepsBlanks) {
    auto game = GameWith({{"a", " ", "a", "b"}}, {});
    ClearRack(game, Player(game, 0), GameLocale::English_US);
    EXPECT_EQ(Player(game, 0).Rack, std::vector<Text>{" "});
    // The bag was empty before, so it now holds just the two "a" and the "b" from the rack.
    EXPECT_EQ(game.TileBag->AvailableTiles(), (Bytes{1, 2, 2, 1}));
}

TEST(AutoRefill, DrawsTheVowelsAndConsonantsThatARackLacks) {
    auto game = GameWith({}, {1, 2, 5, 2, 2, 9, 3, 9});
    RiggedRackConfig rig;
    rig.Vowels = 2;
    rig.Consonants = 3;
    PseudoRandom random(5);
    auto isVowel = [](auto& letter) {
        return CharacterMappings::IsVowel(GameLocale::English_US, letter.Letter);
    };

    // Each round draws 7 + 2 + 2 = 11 tiles. If they weren't replaced, the 22 tiles of the bag
    // would be gone after two rounds.
    for (int i = 0; i < 20; ++i) {
        // An empty rack gets seven letters.
        auto full = DrawFromRefillingBag(*game.TileBag, rig, 7, {}, random);
        ASSERT_EQ(full->size(), 7u);
        EXPECT_GE(std::ranges::count_if(*full, isVowel), 2);

        // A rack with four consonants gets only vowels.
        auto two = DrawFromRefillingBag(*game.TileBag, rig, 2, std::vector<Text>{"b", "c", "b", "c"}, random);
        EXPECT_EQ(std::ranges::count_if(*two, isVowel), 2);

        // An empty rack gets one vowel and one consonant.
        auto few = DrawFromRefillingBag(*game.TileBag, rig, 2, {}, random);
        EXPECT_EQ(std::ranges::count_if(*few, isVowel), 1);
    }

    EXPECT_EQ(game.TileBag->TilesLeft(), 22);
    EXPECT_FALSE(DrawFromRefillingBag(*GameWith({}, {1, 3}).TileBag, rig, 7, {}, random));
}

TEST(AutoRefill, EachDrawLeavesTheBagFull) {
    AutoRefillBag bag(*GameWith({}, {1, 2, 2, 1, 3, 1}).TileBag);  // two "a", a "b" and a "c"
    PseudoRandom random(5);
    for (int i = 0; i < 20; ++i) {
        const auto drawn = bag.DrawTiles(3, random);
        // Tiles aren't replaced within a single draw, so the only "b" can't appear twice.
        EXPECT_LE(std::ranges::count(drawn, Text("b"), &LocaleLetter::Letter), 1);
        EXPECT_TRUE(std::ranges::equal(drawn, std::span(bag.randomSortDrawTilebag).last(3)));
        EXPECT_EQ(bag.GetTilesLeft(), 4u);
        EXPECT_EQ(bag.GetLetterTilesLeft("a"), 2u);
    }
    // A draw can't give more than the whole bag, which has four tiles.
    EXPECT_EQ(bag.DrawTiles(9, random).size(), 4u);
}
