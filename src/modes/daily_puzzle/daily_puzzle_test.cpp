// Plays the daily puzzle like a player: in the whole client, with the pointer, against a real game server.
#include <gmock/gmock.h>

#include "app/startup/quick_typist.h"
#include "app/popups/api/app_state_popups.h"
#include "app/startup/testing.h"
#include "base/unicode.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/challenges/challenges_service.h"
#include "modes/api/streamline_service.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"
#include "modes/daily_puzzle/popups.h"
#include "modes/daily_puzzle/progress_views.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/triggers/api/rule_data_service.h"
#include "rules/words/anagram_finder.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using testing::HasSubstr;

namespace {

struct DailyPuzzle : testing::Test, RunningGame {
    Service<IPopupsService> popups;
    Service<ILexaroProfileService> profile;

    void TearDown() override {
        Quit();
        GameConsole::Disable();
    }

    // Starts the client at this time of the server, and waits until the day's puzzle can be played.
    void StartAt(const char* time) {
        Quit();
        auto serverIsUp =
            DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([time](auto& change) {
                if (change.State == StartupState::INIT_KD_EXIT) ControlServer(Concat("clock=", time));
            });
        Start();
        WaitUntil([] { return TheDailyPuzzle()->IsReadyAndEnabled(); });
    }
    static void OpenPuzzle() { TheDailyPuzzle()->GoToGame(DailyPuzzleCreationFunnel::EventsLobby); }
    void AwaitWheel(Where where = Where::current()) {
        AwaitPopup("DailyPuzzlePopupContent", where);
        Wait(0.7);
    }
    // For the first visit on a day, which begins with an introduction.
    void OpenWithIntro() {
        OpenPuzzle();
        AcceptIntro();
    }
    void AcceptIntro() {
        AwaitPopup("Intro");
        Tap("Accept");
        AwaitWheel();
    }
    // For the first visit of a player with several languages. Returns before the player accepts the choice.
    void ChooseSpanish() {
        profile->SetLanguages(
            GameLocale::English_US, {GameLocale::English_US, GameLocale::Spanish, GameLocale::Turkish});
        // In a wide window, the player sees the puzzle's card without scrolling.
        Display::OpenHidden(1600, 900);
        Tap("PuzzleCard");
        AwaitPopup("Language");
        Tap("Spanish");
    }
    void LetPuzzleExpire() {
        bool hasExpired = false;
        const Connection expiry = DomainEvents::RegisterDomainEventHandler<DailyPuzzleExpiredEvent>(
            [&](auto&) { hasExpired = true; });
        ASSERT_TRUE(GameConsole::Parse("daily-puzzle-set-expire-time 0"));
        WaitUntil([&] { return hasExpired; });
    }

    // ---- The pointer ----
    static Vec2 PositionOf(int tile) { return Hand::Middle(Hand::Find(Concat("Tile", tile))); }
    void Point(Input::Event::Kind kind, Vec2 at) {
        Input::Post({kind, Input::Mouse, at});
        Frame();
    }
    // Draws from tile to tile, one tile per frame, and doesn't release the pointer.
    void Draw(const std::vector<int>& tiles) {
        Point(Input::Event::Move, PositionOf(tiles[0]));
        Point(Input::Event::Down, PositionOf(tiles[0]));
        for (int tile : tiles) Point(Input::Event::Move, PositionOf(tile));
    }
    void DrawWord(std::string_view word) {
        auto tiles = SpellOnWheel(*TheDailyPuzzle()->DayData()->TilesCollection, word);
        Draw(tiles);
        Point(Input::Event::Up, PositionOf(tiles.back()));
    }

    // ---- The day ----
    static const DailyPuzzleProgress& Progress() { return TheDailyPuzzle()->Progress(); }
    // Writes out letters that are a single tile, such as the Spanish RR.
    static std::string WriteOut(std::u16string_view word) {
        return CharacterMappings::ConvertAllToMultiCharacters(
            TheDailyPuzzle()->CurrentLanguage, FromUtf16(word));
    }
    // One of the longest words that the player hasn't found yet.
    static std::string MissingWord() { return WriteOut(Progress().RemainingWords.rbegin()->second[0]); }
    // The words that can be spelled on the wheel, but that the puzzle doesn't require.
    static std::vector<Text> BonusWords() {
        std::string letters;
        for (auto& tile : TheDailyPuzzle()->Tiles) letters += tile->Letter.View();
        std::vector<Text> words;
        for (auto& [length, found] :
            FindAnagrams(*DictionaryManager::ForLocale(GameLocale::English_US)->Dawg(),
                {GameLocale::English_US, letters})) {
            for (auto& word : found) {
                if (length > 2 && !Progress().IsRequiredWord(word.Word)) words.push_back(word.Word);
            }
        }
        return words;
    }
    static std::string UpperCaseLetter(int tile) {
        return TheDailyPuzzle()->Tiles[size_t(tile)]->UpperCaseLetter.Str();
    }
    int CountGemsOnServer() {
        profile->RefreshInventory();
        Wait(1);
        return profile->GetInventory("Gems");
    }

