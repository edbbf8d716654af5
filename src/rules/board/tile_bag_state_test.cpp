#include "rules/board/api/records/tile_bag_state.h"

#include <gtest/gtest.h>

#include "platform/foundation/random.h"
#include "rules/board/api/common_exception.h"

using namespace Lexaro;

namespace {

// Returns the given numbers and then always `fallback`. Counts how many numbers have been drawn.
struct Numbers : IRandom {
    explicit Numbers(std::vector<int> list, int otherwise = 0)
        : list(std::move(list)), otherwise(otherwise) {}
    double NextDouble() override { return 0; }
    int Next() override { return Next(0, 0); }
    int Next(int max) override { return Next(0, max); }
    int Next(int, int) override {
        const size_t index = drawn++;
        return index < list.size() ? list[index] : otherwise;
    }
    void NextBytes(std::span<uint8_t>) override {}

    std::vector<int> list;
    int otherwise;
    int drawn = 0;
};

// `tiles` has pairs of a letter id and the number of such tiles.
TileBagState Bag(Bytes tiles) {
    TileBagState bag;
    bag.Locale = "en-us";
    bag.SetAvailableTiles(std::move(tiles));
    return bag;
}

std::string TileLetters(const std::vector<LocaleLetter>& letters) {
    std::string all;
    for (auto& letter : letters) all += letter.Letter.Str();
    return all;
}

std::vector<LocaleLetter> TileLetters(std::string_view letters) {
    std::vector<LocaleLetter> list;
    for (char c : letters) list.push_back({GameLocale::English_US, std::string(1, c)});
    return list;
}

}

TEST(TileBag, ARandomNumberAlwaysDrawsTheSameLetter) {
    const Bytes full{1, 2, 2, 0, 0, 1, 3, 1};  // two "a", no "b", a blank and a "c"
    Numbers two({2});
    Numbers three({3});
    auto bag = Bag(full);
    EXPECT_EQ(bag.TryPullLetter(two)->Letter, " ");
    bag = Bag(full);
    EXPECT_EQ(bag.TryPullLetter(three)->Letter, "c");
    EXPECT_EQ(bag.AvailableTiles(), (Bytes{1, 2, 2, 0, 0, 1, 3, 0}));
    EXPECT_EQ(TileLetters(bag.Enumerate()), "aa ");

    bag.ReturnLetter({GameLocale::English_US, "z"});  // a new letter comes last
    EXPECT_EQ(bag.AvailableTiles(), (Bytes{1, 2, 2, 0, 0, 1, 3, 0, 26, 1}));
    EXPECT_EQ(bag.TryPullSpecificLetter("b"), std::nullopt);
    EXPECT_EQ(bag.TryPullSpecificLetter("z")->Letter, "z");
    EXPECT_EQ(bag.TilesLeft(), 3);

    Numbers none({});
    EXPECT_EQ(Bag({}).TryPullLetter(none), std::nullopt);
    EXPECT_EQ(none.drawn, 0);
}

TEST(TileBag, ExchangesDrawBeforeReturningTheOldTiles) {
    Numbers first({});
    auto bag = Bag({5, 6});
    EXPECT_FALSE(bag.TryExchangeTiles(TileLetters("q"), first));
    EXPECT_EQ(first.drawn, 0);

    bag = Bag({5, 7});
    EXPECT_EQ(TileLetters(*bag.TryExchangeTiles(TileLetters("qqe"), first)), "eee");
    EXPECT_EQ(bag.AvailableTiles(), (Bytes{5, 5, 17, 2}));
}

TEST(TileBag, UniqueDrawsAvoidTheOldLetters) {
    Numbers numbers({0, 1, 9});
    auto bag = Bag({5, 8, 1, 4});  // eight "e" and four "a"
    // The first new letter must not be an "e", which takes three draws. The second one may be any letter.
    EXPECT_EQ(TileLetters(*bag.TryExchangeTiles(TileLetters("ee"), numbers, 1)), "ae");
    EXPECT_EQ(numbers.drawn, 4);

    Numbers stubborn({});
    bag = Bag({5, 8, 1, 4});
    EXPECT_EQ(bag.TryPullUniqueLetter(TileLetters("e"), stubborn)->Letter, "e");
    EXPECT_EQ(stubborn.drawn, 51);  // the first draw and 50 retries
    EXPECT_EQ(bag.TilesLeft(), 11);

    // Only four tiles have other letters, fewer than the five letters to avoid, so the first draw counts.
    Numbers few({});
    EXPECT_EQ(bag.TryPullUniqueLetter(TileLetters("eeeee"), few)->Letter, "e");
    EXPECT_EQ(few.drawn, 1);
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
