// What the client's framework and the rules offer besides.
#include <gtest/gtest.h>

#include "base/files.h"
#include "engine/device.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/testing.h"
#include "rules/words/word_dictionary_factory.h"
#include "spare/available_words.h"
#include "spare/clear_data.h"
#include "spare/local_bot.h"
#include "spare/observable_list_converter.h"
#include "spare/premium_rows.h"

using namespace Lexaro;

TEST(ObservableListConverter, FollowsInAFormOfItsOwn) {
    ObservableList<int> source(true, false, {1, 2, 3});
    ObservableList<Text> texts(true);
    ObservableListConverter::Bind<Text>(texts, source, [](int number) { return Text(Concat("n", number)); }, [](int number) { return number != 2; });
    auto held = [&] {
        std::string all;
        for (auto text : texts) all += text.Str() + " ";
        return all;
    };
    EXPECT_EQ(held(), "n1 n3 ");
    source.Add(4);
    source.Remove(1);
    EXPECT_EQ(held(), "n3 n4 ");
    source.Clear();
    EXPECT_EQ(held(), "");
}

TEST(AvailableWords, TakeTheDictionarysPlace) {
    const DictionaryManager dictionary(EnglishWords({"cat", "dog"}));
    const std::vector<Text> asked{"dog", "cat", "xyz"};
    AvailableWords words;
    EXPECT_EQ(words.ValidateWords(asked, dictionary), (std::vector<Text>{"dog", "cat"}));
    words.AssignAvailableWords(std::vector<Text>{"cat"});
    EXPECT_EQ(words.ValidateWords(asked, dictionary), std::vector<Text>{"cat"});
}

TEST(LocalBot, PlaysWithoutRules) {
    constexpr GameLocale English = GameLocale::English_US;
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    auto layout = Make<BoardLayout>(TestLayout());
    auto bag = layout->TileBagState = Make<TileBagState>();
    bag->Locale = "en-us";
    for (int i = 0; i < 100; ++i) bag->ReturnLetter({English, std::string(1, char('a' + i % 26))});
    auto state = Make<BoardState>(*layout);
    const auto words = DictionaryManager::ForLocale(English);
    const WinProb winProb("0 93 0.5\n");
    ThreadSafeRandom::Random() = GeneralRandom(1);
    AdjustableBot master(Difficulty::MASTER);
    LocalBot bot(master, layout, state, DeepCopy(bag));

    auto rack = EnglishRack("aeinrst");
    EXPECT_EQ(bot.Play(rack, *words, winProb, 0), TurnActionType::PlaceWord);
    EXPECT_EQ(state->Tiles().size(), 7u);
    EXPECT_EQ(std::ranges::count(rack, nullptr), 7);
    rack = EnglishRack("ccccccc");
    EXPECT_EQ(bot.Play(rack, *words, winProb, 0), TurnActionType::SwapLetters);
    EXPECT_EQ(std::ranges::count(rack, nullptr), 0);
    EXPECT_TRUE(std::ranges::any_of(rack, [](auto& tile) { return tile->Content.Letter != "c"; }));

    const auto selected = GetSelectedTiles(EnglishRack("stat "), English, "tax");
    ASSERT_EQ(selected.size(), 2u);
    selected[0]->BoardIndex = 16, selected[1]->BoardIndex = 17;
    EXPECT_EQ((WordBuilder{selected}).GetOffsets(*layout), (std::vector{1, 2}));
}

TEST(PremiumRows, HaveAsManyAsWereDrawn) {
    ScriptedRandom random({2, 1, 1});
    const auto row = NextPremiums(4, 0, 3, random, [] { return PremiumTileType::DOUBLE_LETTER; });
    EXPECT_EQ(row.size(), 4u);
    EXPECT_EQ(std::ranges::count(row, PremiumTileType::DOUBLE_LETTER), 1);  // twice the same tile
}

TEST(ClearData, LeavesWhatThePlatformKeeps) {
    const auto folder = Engine::Device::DataFolder() / "cleared";
    for (auto name : {"kindrel.services.user", "other"}) WriteFile(folder / name, AsBytes("x"));
    ClearAllExceptUserData();
    EXPECT_TRUE(ReadFile(folder / "kindrel.services.user"));
    EXPECT_FALSE(ReadFile(folder / "other"));
    EXPECT_TRUE(std::filesystem::exists(folder));
}