    // ---- Requests past the client's services. These return the server's error, or null ----
    Ref<Error> SendAndGetError(const Text& route, Ref<Record> request) {
        Ref<Response> response;
        Service<INetworkRequestService>()->SendNetworkRequest(
            TypedRequest<void>{NetworkRequestConfig::Post(route, request)},
            [&](const Ref<Response>& answer) { response = answer; });
        WaitUntil([&] { return response != nullptr; });
        return response->Error;
    }
    Ref<Error> PostAndGetError(Ref<ActionBase> action) {  // for a turn in the puzzle
        action->UserId = profile->Self()->UserId;
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions = {action};
        return SendAndGetError(Concat("hxgame/", TheDailyPuzzle()->DayData()->GameId()), turn);
    }
};

}

TEST(DailyPuzzleMeter, MilestonesAreEquallySpaced) {
    const std::vector milestones{100, 250, 450};
    for (auto [score, stages] : {std::pair(0, 0.f), {100, 1}, {300, 2.25f}, {999, 3}}) {
        EXPECT_EQ(DailyPuzzleScoreMeterVM::StagesReached(score, milestones), stages);
    }
}

TEST(DailyPuzzleCell, ReportsWhenItsHintIsFound) {
    auto cell = Make<DailyPuzzleWordRowCellModel>();
    cell->SetHint("A", /*score=*/1);
    int changes = 0;
    const Connection changed = cell->OnChange([&] { ++changes; });

    cell->SetHint("A", /*score=*/1, /*isFound=*/true);

    EXPECT_EQ(changes, 1);
}

TEST(DailyPuzzleRows, ShowThePremiumTileWithoutAHint) {
    DailyPuzzleDataParcel puzzle;
    puzzle.RequiredWords = {"tea", "hat", "east", "haste"};
    auto boosts = Make<DailyPuzzleBoostsDataParcel>();
    boosts->BoostsData = Make<BoostsDataParcel>();
    DailyPuzzleProgress progress(puzzle, boosts, GameLocale::English_US, /*randomSeed=*/1);
    progress.CurrentPremiumTileData.WordLength = 5;
    progress.CurrentPremiumTileData.TileIndex = 2;
    progress.CurrentPremiumTileData.Type = PremiumTileType::DOUBLE_WORD;

    const auto rows = MakeWordRows(progress, GameLocale::English_US);
    ASSERT_EQ(rows.size(), 3u);
    for (auto& row : rows) {
        for (int i = 0; i < row->NumCells(); ++i) {
            const bool isPremium = row->NumCells() == 5 && i == 2;
            EXPECT_EQ(row->Cells[size_t(i)]->TileType == PremiumTileType::DOUBLE_WORD, isPremium)
                << row->NumCells() << ' ' << i;
        }
    }
}

TEST_F(DailyPuzzle, ThePointerSelectsAndReleasesTiles) {
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();

    // Drawing back along the line takes letters away. Drawing over another selected tile does nothing.
    Draw({0, 1, 2, 0});
    EXPECT_EQ(TextOf("WordPlate/Word"), UpperCaseLetter(0) + UpperCaseLetter(1) + UpperCaseLetter(2));
    Point(Input::Event::Move, PositionOf(2));
    Point(Input::Event::Move, PositionOf(1));
    Point(Input::Event::Move, PositionOf(0));
    EXPECT_EQ(TextOf("WordPlate/Word"), UpperCaseLetter(0));
    Point(Input::Event::Move, PositionOf(1));
    Point(Input::Event::Up, PositionOf(1));
    EXPECT_EQ(TextOf("Remark"), "At least 3 letters");

    // The player presses the pointer beside the tiles, so the tiles that it is drawn over aren't selected.
    Point(Input::Event::Down, Hand::Middle(Hand::Find("Wheel")));
    Point(Input::Event::Move, PositionOf(3));
    EXPECT_FALSE(TheDailyPuzzle()->Tiles[3]->IsSelected());
    Point(Input::Event::Up, PositionOf(3));

    auto tilePositions = [] {
        return std::array{
            PositionOf(0), PositionOf(1), PositionOf(2), PositionOf(3), PositionOf(4), PositionOf(5)};
    };
    const auto positionsBefore = tilePositions();
    Tap("Shuffle");
    Wait(0.5);
    EXPECT_NE(tilePositions(), positionsBefore);
}

