#include "rules/board/api/records/tile_bag_state.h"

#include <gtest/gtest.h>

#include "platform/foundation/random.h"
#include "rules/board/api/common_exception.h"

using namespace Lexaro;

namespace {

// Returns the given numbers and then always `fallback`. Counts how many numbers have been drawn.
struct GivenNumbers : IRandom {
    explicit GivenNumbers(std::vector<int> list, int fallback = 0)
        : list(std::move(list)), fallback(fallback) {}
    double NextDouble() override { return 0; }
    int Next() override { return Next(0, 0); }
    int Next(int max) override { return Next(0, max); }
    int Next(int, int) override {
        const size_t index = drawCount++;
        return index < list.size() ? list[index] : fallback;
    }
    void NextBytes(std::span<uint8_t>) override {}

    std::vector<int> list;
    int fallback;
    int drawCount = 0;
};

// `tiles` has pairs of a letter id and the number of such tiles.
TileBagState Bag(Bytes tiles) {
    TileBagState bag;
    bag.Locale = "en-us";
    bag.SetAvailableTiles(std::move(tiles));
    return bag;
}

std::string JoinLetters(const std::vector<LocaleLetter>& letters) {
    std::string all;
    for (auto& letter : letters) all += letter.Letter.Str();
    return all;
}

std::vector<LocaleLetter> SplitLetters(std::string_view letters) {
    std::vector<LocaleLetter> list;
    for (char c : letters) list.push_back({GameLocale::English_US, std::string(1, c)});
    return list;
}

}

TEST(TileBag, ARandomNumberAlwaysDrawsTheSameLetter) {
    const Bytes full{1, 2, 2, 0, 0, 1, 3, 1};  // two "a", no "b", a blank and a "c"
    GivenNumbers drawsTwo({2});
    GivenNumbers drawsThree({3});
    auto bag = Bag(full);
    EXPECT_EQ(bag.TryPullLetter(drawsTwo)->Letter, " ");
    bag = Bag(full);
    EXPECT_EQ(bag.TryPullLetter(drawsThree)->Letter, "c");
    EXPECT_EQ(bag.AvailableTiles(), (Bytes{1, 2, 2, 0, 0, 1, 3, 0}));
    EXPECT_EQ(JoinLetters(bag.Enumerate()), "aa ");

    bag.ReturnLetter({GameLocale::English_US, "z"});  // a new letter comes last
    EXPECT_EQ(bag.AvailableTiles(), (Bytes{1, 2, 2, 0, 0, 1, 3, 0, 26, 1}));
    EXPECT_EQ(bag.TryPullSpecificLetter("b"), std::nullopt);
    EXPECT_EQ(bag.TryPullSpecificLetter("z")->Letter, "z");
    EXPECT_EQ(bag.TilesLeft(), 3);

    GivenNumbers unusedRandom({});
    EXPECT_EQ(Bag({}).TryPullLetter(unusedRandom), std::nullopt);
    EXPECT_EQ(unusedRandom.drawCount, 0);
}

TEST(TileBag, ExchangesDrawBeforeReturningTheOldTiles) {
    GivenNumbers lowest({});
    auto bag = Bag({5, 6});
    EXPECT_FALSE(bag.TryExchangeTiles(SplitLetters("q"), lowest));
    EXPECT_EQ(lowest.drawCount, 0);

    bag = Bag({5, 7});
    EXPECT_EQ(JoinLetters(*bag.TryExchangeTiles(SplitLetters("qqe"), lowest)), "eee");
    EXPECT_EQ(bag.AvailableTiles(), (Bytes{5, 5, 17, 2}));
}

TEST(TileBag, UniqueDrawsAvoidTheOldLetters) {
    GivenNumbers numbers({0, 1, 9});
    auto bag = Bag({5, 8, 1, 4});  // eight "e" and four "a"
    // The first new letter must not be an "e", which takes three draws. The second one may be any letter.
    EXPECT_EQ(JoinLetters(*bag.TryExchangeTiles(SplitLetters("ee"), numbers, 1)), "ae");
    EXPECT_EQ(numbers.drawCount, 4);

    GivenNumbers lowest({});
    bag = Bag({5, 8, 1, 4});
    EXPECT_EQ(bag.TryPullUniqueLetter(SplitLetters("e"), lowest)->Letter, "e");
    EXPECT_EQ(lowest.drawCount, 51);  // the first draw and 50 retries
    EXPECT_EQ(bag.TilesLeft(), 11);

    // Only four tiles have other letters, fewer than the five letters to avoid, so the first draw counts.
    GivenNumbers oneDraw({});
    EXPECT_EQ(bag.TryPullUniqueLetter(SplitLetters("eeeee"), oneDraw)->Letter, "e");
    EXPECT_EQ(oneDraw.drawCount, 1);
}

TEST(TileBag, RefusesInvalidContents) {
    EXPECT_THROW(Bag({5}), InvalidDataSupplied);
    EXPECT_THROW(Bag({5, 1, 5, 1}), InvalidDataSupplied);
    EXPECT_THROW(Bag({27, 1}), InvalidDataSupplied);

    auto full = Bag({5, 255});
    EXPECT_THROW(full.ReturnLetter({GameLocale::English_US, "e"}), InvalidOperation);
    EXPECT_EQ(full.Count("e"), 255);
    EXPECT_THROW(full.ReturnLetter({GameLocale::Spanish, "ñ"}), InvalidArgument);
}
