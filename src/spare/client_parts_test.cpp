// Tests of parts that the client's framework and the rules offer, and that the game doesn't use.
#include <gtest/gtest.h>

#include "base/files.h"
#include "engine/device.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/modes/set_up_rules.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/testing.h"
#include "spare/auth_mock_service.h"
#include "spare/available_words.h"
#include "spare/b_tree.h"
#include "spare/bot_identity.h"
#include "spare/clear_data.h"
#include "spare/letter_words.h"
#include "spare/list_queries.h"
#include "spare/local_bot.h"
#include "spare/observable_list_converter.h"
#include "spare/premium_rows.h"
#include "spare/simple_state_machine.h"

using namespace Lexaro;

// Binds a list of texts to a list of numbers and checks that additions, removals and clearing
// reach it without another call to Bind.
TEST(ObservableListConverter, FollowsItsSourceWithConvertedItems) {
    ObservableList<int> source(/*disableSorting=*/true, /*disableEquals=*/false, {1, 2, 3});
    ObservableList<Text> texts(true);
    ObservableListConverter::Bind<Text>(
        texts, source, [](int number) { return Text(Concat("n", number)); },
        [](int number) { return number != 2; });
    auto joinedTexts = [&] {
        std::string joined;
        for (auto text : texts) joined += text.Str() + " ";
        return joined;
    };
    EXPECT_EQ(joinedTexts(), "n1 n3 ");
    source.Add(4);
    // Removes the value 1, not the item at index 1. That would be the 2, and "n1" would stay.
    source.Remove(1);
    EXPECT_EQ(joinedTexts(), "n3 n4 ");
    source.Clear();
    EXPECT_EQ(joinedTexts(), "");
}

// Next and Back go round at the ends. A value that isn't in the list gives the first item in both
// directions, and an empty list gives back the value that was passed in.
TEST(ListQueries, FindNeighboursWithWrapAround) {
    ObservableList<int> list(/*disableSorting=*/false, /*disableEquals=*/false, {10, 20, 30});
    ObservableList<int> none;
    EXPECT_EQ(Next(list, 30), 10);
    EXPECT_EQ(Next(list, 0), 10);
    EXPECT_EQ(Back(list, 10), 30);
    EXPECT_EQ(Back(list, 0), 10);
    EXPECT_EQ(Back(none, 7), 7);
}

// Checks which state the machine shows during each kind of callback, because a handler may read
// State() instead of its arguments.
TEST(SimpleStateMachine, ReportsEachChangeOfState) {
    SimpleStateMachine<int> state(1);
    std::vector<int> change;  // the old state, the new one, and the state during the call
    auto connection =
        state.StateChanged.Connect([&](int from, int to) { change = {from, to, state.State()}; });
    // The machine is already in state 1, so nothing may be reported.
    state.ChangeState(1);
    EXPECT_TRUE(change.empty());

    std::string calls;
    // An exit callback still sees the old state, while an enter callback sees the new one.
    state.AddExitStateCallback(1, [&] { calls += Concat("left ", state.State(), ' '); });
    state.AddEnterStateCallback(3, [&] { calls += Concat("entered ", state.State()); });
    state.ChangeState(3);
    EXPECT_EQ(change, (std::vector{1, 3, 3}));
    EXPECT_EQ(calls, "left 1 entered 3");
}

// The results keep the order of the candidates, which is why "dog" comes before "cat" at first.
TEST(AvailableWords, ReplaceTheDictionaryOnceAssigned) {
    const DictionaryManager dictionary(EnglishWords({"cat", "dog"}));
    const std::vector<Text> candidates{"dog", "cat", "xyz"};
    AvailableWords words;
    EXPECT_EQ(words.ValidateWords(candidates, dictionary), (std::vector<Text>{"dog", "cat"}));
    words.AssignAvailableWords(std::vector<Text>{"cat"});
    // The assigned list replaces the dictionary and doesn't add to it: "dog" is still in the
    // dictionary but is now refused.
    EXPECT_EQ(words.ValidateWords(candidates, dictionary), std::vector<Text>{"cat"});
}