TEST_F(DailyPuzzle, HintsCostGemsUntilBonusWordsEarnAFreeOne) {
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();

    // Hints show the most valuable word, letter by letter. A double click uses only one hint.
    const int gems = profile->GetInventory("Gems");
    for (int hint = 0; hint < 2; ++hint) {
        Tap("HintButton/Face");
        Hand::Tap("HintButton/Face");
        Wait(0.6);
    }
    EXPECT_THAT(TextOf("Row0/Cells"), HasSubstr(ToUpper(MissingWord().substr(1, 1))));
    EXPECT_EQ(TextOf("Gems/Amount"), Concat(gems - 2));
    EXPECT_EQ(CountGemsOnServer(), gems - 2);

    // The remark about a bonus word stays until the player forms another word.
    for (auto& word : BonusWords()) {
        if (!Progress().Hints.HasFreebieHint()) DrawWord(word);
    }
    Wait(4);
    EXPECT_THAT(TextOf("Remark"), testing::StartsWith("Bonus word!"));
    ASSERT_TRUE(IsShown("Price/Free"));
    Tap("HintButton/Face");
    EXPECT_EQ(CountGemsOnServer(), gems - 2);

    DrawWord(BonusWords()[0]);
    EXPECT_EQ(TextOf("Remark"), "Bonus word, already found");
}

TEST_F(DailyPuzzle, FoundWordsAreListedAndKeptAfterARestart) {
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();

    // The word list can be opened while the tiles of a found word are still flying to their row.
    const std::string longest = MissingWord();
    DrawWord(longest);
    Tap("BonusWords");
    AwaitPopup("Ledger");
    Tap("RequiredTab");
    Wait(0.2);
    EXPECT_THAT(TextOf("Required"), HasSubstr(ToUpper(longest)));
    EXPECT_THAT(TextOf("Required"), testing::Not(HasSubstr("| " + ToUpper(MissingWord()) + " |")));
    Tap("Close");
    AwaitWheel();

    // The row is complete, so its cells go on showing the word that was found last.
    EXPECT_EQ(TextOf("Row0/Counter"), "1/1");
    for (char letter : longest) EXPECT_THAT(TextOf("Row0/Cells"), HasSubstr(ToUpper(std::string(1, letter))));
    EXPECT_EQ(TextOf("Meter/Score"), Concat(Progress().TotalScore));
    DrawWord(longest);
    EXPECT_EQ(TextOf("Remark"), "Already found");

    // The row lists the found word, although its cells are empty again for the next one.
    const std::string shortest = FromUtf16(Progress().RemainingWords.begin()->second.at(0));
    DrawWord(shortest);
    Wait(2);
    EXPECT_EQ(TextOf("Meter/Score"), Concat(Progress().TotalScore));
    EXPECT_THAT(TextOf("Rows"), HasSubstr(ToUpper(shortest)));

    const int score = Progress().TotalScore;
    StartAt("2031-03-10T12:00:00Z");
    OpenPuzzle();
    AwaitWheel();
    EXPECT_EQ(TextOf("Meter/Score"), Concat(score));
}

TEST_F(DailyPuzzle, PopupsOverThePuzzleLeadBackToIt) {
    StartAt("2031-03-10T09:00:00Z");
    OpenPuzzle();
    AwaitPopup("Intro");
    EXPECT_THAT(TextOf("Today"), HasSubstr("March 10"));
    Tap("Accept");
    AwaitWheel();

    Tap("HowToPlay");
    AwaitPopup("HowToPlay");
    Tap("Accept");
    AwaitWheel();

    // The player has opened this popup without needing gems, so the title doesn't say that any are missing.
    Tap("Header/Gems");
    AwaitPopup("Upsell");
    Wait(1);
    EXPECT_THAT(TextOf("GemsUpsellPopupContentPopup"), testing::StartsWith("Get Gems!"));
    Hand::Press(Key::Back);
    AwaitWheel();
}

TEST_F(DailyPuzzle, ASolvedPuzzleIsCelebratedAndCounted) {
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();
    // The player ends the program after the first piece, and solves the rest later.
    while (TheDailyPuzzle()->CalendarData->State->MonthlyPieces == 0) DrawWord(MissingWord());
    Wait(2);
    StartAt("2031-03-10T12:00:00Z");
    OpenPuzzle();
    AwaitWheel();
    while (!TheDailyPuzzle()->IsDayCompleted()) DrawWord(MissingWord());

    // The Back key does nothing while the solved puzzle is being celebrated. Afterwards the puzzle stays
    // open, so that the player can read the words.
    Hand::Press(Key::Back);
    Wait(2);
    EXPECT_EQ(popups->CurrentPopupName(), "DailyPuzzlePopupContent");
    Wait(4);
    EXPECT_EQ(popups->CurrentPopupName(), "DailyPuzzlePopupContent");
    EXPECT_FALSE(IsShown("HintButton"));
    EXPECT_FALSE(IsShown("Remark"));  // replaced by the button GoOn
    Tap("Words");
    AwaitPopup("Ledger");
    Hand::Press(Key::Back);
    AwaitWheel();
    EXPECT_FALSE(IsShown("Party")) << "The confetti falls only once";

    // PuzzleComplete closes by itself. The other popups wait for the player.
    Tap("GoOn");
    AwaitPopup("PuzzleComplete");
    AwaitPopup("Mascot");
    EXPECT_THAT(TextOf("Message"), testing::HasSubstr("your 1st daily chest pays twice"));
    Tap("Accept");
    AwaitPopup("Calendar");
    EXPECT_EQ(TextOf("Collected"), "4 this month");
    EXPECT_EQ(TextOf("Reward6/Quantity"), "1,000");

    // The server has counted the puzzle in the player's statistics.
    Ref<ProfileDTO> own;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetProfile(profile->Self()->UserId), [&](auto answer) { own = answer->Data->Profile; });
    WaitUntil([&] { return own != nullptr; });
    for (auto [counter, count] : {std::pair("Wins", 1), {"WinStreak", 1}, {"TotalStarsEarned", 4}}) {
        EXPECT_EQ(own->Stats->UserStats.Get(Concat(counter, ".ANAGRAM.DAILY_PUZZLE")), count) << counter;
    }
}

TEST_F(DailyPuzzle, ACalendarRewardIsPaidOnce) {
    GameConsole::Enable();
    StartAt("2031-03-10T09:00:00Z");
    AwaitNode("PuzzleCard");
    OpenWithIntro();
    GameConsole::Parse("daily-puzzle-auto-complete");
    Tap("GoOn");
    AwaitPopup("Mascot");
    Tap("Accept");
    AwaitPopup("Calendar");

    // The player has enough pieces for the first reward, but not for the second.
    const int coins = profile->GetInventory("Coins");
    Tap("Reward1");
    Hand::Press(Key::Enter);
    WaitUntil([] { return TheDailyPuzzle()->CalendarData->Rewards[0]->IsClaimed; });
    Tap("Summary/Done");
    AwaitPopup("Calendar");
    EXPECT_EQ(profile->GetInventory("Coins"), coins + 100);

    // After a restart, the reward stays claimed, and the celebration isn't repeated.
    StartAt("2031-03-10T15:00:00Z");
    Value isSolved;
    WaitUntil([&] {
        isSolved = Service<IRuleDataService>()->GetUserAttribute(0, "DailyPuzzleSolved");
        return !isSolved.None();
    });
    // The attribute has no value until the puzzle is loaded. It is never false first.
    EXPECT_EQ(isSolved, Value(true));
    profile->RefreshInventory();
    Wait(1);
    EXPECT_EQ(profile->GetInventory("Coins"), coins + 100);
    EXPECT_FALSE(IsShown("PuzzleCard"));
    OpenPuzzle();
    AwaitPopup("Calendar");
    EXPECT_EQ(TheDailyPuzzle()->GetCalendarRewardsPendingToClaim(), 0);

    // While the server is being asked for the calendar, the cached one can still be used.
    DailyPuzzleCalendarProvider calendars;
    bool isCached = false;
    calendars.GetCalendarFromServer([](auto&, auto, bool) {});
    EXPECT_TRUE(calendars.LoadCachedCalendar([&](auto&, auto, bool fromCache) { isCached = fromCache; }));
    EXPECT_TRUE(isCached);

    // The server has already paid this reward, but the client doesn't know: as if the player had claimed it
    // on another device.
    const auto claimed = TheDailyPuzzle()->CalendarData->Rewards[0];
    claimed->IsClaimed = false;
    TheDailyPuzzle()->ClaimCalendarReward(claimed);
    WaitUntil([&] { return claimed->IsClaimed; });
    Wait(1);
    AwaitPopup("Calendar");
    EXPECT_EQ(TheDailyPuzzle()->GetCalendarRewardsPendingToClaim(), 0);
}