// Lets a bot play directly on a board state, first with a rack that allows a word and then with
// one that doesn't. The rules have to be set up before the layout and the dictionary are made.
TEST(LocalBot, PlaysWordsOrSwapsWithoutGameRules) {
    constexpr GameLocale English = GameLocale::English_US;
    SetUpRules("content/rules");
    auto layout = Make<BoardLayout>(TestLayout());
    layout->TileBagState = Make<TileBagState>();
    auto bag = layout->TileBagState;
    bag->Locale = "en-us";
    // Goes through the alphabet: 100 is 3 * 26 + 22, so a to v are added four times and w to z
    // three times.
    for (int i = 0; i < 100; ++i) bag->ReturnLetter({English, std::string(1, char('a' + i % 26))});
    auto state = Make<BoardState>(*layout);
    const auto words = DictionaryManager::ForLocale(English);
    const WinProb winProb("0 93 0.5\n");
    // A fixed seed makes the moves the same in each run.
    ThreadSafeRandom::Random() = GeneralRandom(1);
    AdjustableBot master(Difficulty::MASTER);
    // The bot gets its own copy of the bag, so what it draws isn't taken from the bag of the
    // layout.
    LocalBot bot(master, layout, state, DeepCopy(bag));

    auto rack = EnglishRack("aeinrst");
    EXPECT_EQ(bot.Play(rack, *words, winProb, 0), TurnActionType::PlaceWord);
    EXPECT_EQ(state->Tiles().size(), 7u);
    // Playing leaves the seven used places null and doesn't refill them. The swap further down
    // does fill its places again.
    EXPECT_EQ(std::ranges::count(rack, nullptr), 7);
    // The rack allows no word.
    rack = EnglishRack("ccccccc");
    EXPECT_EQ(bot.Play(rack, *words, winProb, 0), TurnActionType::SwapLetters);
    EXPECT_EQ(std::ranges::count(rack, nullptr), 0);
    EXPECT_TRUE(std::ranges::any_of(rack, [](auto& tile) { return tile->Content.Letter != "c"; }));

    // The rack has a t and an a but no x, so only two tiles come back for three letters. A missing
    // letter isn't an error.
    const auto selected = GetSelectedTiles(EnglishRack("stat "), English, "tax");
    ASSERT_EQ(selected.size(), 2u);
    selected[0]->BoardIndex = 16;
    selected[1]->BoardIndex = 17;
    // The offsets fit rows of 15 squares: 16 is 15 + 1, and 17 is 15 + 2.
    EXPECT_EQ((WordBuilder{selected}).GetOffsets(*layout), (std::vector{1, 2}));
}

// The scripted numbers ask for 2 premiums and then choose tile 1 both times. The second overwrites
// the first, so the row of 4 has one premium instead of two.
TEST(PremiumRows, ContainFewerPremiumsIfATileIsDrawnTwice) {
    ScriptedRandom random({2, 1, 1});
    const auto row = NextPremiums(4, 0, 3, random, [] { return PremiumTileType::DOUBLE_LETTER; });
    EXPECT_EQ(row.size(), 4u);
    EXPECT_EQ(std::ranges::count(row, PremiumTileType::DOUBLE_LETTER), 1) << "The same tile was drawn twice";
}

TEST(LetterWords, AreSplitIntoLettersAndTakenFromABag) {
    auto split = [](GameLocale locale, std::string_view word) {
        std::string letters;
        for (auto& letter : LocaleWord::FromString(locale, word).Letters) {
            letters += letter.Letter.Str() + " ";
        }
        return letters;
    };
    // The Spanish "ch" becomes two letters and not one tile.
    EXPECT_EQ(split(GameLocale::Spanish, "chico"), "c h i c o ");
    // Capital letters are refused rather than converted.
    EXPECT_THROW(split(GameLocale::English_US, "Cat"), InvalidArgument);

    auto bag = BagFromLetters(
        GameLocale::English_US, std::array<std::pair<std::string_view, int>, 2>{{{"a", 2}, {"t", 1}}});
    EXPECT_TRUE(TryRemoveLetters(bag, LocaleWord::FromString(GameLocale::English_US, "at").Letters));
    // Only an "a" is left in the bag. The "t" is missing, so the result is false, but the "a" is
    // taken all the same. A caller that needs all or nothing has to try it on a copy.
    EXPECT_FALSE(TryRemoveLetters(bag, LocaleWord::FromString(GameLocale::English_US, "ta").Letters));
    EXPECT_EQ(bag.TilesLeft(), 0);

    EXPECT_EQ(ToPremiumTileType("TW"), PremiumTileType::TRIPLE_WORD);
    // The case matters, and a text that isn't known gives NONE. A number without a minigame throws
    // instead.
    EXPECT_EQ(ToPremiumTileType("tw"), PremiumTileType::NONE);
    EXPECT_EQ(EventMinigameType(0x21), MinigameType::SCATTER);
    EXPECT_THROW(EventMinigameType(0x20), InvalidOperation);
}