TEST_F(DailyPuzzle, TheFirstVisitOffersOnlyAllowedLanguages) {
    settings["word-search-hide-turkish-language"] = "true";
    StartAt("2031-03-31T23:00:00Z");
    ChooseSpanish();
    EXPECT_FALSE(IsShown("Turkish"));
    Tap("Accept");
    AcceptIntro();
    EXPECT_EQ(TheDailyPuzzle()->CurrentLanguage, GameLocale::Spanish);
}

TEST_F(DailyPuzzle, TypedWordsAreTakenBackByEscapeButNotLostToABusyServer) {
    StartAt("2031-03-31T23:00:00Z");
    ChooseSpanish();
    Tap("Accept");
    AcceptIntro();

    // Escape takes back the typed letters. It closes the puzzle only if there are none.
    Hand::Type(MissingWord());
    Hand::Press(Key::Back);
    EXPECT_FALSE(std::ranges::any_of(TheDailyPuzzle()->Tiles, [](auto& tile) { return tile->IsSelected(); }));
    AwaitWheel();

    // A typed word isn't lost if the server can't take it at first.
    ControlServer("faults=503,503&route=hxgame");
    Hand::Type(MissingWord());
    Hand::Press(Key::Enter);
    Service<IGameDataService> games;
    WaitUntil(
        [&] {
            return GetParcel<DailyPuzzleDataParcel>(games->Games().at(0)->Data)->TurnCount() == 1 &&
                !games->HasAnyPendingAction();
        },
        120);
    AwaitWheel();
}

TEST_F(DailyPuzzle, TheServerRefusesUnearnedRewardsAndUnpaidHints) {
    allowsServerErrors = true;
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();

    namespace Refusals = LexaroErrors::DailyPuzzle;
    for (auto [index, refusal] : {std::pair(0, &Refusals::RewardCannotBePaid),
             {-1, &Refusals::RewardNotFound}, {99, &Refusals::RewardNotFound}}) {
        auto claim = Make<DailyPuzzleClaimCalendarRewardRequest>();
        claim->Index = index;
        EXPECT_TRUE(refusal->Is(SendAndGetError("puzzle/reward", claim))) << index;
    }

    // The player hasn't paid for these hints, or not in full.
    const struct {
        bool isFreebie, isPriceOverridden;
        int discount;
    } forgeries[] = {{true, false, 0}, {false, true, 0}, {false, false, 1}};
    for (auto& forgery : forgeries) {
        auto hint = Make<DailyPuzzleHintBoostAction>();
        hint->Price = DeepCopy(TheDailyPuzzle()->HintPrice);
        hint->Price->Price -= forgery.discount;
        hint->IsFreebie = forgery.isFreebie;
        hint->IsPriceOverridden = forgery.isPriceOverridden;
        EXPECT_TRUE(PostAndGetError(hint)) << &forgery - forgeries;
    }
}

TEST_F(DailyPuzzle, WordsFoundOnAnotherDeviceAppearAfterTheNextWord) {
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();
    std::vector<std::string> missingWords;
    for (auto& [length, words] : Progress().RemainingWords) missingWords.push_back(WriteOut(words.at(0)));
    ASSERT_GT(missingWords.size(), 2u);
    for (size_t i : {0, 1}) {
        auto elsewhere = Make<WordSubmitAction>();
        elsewhere->SelectedIndices =
            SpellOnWheel(*TheDailyPuzzle()->DayData()->TilesCollection, missingWords[i]);
        EXPECT_FALSE(PostAndGetError(elsewhere));
    }

    const size_t foundWords = Progress().RequiredWordsPlayed.Count();
    DrawWord(missingWords[0]);
    WaitUntil([&] {
        return TheDailyPuzzle()->DayData() && Progress().RequiredWordsPlayed.Count() == foundWords + 2;
    });
    AwaitWheel();
    DrawWord(missingWords[2]);
    Wait(2);
    EXPECT_EQ(TextOf("Meter/Score"), Concat(Progress().TotalScore));
}

TEST_F(DailyPuzzle, AnOpenPuzzleEndsWithTheMonth) {
    StartAt("2031-03-31T23:00:00Z");
    ChooseSpanish();
    Tap("Accept");
    AcceptIntro();
    EXPECT_TRUE(TheDailyPuzzle()->IsLastPuzzleInCalendar());

    // The player finds words until they bring the month's first piece.
    while (TheDailyPuzzle()->CalendarData->State->MonthlyPieces == 0) DrawWord(MissingWord());

    // The day ends while another popup covers the wheel.
    const Text puzzleKey = TheDailyPuzzle()->DayData()->DailyPuzzleKey;
    Tap("Header/Language");
    AwaitPopup("CurrentLanguage");
    Tap("Accept");
    AwaitWheel();
    Tap("BonusWords");
    AwaitPopup("Ledger");
    ControlServer("clock=2031-04-01T00:00:05Z");
    profile->RefreshInventory();  // its answer tells the client the time
    AwaitPopup("Mascot");
    WaitUntil([&] { return popups->PopupCount() == 1; });
    EXPECT_THAT(TextOf("Message"), HasSubstr("The month has ended"));
    EXPECT_FALSE(IsShown("NextPuzzle"));

    Tap("Accept");
    OpenPuzzle();
    AwaitPopup("Intro");
    EXPECT_EQ(TheDailyPuzzle()->CurrentLanguage, GameLocale::Spanish);  // kept as the default language
    EXPECT_NE(TheDailyPuzzle()->DayData()->DailyPuzzleKey, puzzleKey);
    EXPECT_EQ(TheDailyPuzzle()->CalendarData->State->MonthlyPieces, 0);

    // If no popup covers the wheel, it takes a moment to close. The next month's calendar may arrive earlier.
    Tap("Accept");
    AwaitWheel();
    ControlServer("clock=2031-05-01T00:00:05Z");
    profile->RefreshInventory();
    AwaitPopup("Mascot");
    EXPECT_THAT(TextOf("Message"), HasSubstr("The month has ended"));
}

TEST_F(DailyPuzzle, APlayerWithoutGemsGetsAHintForAVideo) {
    settings["ads-enabled"] = "true";
    StartAt("2031-03-10T09:00:00Z");
    ServerDatabase().Run("UPDATE possessions SET count = 0 WHERE key = 'Gems'");
    EXPECT_EQ(CountGemsOnServer(), 0);

    OpenWithIntro();
    Tap("HintButton/Face");
    AwaitNode("CloseAdvert");
    Wait(16);
    Tap("CloseAdvert");

    WaitUntil([&] { return TextOf("Row0/Cells").starts_with(ToUpper(MissingWord().substr(0, 1))); });
    WaitUntil([] { return !Service<IGameDataService>()->HasAnyPendingAction(); });
    // If the server had refused the hint, the client would have dropped the day.
    EXPECT_TRUE(TheDailyPuzzle()->DayData());
}

TEST_F(DailyPuzzle, ACalendarPrizeWaitsUntilAMatchEnds) {
    GameConsole::Enable();
    settings["developer-commands-enabled"] = "true";
    StartAt("2031-03-10T09:00:00Z");
    GameConsole::Parse("daily-puzzle-grant-pieces 4");
    WaitUntil([] { return TheDailyPuzzle()->GetCalendarRewardsPendingToClaim() == 1; });

    const Connection hold = HoldRequests();
    TheDailyPuzzle()->ClaimCalendarReward(TheDailyPuzzle()->CalendarData->Rewards[0]);
    Service<ILoadingScreenService>()->CancelLoading();

    AwaitPopupAfterMatch("PrizeBox_Popup");
}

TEST_F(DailyPuzzle, ASolvedPuzzleStaysOpenAfterItExpires) {
    GameConsole::Enable();
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();
    GameConsole::Parse("daily-puzzle-auto-complete");
    AwaitNode("GoOn");
    LetPuzzleExpire();

    Wait(2);
    Tap("Words");
    Wait(1);
    EXPECT_EQ(popups->CurrentPopupName(), "DailyPuzzlePopupContent");
    Tap("GoOn");
    AwaitNoPopup();
}