// Runs the same random steps on the tree and on a std::set, and compares each result. The seed is
// fixed, so a failure can be repeated. Size 2 is the smallest that the tree accepts, and it splits
// nodes most often.
TEST(BTree, BehavesLikeASet) {
    PseudoRandom random(3);
    for (size_t size : {2, 3, 8}) {
        BTree<int> tree(size);
        std::set<int> set;
        for (int i = 0; i < 4000; ++i) {
            const int key = random.Next(200);
            // Alternates between growing and shrinking every 1000 steps. There are only 200 keys,
            // so the tree fills up, is nearly emptied, and then has to grow again from nodes that
            // have lost their keys.
            const bool isGrowing = i / 1000 % 2 == 0;
            // About nine in ten steps add a key while growing, and about one in ten while
            // shrinking.
            if ((random.Next(10) > 0) == isGrowing) {
                ASSERT_EQ(tree.TryAdd(key), set.insert(key).second);
            } else {
                ASSERT_EQ(tree.TryRemove(key), set.erase(key) == 1);
            }
        }
        // Asks for each possible key, so keys that should be gone are checked as well.
        for (int key = 0; key < 200; ++key) EXPECT_EQ(tree.Exists(key), set.contains(key));
    }
}

TEST(BotIdentity, IsReadFromItsName) {
    EXPECT_EQ(BotIdentityFactory::GetIdentidyFromString("ai-onlinenow"), BotIdentity::ONLINE_NOW);
    // The name differs only in its case, and that is enough to make it unknown.
    EXPECT_EQ(BotIdentityFactory::GetIdentidyFromString("AI"), BotIdentity::UNKNOWN);
    EXPECT_EQ(BotIdentityFactory::GetAllHiddenBotIdentityStringNames(), std::vector<Text>{"ai-hidden"});
    // Ten of the twelve names are visible. "ai-onlinenow" is neither among them nor in the hidden
    // list above.
    EXPECT_EQ(BotIdentityFactory::GetAllSurfaceBotIdentityStringNames().size(), 10u);
}

// Clears the real data folder of the test run and all preferences, so no other test may rely on
// data that it left there.
TEST(ClearData, KeepsOnlyThePlayersAccount) {
    const auto folder = Engine::Device::DataFolder() / "cleared";
    // The kept name is in lower case and in a subfolder, which shows that case is ignored and that
    // the search goes into folders.
    for (auto* name : {"kindrel.services.user", "games"}) WriteFile(folder / name, "known");
    PlayerPrefsProxy::PutInt("tips-seen", 1);
    ClearAllExceptUserData();
    EXPECT_TRUE(std::filesystem::exists(folder / "kindrel.services.user"));
    EXPECT_FALSE(std::filesystem::exists(folder / "games"));
    // A key that is gone reads as 0, which is why 1 was stored.
    EXPECT_EQ(PlayerPrefsProxy::GetInt("tips-seen"), 0);
    // The kept file would otherwise stay behind for the next run.
    std::filesystem::remove_all(folder);
}

TEST(AuthMockService, IsSignedInUnlessAnErrorIsForced) {
    AuthMockService accounts;
    // Both start with the opposite of the expected value, so the checks fail if a callback isn't
    // called.
    bool isReady = false, isAttached = true;
    accounts.Initialize([&] { isReady = true; });
    accounts.AttachFacebook("token", [&](bool success) { isAttached = success; });
    EXPECT_TRUE(isReady);
    EXPECT_FALSE(isAttached);
    EXPECT_TRUE(accounts.User->IsGuest);
    EXPECT_EQ(accounts.Status(), AuthStatus::COMPLETE);
    // Takes effect at the next call of Status(), without initialising the service again.
    accounts.ForceErrorAuthStatus = true;
    EXPECT_EQ(accounts.Status(), AuthStatus::ERROR);
}