TEST_F(DailyPuzzle, TheConsoleShowsAllMessagesAndSolvesThePuzzle) {
    GameConsole::Enable();
    StartAt("2031-03-10T09:00:00Z");
    OpenWithIntro();
    for (auto type : EnumValues<GenericPopupType>()) {
        if (type == GenericPopupType::Unknown) continue;
        ASSERT_TRUE(GameConsole::Parse(Concat("daily-puzzle-generic-popup ", int(type))));
        AwaitPopup("Mascot");
        Wait(0.5);
        // The message is a text, not its key.
        EXPECT_THAT(TextOf("Message"), testing::AllOf(HasSubstr(" "), testing::Not(HasSubstr("PUZZLE_"))))
            << EnumName(type);
        Tap("Accept");
        AwaitWheel();
    }

    GameConsole::Parse("daily-puzzle-auto-complete");
    AwaitNode("GoOn");
    Hand::Press(Key::Back);
    AwaitPopup("PuzzleComplete");

    EXPECT_TRUE(TheDailyPuzzle()->IsDayCompleted());
    Wait(1);
    popups->OpenPopup(Make<QuitAppPopupContent::Config>());
    AwaitPopup("QuitApp");
    // The player closes QuitApp and stays. PuzzleComplete still closes by itself, and the mascot follows.
    Wait(2);
    Hand::Press(Key::Back);
    AwaitPopup("Mascot");
    LetPuzzleExpire();
}

TEST_F(DailyPuzzle, TheStreamlinedGameDoesNotMentionTheInbox) {
    GameConsole::Enable();
    // On this day, the puzzle doubles the first chest.
    StartAt("2031-03-12T09:00:00Z");
    Service<IStreamlineGameModeService>()->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    AwaitPopup("WelcomeModePopup");
    Tap("Button0");
    AwaitNoPopup();

    Service<IDailyPointChestService> chests;
    // The player has scored the 150 points that the first chest needs.
    ServerDatabase().Run("INSERT OR REPLACE INTO tallies VALUES (?, 'Words.TotalScore', ?, 150)",
        {profile->Self()->UserId, Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay});
    Service<ChallengesService>()->RefreshAssignedChallenges();
    WaitUntil([&] { return chests->IsReadyToCollect(); });
    chests->Collect(nullptr);
    AwaitPopup("MessagePopupContent");
    EXPECT_THAT(TextOf("MessagePopupContentPopup"), HasSubstr("Coins"));
    Tap("Accept");

    OpenPuzzle();
    Tap("Accept");
    AwaitWheel();
    GameConsole::Parse("daily-puzzle-auto-complete");
    AwaitNode("GoOn");
    Hand::Press(Key::Back);
    AwaitPopup("Mascot");
    EXPECT_THAT(TextOf("Message"), testing::Not(HasSubstr("inbox")));
}

TEST_F(DailyPuzzle, QuickTypingLosesNoKeys) {
    const std::pair<GameLocale, const char*> days[] = {{GameLocale::English_US, "2031-03-10T09:00:00Z"},
        {GameLocale::French, "2031-03-11T09:00:00Z"}, {GameLocale::Spanish, "2031-03-12T09:00:00Z"}};
    for (auto [locale, day] : days) {
        SCOPED_TRACE(EnumName(locale));
        StartAt(day);
        profile->SetLanguages(locale, {locale});
        Wait(2);
        popups->DestroyAllPopups();
        OpenPuzzle();
        AwaitPopup("DailyPuzzle");
        Wait(4);
        if (IsShown("Accept")) Tap("Accept");  // closes the introduction
        AwaitWheel();
        ASSERT_EQ(TheDailyPuzzle()->CurrentLanguage, locale);

        size_t typedWords = 0;
        for (; !TheDailyPuzzle()->IsDayCompleted(); ++typedWords) {
            const std::string word = MissingWord();
            if (typedWords % 3 == 1) Tap("Shuffle");  // some words are typed while the tiles are moving
            SCOPED_TRACE(word);
            TypeQuickly(locale, word, typedWords % 4);
            WaitUntil([&] { return TheDailyPuzzle()->IsDayCompleted() || MissingWord() != word; }, 2);
        }
        EXPECT_GT(typedWords, 5u);
    }
}
