// Matches on the screen, played with the pointer and the keyboard. The opponents' turns come from the real
// server, or from a Referee.
#include "app/popups/api/generic_prompt_popup.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_service.h"
#include "match/hud/ledger.h"
#include "match/board/api/board_events.h"
#include "match/board/manager/board_manager.h"
#include "match/board/match_testing.h"
#include "match/board/tiles/manifest_service.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "metagame/api/quest_service.h"
#include "metagame/api/testing.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/game_queries.h"
#include "engine/device.h"
#include "match/core/game_action_event.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/rack_tiles.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/bot_strategies.h"
#include "sdk/ads/api/board_ads.h"
#include "server/core/testing.h"
#include "social/api/records/profile.h"
#include "social/api/records/reactions.h"

using namespace Lexaro;
using enum BoardManagerStates;
using States = std::vector<BoardManagerStates>;

// These are the user IDs of the second and third seats. Passed to CreateGame(), they bring
// computer players that answer by themselves. Passed to a Referee, they are only IDs, and the test
// has to make the turns under them.
constexpr int Amina = 12, Henrik = 13;  // computer players

// Makes a pass in the name of the given user and leaves it to the caller to apply it. It serves
// for both sides: some tests also pass for the player this way, as if the turn came from another
// device.
static Ref<PassTurnAction> PassOf(int userId) {
    return TestGame::By(userId, Make<PassTurnAction>());
}

// Shows a match between the player, who is on turn, and these opponents. The test makes their turns.
static Ref<Referee> StartRefereedMatch(Match& match, std::vector<int> opponents = {Referee::Opponent}) {
    auto referee = match.StartWithReferee();
    // The player's own ID has to come first, because the first seat is Player(0) and begins. With
    // an opponent in front, AwaitTurn() below would wait for a turn that nobody makes.
    std::vector<int> players{OwnUserId()};
    players.insert(players.end(), opponents.begin(), opponents.end());
    referee->Start(players);
    // The mode is set on the referee's record before that is copied for the client. Set after
    // ShowGame(), it would reach the referee's record but not the one on the screen.
    if (opponents.size() > 1) referee->game->GameMode = Lexaro::GameMode::MODERN;
    // The client gets a copy of its own, so what the board does to its record leaves the referee's
    // untouched, and the other way round. Later turns reach the board only when it is notified or
    // asks for them.
    match.ShowGame(DeepCopy(referee->game));
    match.AwaitTurn();
    return referee;
}

// ---- The board, the rack and the laid tiles ----

constexpr int RowLength = 15;  // also the distance from a square to the one below it
// Squares are numbered row by row from 0 in the upper left corner: column 11 in row 7 is 7 * 15 +
// 11 = 116. The range isn't checked, so column 15 would give the first square of the next row.
constexpr int SquareIndex(int column, int row) {
    return row * RowLength + column;
}
// 7 * 15 + 7 = 112, the middle of the 225 squares. The first word of a match has to cover it.
constexpr int StarSquare = SquareIndex(7, 7);

// The tiles that the player has laid in this turn, in the order of their squares.
static auto LaidTiles() {
    auto tiles = RunningMatch::Board().Tiles.GetBoardPlayableTiles();
    // Rising indexes are the reading order of a row (112, 113) and of a column (112, 127) alike.
    // Callers rely on this when they compare the letters or subtract two neighboring indexes to
    // see which way a word runs.
    std::ranges::sort(tiles, {}, &TileModel::Index);
    return tiles;
}
// Joins the letters of the laid tiles and skips those that were on the board before: O and T
// around SEAL give "ot", not "osealt". A tile may have two characters, so the length is the number
// of tiles only if all letters are single.
static std::string LaidLetters() {
    std::string letters;
    for (auto& tile : LaidTiles()) letters += tile->Content.View();
    return letters;
}
// The letter on a square of the board. Empty if there is no tile.
static Text LetterOn(int square) {
    const auto tile = RunningMatch::Board().Tiles.GetTile(square, TileLayer::BOARD);
    return tile ? tile->Content : Text();
}
// The letters on the rack, without blanks and free places.
static std::string LettersOnRack() {
    std::string letters = RunningMatch::Rack();
    // RunningMatch::Rack() has one character for each place, "_" for a blank and "." for a free
    // place. After they are erased, a position in the string is no longer a rack slot. Tests that
    // need the slot search in Rack() itself.
    std::erase_if(letters, [](char letter) { return letter == '_' || letter == '.'; });
    return letters;
}

// The word that the laid tiles form, together with those that were on the board.
static Text WholeWord() {
    // Needs a turn, so it may be called only while something is laid. StatusOfWord() is the one to
    // ask if the board may be empty.
    return RunningMatch::Manager().PlayedTurn()->CalculateLaidWord(WordRequestType::ALL)->Word;
}
static PlayWordStatus StatusOfWord() {
    const auto turn = RunningMatch::Manager().PlayedTurn();
    // There is no turn while nothing is laid or typed. That is reported as a missing word, so that
    // tests can compare the status without looking at the turn first.
    return turn ? turn->PlayWordStatus : PlayWordStatus::ERROR_NO_TILES;
}

// A typed word may begin under the mouse pointer. Tests that expect it at its best place, or
// beside the last word, first send the pointer away, so that an earlier click doesn't decide where
// the word lies.
static void MovePointerAway() {
    Input::Post({Input::Event::Move, Input::Mouse, {}});
}
// Clicks a square, and waits so that two calls don't make a double click.
static void ClickSquare(RunningMatch& match, int square) {
    // The pointer moves to the square before it is pressed, and each event gets a frame of its
    // own. Thus the board sees where the pointer is, then the press, then the release, in the
    // order of a real click.
    for (auto kind : {Input::Event::Move, Input::Event::Down, Input::Event::Up}) {
        Input::Post({kind, Input::Mouse, match.PositionOf(TileLayer::BOARD, square)});
        match.Frame();
    }
    match.Wait(0.6);
}
// Slots keep their numbers while other tiles are on the board. With the rack P, R, E, Y, S, I, I,
// slot 3 is the Y even after the S of slot 4 has been laid.
static void ClickTile(RunningMatch& match, int rackSlot) {
    match.TapAt(match.PositionOf(TileLayer::RACK, rackSlot));
    match.Wait(0.6);
}

// The typed letter that couldn't be laid, because the player has no tile or no room for it. Empty if there is
// none.
static std::string RefusedLetter() {
    using enum ErrorTurnInfoState;
    const auto turn = RunningMatch::Manager().PlayedTurn();
    const auto fault = turn ? turn->TypingFault : TypedFault();
    // Only these two reasons concern a single letter. Any other fault gives an empty string, even
    // if it has a subject, because then its subject may be a whole word that isn't in the
    // dictionary.
    const bool isRefused = fault.Reason == ERROR_MISSING_LETTER || fault.Reason == ERROR_NO_ROOM;
    return isRefused ? fault.Subject.Str() : "";
}

// ---- Turns ----

TEST_F(Match, AWordIsPlayedAndAnswered) {
    StartMatch();
    States states;
    // The handler is registered after StartMatch(), so that it collects only what happens from
    // here on. The end of the test expects some states exactly once, and those passed at the start
    // of the match would spoil the count.
    auto stateConnection = DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>(
        [&](auto& event) { states.push_back(event.State); });

    ASSERT_TRUE(LayWord());
    // The score is read while the tiles are still a preview. After Play, the same number has to
    // appear in the player's record.
    int score = Manager().PlayedTurn()->TurnScore;
    std::string squishes;
    // Notes each change of the first laid tile, a plus when it is squeezed and a minus when it is
    // released. The expected "+-" means that the tile was squeezed once in the whole turn, and
    // didn't stay that way.
    auto squishConnection = Board().Tiles.GetBoardPlayableTiles().at(0)->OnSquish.Connect(
        [&](bool isSquished) { squishes += isSquished ? '+' : '-'; });

    Tap("Play");
    AwaitState(SYNC);

    EXPECT_EQ(Service<ILexaroGameService>()->Self()->Score, score);
    // The opponent has answered already, but the board doesn't show the word yet.
    EXPECT_TRUE(TextOf("Opponent").ends_with("Tobias | 0"));

    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();

    // Turns() names the player's own turns and writes an asterisk for each turn of an opponent,
    // whether that was a word or a pass. So "PLAY *" is one word and one answer.
    EXPECT_EQ(Turns(), "PLAY *");
    EXPECT_EQ(squishes, "+-");
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
    EXPECT_EQ(Rack().find('.'), std::string::npos);
    // These are the steps between two turns. A state that is entered twice would show its ad or
    // its rewards again, and one that is skipped would have a count of 0, so the test asks for
    // exactly 1.
    for (auto state : {TILES_ANIMATE, TILES_CELEBRATION, TILES_COMPLETE, SHOW_AD, REWARDS_LEVEL_UP,
             REWARDS_QUESTS, CHECK_TRIGGER, END_TURN, SYNC}) {
        EXPECT_EQ(std::ranges::count(states, state), 1) << EnumName(state).Str();
    }
}

TEST_F(Match, NoOtherGameIsOfferedWhileAComputersWordIsShown) {
    StartMatch();
    // The answer takes nine seconds. After eight, the board no longer expects it.
    ControlServer("setting=opponents-seconds-a-word:[9,9]");
    PlayWord();
    AwaitState(READY_OPPONENT_PLAYER);

    std::set<std::string> captions;
    // The caption is read each time the condition is checked, and the set keeps each text once. A
    // caption that appears only for a moment in the nine seconds would be a third entry and fail
    // the comparison below.
    WaitUntil([&] {
        captions.insert(TextOf("Playing/Play/Text"));
        return Manager().State() == READY_SELF_PLAYER;
    });
    EXPECT_EQ(captions, (std::set<std::string>{"Play", "Waiting…"}));
}

TEST_F(Match, TheOpponentsWordWaitsUntilTheMenuIsClosed) {
    StartMatch();
    PlayWord();
    // The menu is opened before the answer is there. So the opponent's word arrives while the menu
    // covers the board, and has to be kept until the menu is closed.
    AwaitState(SYNC);
    Tap("Menu");
    WaitUntil([] { return Board().HasTurnToShow(); });
    // Three seconds are enough for the board to show the word if it didn't wait. Then the menu has
    // to be still open and uncovered, and it must treat the turn as not yet the player's.
    Wait(3);
    EXPECT_EQ(Hand::Obstacle("Resign"), "");
    EXPECT_EQ(TextOf("Pass/Note"), "Only on your turn");

    const int left = Service<ILexaroGameService>()->Game()->TilesLeft();
    EXPECT_EQ(TextOf("Bag/Note"), Concat("Tiles left: ", left));
    EXPECT_EQ(TextOf("TileBag/Caption"), Concat(left, " left"));

    const int before = TilesOnBoard();
    Tap("Close");
    AwaitTurn();
    EXPECT_GT(TilesOnBoard(), before);

    // The opponent's second word makes the match count, even if the board hasn't shown it yet.
    ControlServer("setting=opponents-seconds-a-word:[5,5]");
    PlayWord();
    // The question is opened within the five seconds that the opponent needs. It therefore appears
    // with the note for a match that has hardly begun, and has to change its text while it is
    // open, once the second answer is in the record.
    AwaitState(SYNC);
    Tap("Menu");
    Tap("Resign");
    Wait(0.5);
    EXPECT_EQ(TextOf("ResignQuestion/Card/Note"), "It has hardly begun, so it won’t count as a loss.");
    WaitUntil([] { return Board().HasTurnToShow(); });
    Wait(0.5);
    EXPECT_EQ(TextOf("ResignQuestion/Card/Note"), "It will count as a loss.");
    Tap("ConfirmResign");
    AwaitState(GAME_OVER);
}

TEST_F(Match, TheMenuWaitsWhileAWordIsBeingLaid) {
    StartMatch();
    // Taps the place of the button and checks at once that the menu stays closed. The click isn't
    // lost, though: further down, the menu is expected to be open without another tap.
    const auto pressMenu = [&] {
        TapAt(Hand::Middle(Hand::Find("Playing/Menu")));
        EXPECT_FALSE(IsShown("Resign"));
    };
    PlayWord();
    pressMenu();  // the player's own word is still being animated
    AwaitState(SYNC);
    Wait(1);
    EXPECT_EQ(Hand::Obstacle("Resign"), "");
    Tap("Close");

    AwaitState(READY_OPPONENT_PLAYER);
    // The tiles become busy when the opponent's word starts to be laid. The click comes right
    // then, so this is the same check as above for a word that isn't the player's.
    WaitUntil([] { return Board().Tiles.IsBusy.Value(); });
    pressMenu();
    AwaitTurn();
    Wait(1);
    EXPECT_TRUE(IsShown("Resign"));
    EXPECT_EQ(Hand::Obstacle("Resign"), "");
}

TEST_F(Match, TilesOfAnInvalidWordCanBeTakenBack) {
    StartMatch();
    auto rack = Rack();
    // The first letter of the rack is looked up anew for each square, as the first tile has left
    // the rack by then. Squares 0 and 1 are in the corner, so the first word misses the star,
    // whatever the letters are.
    for (int square : {0, 1}) LayTile(LettersOnRack().substr(0, 1), square);

    Tap("Play");
    Wait(8);

    EXPECT_TRUE(IsShown("Lines/Reason")) << "The reason should stay until the player does something";
    EXPECT_EQ(Board().Tiles.GetTile(0, TileLayer::BOARD)->VisualState, TileVisualState::INVALID);
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);

    Tap("ShuffleRecall");
    // Only the tiles have to be back, not their order, so both racks are sorted before they are
    // compared.
    EXPECT_EQ(Sorted(Rack()), Sorted(rack));
    EXPECT_FALSE(Manager().PlayedTurn());
    EXPECT_TRUE(Turns().empty());
}

TEST_F(Match, ARefusedPlayUpdatesTheBoardFromTheRecord) {
    // The refused play is a client error that this test brings about on purpose.
    allowsClientErrors = true;
    StartMatch();
    ASSERT_TRUE(LayWord());
    // The record gets another rack, as if the player had exchanged tiles on another device.
    PlayerOf(*Board().Rules().Classic, OwnUserId())->Rack = std::vector<Text>(7, "e");
    Tap("Play");
    // All seven places have to show an E. This proves that the new rack was taken over and that no
    // tile of the refused word is left on the rack.
    WaitUntil([] { return Rack() == "eeeeeee"; });
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);

    // A pass shows that the board isn't stuck after the refusal and that the turn still belongs to
    // the player.
    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitState(READY_OPPONENT_PLAYER);
}

TEST_F(Match, MovesFromAnotherDeviceAppearOnTheBoard) {
    auto referee = StartWithReferee();
    referee->Start({OwnUserId(), Referee::Opponent});
    referee->Player(0).Rack = {"c", "a", "t", "s", "e", "e", "r"};
    referee->Player(1).Rack = {"h", "o", "u", "s", "e", "a", "t"};
    ShowGame(DeepCopy(referee->game));
    AwaitTurn();

    Hand::Type("x");  // not on the rack
    Frame();
    referee->ApplyActions({referee->Word("cat", 7, 7)});
    // CAT covers the squares 112 to 114. HOUSE runs down column 10 from row 4, so its S comes to
    // row 7, square 115, and makes CATS. Three and five tiles give the eight that are expected
    // below.
    referee->ApplyActions({referee->Word("house", 10, 4, /*isVertical=*/true)});
    referee->NotifyClient();
    Wait(1);
    EXPECT_EQ(TilesOnBoard(), 8);
    std::string letters;
    for (auto& letter : referee->Player(0).Rack) letters += letter.View();
    EXPECT_EQ(Sorted(Rack()), Sorted(letters));

    // After CAT, the player still has S, E, E and R besides the new tiles. So there surely is an E
    // to type, whatever was drawn from the bag.
    Hand::Type("e");
    Frame();
    PressKey(Key::Enter);
    EXPECT_EQ(RefusedLetter(), "") << "The X was typed before the board changed";
    PressKey(Key::Back);

    // Two passes and the opponent's forfeit reach the client in one notification. The board has to
    // get from the player's turn to the end of the match without having been told about the steps
    // between.
    for (int userId : {OwnUserId(), Referee::Opponent}) referee->ApplyActions({PassOf(userId)});
    referee->manager->ForfeitOutOfTurn(Referee::Opponent);
    referee->NotifyClient();
    AwaitState(ROUND_OVER);
}

TEST_F(Match, ThePlayerExchangesPassesAndGivesUp) {
    StartMatch();
    auto id = Board().GameId();
    // The slots 2 to 6 are remembered as one string. Since only the slots 0 and 1 are exchanged,
    // the other five tiles have to be in the same places afterwards, not just somewhere on the
    // rack.
    auto keptTiles = Rack().substr(2);

    ChooseInMenu({"Exchange"});
    Wait(0.4);
    for (int slot : {0, 1}) {
        Drag(PositionOf(TileLayer::RACK, slot), PositionOf(TileLayer::TILE_SWAP_RACK, slot));
    }

    Tap("ConfirmSwap");
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();

    EXPECT_EQ(Rack().substr(2), keptTiles);
    EXPECT_EQ(Rack().find('.'), std::string::npos);

    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();
    EXPECT_EQ(Turns(), "SWAP * PASS *");

    ChooseInMenu({"Resign", "ConfirmResign"});
    AwaitState(ROUND_OVER);
    // The state on the screen could change without the server. Therefore the server is asked, too,
    // whether it has taken the resignation.
    EXPECT_EQ(GameOnServer(id)->Status, GameStatus::Resigned);
}

// ---- Typed letters and clicked tiles ----

constexpr int BehindSeal = SquareIndex(11, 7);

// Shows a match with the word SEAL on the board. The player is on turn, and has this rack.
static void ShowSeal(Match& match, std::vector<Text> rack) {
    auto referee = match.StartWithReferee();
    referee->Start({OwnUserId(), Referee::Opponent});
    // Both seats get the letters of SEAL, so the word can be laid whatever was drawn at the start.
    for (int seat : {0, 1}) referee->Player(seat).Rack = {"s", "e", "a", "l", "o", "t", "x"};
    // ASSERT_TRUE can only be used in a function that returns void, and it leaves only that
    // function. SEAL covers the squares 112 to 115, from the star to the right, so BehindSeal is
    // 116.
    ASSERT_TRUE(referee->manager->ProcessAction(referee->Word("seal", 7, 7)));
    ASSERT_TRUE(referee->manager->ProcessAction(PassOf(Referee::Opponent)));
    // The rack is set last, because a word that is played is followed by new tiles from the bag.
    // Set before SEAL, the rack would no longer be the one that the test asked for.
    referee->Player(0).Rack = std::move(rack);
    match.ShowGame(DeepCopy(referee->game));
    match.AwaitRack();
}

TEST_F(Match, TheKeyboardLaysTilesAndTakesThemBack) {
    StartMatch();
    const auto rack = Rack();
    const std::string letters = LettersOnRack().substr(0, 3);

    MovePointerAway();
    TypeLetters(letters, 0.1);
    EXPECT_EQ(LaidLetters(), letters);

    PressKey(Key::Backspace, 0.3);
    EXPECT_EQ(LaidLetters(), letters.substr(0, 2));

    // Escape takes back everything at once, while Backspace took one tile. The whole rack is
    // compared without sorting, so each tile has to return to its own place.
    PressKey(Key::Back);
    EXPECT_EQ(LaidLetters(), "");
    EXPECT_EQ(Rack(), rack);

    for (char letter : letters) {
        for (int keyBesideLetters : {' ', '\t'}) {
            // Space and Tab are sent as key codes without text. Before the first letter, nothing
            // is typed yet, so Space may shuffle the rack. That does no harm, because the letters
            // are typed by name and not by slot.
            Input::Post({Input::Event::Type, Input::Mouse, {}, {.code = keyBesideLetters}});
            Wait(0.6);
        }
        TypeLetters({&letter, 1});
    }
    EXPECT_EQ(LaidLetters(), letters) << "A slip to Space or Tab should not interrupt the word";
}

TEST_F(Match, AGreekKeyLaysTheLatinLetterInItsPlace) {
    StartMatch();
    const std::string letter = LettersOnRack().substr(0, 1);
    MovePointerAway();

    // The keystroke carries two letters: the text of the key on a Greek keyboard, and the letter
    // that a Latin keyboard has in that place. No tile matches the tau, so the second one has to
    // be used. It is in lower case, as an unshifted key sends it.
    Input::Post(
        {.kind = Input::Event::Type, .pointer = 0, .keystroke = {.text = "τ", .latin = ToLower(letter)}});
    Wait(0.3);
    EXPECT_EQ(LaidLetters(), letter);
}

TEST_F(Match, ATypedWordBeginsBesideExistingTiles) {
    StartMatch();
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitState(SYNC);
    AwaitTurn();

    MovePointerAway();
    TypeLetters(LettersOnRack().substr(0, 1), 0.5);
    // ASSERT stops the test here if no tile is laid, because the next line takes the first one.
    ASSERT_EQ(LaidTiles().size(), 1u);
    const auto touchesWord = [square = LaidTiles()[0]->Index](EdgeType edge) {
        // Beyond the edge of the board there is no neighbor, and the index is negative. This has
        // to be checked before a tile is looked up there.
        const int next = Board().Tiles.Squares.GetNeighborIndex(square, edge);
        return next >= 0 && Board().Tiles.GetTile(next, TileLayer::BOARD);
    };
    const std::array edges{EdgeType::UP, EdgeType::DOWN, EdgeType::LEFT, EdgeType::RIGHT};
    EXPECT_TRUE(std::ranges::any_of(edges, touchesWord));
}

TEST_F(Match, ArrowsAndClicksTurnATypedWord) {
    StartMatch();
    constexpr int aboveStar = StarSquare - RowLength;
    constexpr int toRight = 1;
    // Types three letters and takes them back. Returns the first letter's square, and the distance to the
    // next one: `toRight` in a row, RowLength in a column.
    const auto typeWord = [&] {
        TypeLetters(LettersOnRack().substr(0, 3), 0.1);
        const auto laid = LaidTiles();
        const int first = laid.at(0)->Index;
        const int step = laid.at(1)->Index - first;
        // The distance of the first two tiles gives the direction, and the third has to lie just
        // as far on. From 97 with step 15, the squares are 97, 112 and 127. The call to at() fails
        // if fewer than three tiles are laid.
        EXPECT_EQ(laid.at(2)->Index, first + 2 * step);
        PressKey(Key::Back);
        return std::pair(first, step);
    };

    ClickSquare(*this, aboveStar);
    EXPECT_TRUE(IsShown("Cursor/Mark"));
    // From 97, a column covers 97, 112 and 127 and thus the star on 112. A row would cover 97 to
    // 99 and miss it. As the player has chosen no direction yet, the one that fits is taken.
    EXPECT_EQ(typeWord(), std::pair(aboveStar, RowLength));  // in a row, the word would miss the star
    EXPECT_FALSE(IsShown("Cursor/Mark"))
        << "When the whole word is taken back, its place should be forgotten";

    // A second click on the square turns the word.
    for (int clicks = 0; clicks < 2; ++clicks) ClickSquare(*this, aboveStar);
    // The second click asks for the other direction, and what the player asks for counts more than
    // what fits. So the word lies in a row even though it misses the star.
    EXPECT_EQ(typeWord(), std::pair(aboveStar, toRight));

    // The place was forgotten with the last word, but the mouse pointer still rests on the clicked
    // square. That is why the word begins on 97 again without a click.
    Hand::Press(Key::Down);
    EXPECT_EQ(typeWord(), std::pair(aboveStar, RowLength));
    // The arrows both turn and move: the first Down chooses the column at 97, the second moves on
    // to 112, Right turns to the row, and Left goes back to 111. The three letters then cover 111
    // to 113 and still reach the star.
    for (Key arrow : {Key::Down, Key::Down, Key::Right, Key::Left}) Hand::Press(arrow);
    EXPECT_EQ(typeWord(), std::pair(StarSquare - 1, toRight));

    // A third click removes the cursor.
    for (int clicks = 0; clicks < 3; ++clicks) ClickSquare(*this, aboveStar);
    EXPECT_FALSE(IsShown("Cursor/Mark"));

    ClickSquare(*this, aboveStar);
    // Nothing is typed yet, so Backspace has no letter to take back. It removes the chosen square
    // instead.
    PressKey(Key::Backspace, 0.1);
    EXPECT_FALSE(IsShown("Cursor/Mark"));
}

TEST_F(Match, TilesCanBeLaidByClicking) {
    ShowSeal(*this, {"p", "r", "e", "y", "s", "i", "i"});
    constexpr int belowS = BehindSeal + RowLength;

    // Slot 4 is the S. There is no cursor yet, so the click only holds the tile up, and the click
    // on the square behind SEAL lays it there as SEALS.
    ClickTile(*this, 4);
    ClickSquare(*this, BehindSeal);
    EXPECT_EQ(LetterOn(BehindSeal), "s");
    EXPECT_FALSE(IsShown("Cursor/Mark")) << "The player should choose the next tile's square, too";

    ClickTile(*this, 3);
    ClickTile(*this, 3);  // puts the tile down again
    // No tile is held up any more, so this click lays nothing and only puts the cursor on square
    // 131, below the S.
    ClickSquare(*this, belowS);
    EXPECT_EQ(LaidLetters(), "s");
    EXPECT_TRUE(IsShown("Cursor/Mark"));
    // Nodes are drawn in the order of their siblings, so the one with the higher index lies on
    // top. The parents are compared, because each name belongs to a node inside the layer that is
    // ordered.
    const auto order = [](const char* node) { return Hand::Find(node).Parent()->SiblingIndex(); };
    EXPECT_GT(order("CurrentScorePip"), order("Cursor")) << "The cursor should not hide the score";

    // Neither click is followed by a click on a square. The P goes to the cursor on 131, and the
    // cursor moves on by itself to 146, where the R goes.
    ClickTile(*this, 0);
    ClickTile(*this, 1);
    EXPECT_EQ(LetterOn(belowS), "p");
    EXPECT_EQ(LetterOn(belowS + RowLength), "r") << "The word should run down, like the first two tiles";

    // The cursor has already arrived on 161. A click there confirms the square and must not count
    // as the second click that turns the word, or the E would still land there but the next tile
    // would go elsewhere.
    ClickSquare(*this, belowS + 2 * RowLength);  // the cursor is there already
    ClickTile(*this, 2);
    EXPECT_EQ(LetterOn(belowS + 2 * RowLength), "e");

    // A click away from the word begins anew in row 7: slot 5 goes to column 1 and slot 6 to
    // column 2. Both are an I, so only the square shows that the cursor has moved on.
    ClickSquare(*this, SquareIndex(1, 7));
    ClickTile(*this, 5);
    ClickTile(*this, 6);
    EXPECT_EQ(LetterOn(SquareIndex(2, 7)), "i") << "The word should go on from the clicked square";
}

TEST_F(Match, EscapeTakesBackTilesAndTheCursorBeforeItAsksToLeave) {
    ShowSeal(*this, {"p", "r", "e", "y", "s", "i", "i"});
    ClickTile(*this, 4);
    ClickSquare(*this, BehindSeal);
    PressKey(Key::Back);
    EXPECT_EQ(LaidLetters(), "");

    ClickSquare(*this, BehindSeal);
    PressKey(Key::Back);
    EXPECT_FALSE(IsShown("Cursor/Mark"));

    // The P is held up and put down again. The following click on a square must not lay it, so it
    // only sets a cursor, which the next Escape has to remove before the one after that may ask to
    // leave.
    ClickTile(*this, 0);
    PressKey(Key::Back);
    ClickSquare(*this, BehindSeal);
    EXPECT_EQ(LaidLetters(), "") << "Escape should have put the tile down";

    Service<IPopupsService> popups;
    PressKey(Key::Back);
    EXPECT_FALSE(popups->IsPopupOpen());

    Hand::Press(Key::Back);
    AwaitPopup("GenericPrompt");
    Wait(0.5);
    // Enter belongs to the popup while that is open. It answers the question by staying, and
    // doesn't reach the board as a wish to play.
    Hand::Press(Key::Enter);
    AwaitNoPopup();
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER) << "Enter should let the player go on with the match";
}

TEST_F(Match, ClicksDragsAndKeysCanBeCombinedInOneWord) {
    ShowSeal(*this, {"p", "r", "e", "y", "s", "i", "i"});
    const auto drag = [&](int rackSlot, int square) {
        Drag(PositionOf(TileLayer::RACK, rackSlot), PositionOf(TileLayer::BOARD, square));
        Wait(0.6);
    };

    ClickTile(*this, 0);
    ClickSquare(*this, BehindSeal);
    ClickTile(*this, 1);
    PressKey(Key::Back);
    EXPECT_EQ(LaidLetters(), "p") << "Escape should put down only the held-up tile";

    // The click chooses square 161, but then the R is dragged to 117, beside the P on 116. A tile
    // moved by hand counts more than the earlier click, so the typed E goes to 118.
    ClickSquare(*this, BehindSeal + 3 * RowLength);
    drag(1, BehindSeal + 1);
    TypeLetters("e");
    EXPECT_EQ(LetterOn(BehindSeal + 2), "e") << "The typed letter should follow the dragged tile";
    PressKey(Key::Back);
    EXPECT_EQ(LaidLetters(), "");

    // The P is dragged to 118 first, and then the word begins on 116. The R takes 116 and the E
    // the gap on 117, so laying tiles one after the other has to respect those that are already
    // there.
    drag(0, BehindSeal + 2);
    ClickSquare(*this, BehindSeal);
    ClickTile(*this, 1);
    ClickTile(*this, 2);
    EXPECT_EQ(LetterOn(BehindSeal + 1), "e") << "The second tile should go between the two others";
    PressKey(Key::Back);

    ClickSquare(*this, BehindSeal);
    ClickTile(*this, 0);
    // One tile alone has no direction, so it can still be turned. The P stays on 116, and the next
    // tile goes to 131 below it instead of 117 beside it.
    Hand::Press(Key::Down);
    ClickTile(*this, 1);
    EXPECT_FALSE(LetterOn(BehindSeal + RowLength).Empty())
        << "The arrow should turn the word around its first tile";
    PressKey(Key::Back);

    ClickSquare(*this, BehindSeal);
    ClickTile(*this, 0);
    // After the first tile, the cursor is on 117. A click there changes nothing, and the next two
    // tiles go to 117 and 118.
    ClickSquare(*this, BehindSeal + 1);  // the cursor is there already
    ClickTile(*this, 1);
    ClickTile(*this, 2);
    EXPECT_FALSE(LetterOn(BehindSeal + 2).Empty()) << "The third tile should continue the word";
}

TEST_F(Match, LettersOfTwoCharactersAndAccentsCanBeTyped) {
    auto referee = StartWithReferee();
    // The referee's match is replaced by a Spanish one. The manager holds the match that it was
    // made for, so it has to be made again, get the Spanish dictionary and process the start
    // before the rack can be set.
    referee->game =
        NewClassicGame("g1", {OwnUserId(), Referee::Opponent}, ClassicBoard(), GameLocale::Spanish, 42);
    referee->manager = std::make_unique<HxGameProgressManager>(referee->game);
    referee->manager->Init(DictionaryManager::ForLocale(GameLocale::Spanish));
    referee->manager->ProcessAction(MakeStartAction(*referee->game));
    // Three tiles of this rack have two characters. There are both an L and an LL, so the typed
    // letters can be read in more than one way.
    referee->Player(0).Rack = {"l", "a", "ll", "e", "r", "rr", "ch"};
    ShowGame(DeepCopy(referee->game));
    AwaitRack();
    MovePointerAway();

    const std::pair<std::vector<const char*>, const char*> cases[] = {
        {{"c", "h", "é", "l", "l", "a", "r", "r"}, "ch e ll a rr "},
        {{"l", "l", "a"}, "ll a "},
        {{"l", "a", "l"}, "l a ll "},
    };
    // The eight keys of the first case give five tiles, and the accent of the E doesn't matter. In
    // "lal", the only L is used first, so the second one has to be the LL tile, although its other
    // half hasn't been typed.
    for (auto& [keys, expected] : cases) {
        for (auto* key : keys) {
            Hand::Press(Key::Other);  // the window reports each key twice, first without its text
            Hand::Type(key);
            Wait(0.3);
        }
        std::string word;
        // The space behind each tile keeps an LL apart from two single L tiles. Without it, both
        // would read the same.
        for (auto& tile : LaidTiles()) word += Concat(tile->Content, ' ');
        EXPECT_EQ(word, expected);
        PressKey(Key::Back);
    }

    referee->Player(0).Rack = {"b", "r", "i", "ll", "o", "l", "s"};
    ShowGame(DeepCopy(referee->game));
    AwaitRack();
    TypeLetters("bri");
    // Enter refuses BRI, which isn't a complete word. The letters that follow have to continue it.
    // Six typed letters then become the five tiles B, R, I, LL and O.
    PressKey(Key::Enter);
    TypeLetters("l");
    EXPECT_NE(TextOf("TurnInfo").find("<b>BRIL</b>…"), std::string::npos)
        << "The L may be the first half of LL, so it is no mistake yet";
    TypeLetters("lo");
    EXPECT_EQ(LaidLetters(), "brillo");
}

TEST_F(Match, TheLettersOnTheBoardMayBeTypedToo) {
    ShowSeal(*this, {"s", "h", "e", "l", "o", "t", "p"});
    // Typing the whole word and typing only what it lacks have to lay the same tiles. At column 6,
    // "osealt" and "ot" both put the O on 111 and the T on 116, around SEAL. At column 10, "shell"
    // needs only four tiles, because the rack has one L and the other is on the board.
    const struct {
        int column, row;  // of the cursor
        const char *keys, *laid;
    } cases[] = {
        {11, 7, "s", "s"},
        {11, 7, "seals", "s"},
        {11, 7, "sealhot", "hot"},
        {11, 7, "sea", ""},
        {6, 7, "osealt", "ot"},
        {6, 7, "ot", "ot"},
        {10, 4, "shel", "shel"},
        {10, 4, "shell", "shel"},
        {10, 5, "help", "hep"},  // runs down through the L
        {8, 6, "pet", "pt"},
    };
    int cursor = 0;  // the square that was clicked last; 0: the cursor is gone
    for (auto& [column, row, keys, expected] : cases) {
        SCOPED_TRACE(keys);
        const int square = SquareIndex(column, row);
        if (square != cursor) ClickSquare(*this, square);  // another click would turn the word
        cursor = square;
        TypeLetters(keys);
        EXPECT_EQ(LaidLetters(), expected);

        // After "sea", no tile is laid, since all three letters are on the board. Then nothing has
        // to be taken back, and the cursor stays on the square that was clicked. After the other
        // cases, Escape removes the word and the cursor.
        if (*expected) {
            Hand::Press(Key::Back);
            cursor = 0;
        }
        Wait(0.5);
    }

    // A click on a word shows its meaning. Typing closes that popup, so that the player sees the tiles.
    ClickSquare(*this, SquareIndex(8, 7));
    Wait(0.4);
    ASSERT_TRUE(Hand::TryFind("AllWords"));
    TypeLetters("t", 1);
    EXPECT_FALSE(Hand::TryFind("AllWords"));
    EXPECT_EQ(LaidTiles().size(), 1u);
}

TEST_F(Match, ATypedWordWithoutRoomIsLaidApartAndExplained) {
    ShowSeal(*this, {"p", "r", "e", "y", "s", "i", "i"});
    const Vec2 belowSeal = PositionOf(TileLayer::BOARD, SquareIndex(7, 8));
    Input::Post({Input::Event::Move, Input::Mouse, belowSeal});  // no word fits there

    TypeLetters("pry");
    EXPECT_EQ(LaidLetters(), "pry");
    // With three tiles, half the distance from the first to the last is the step between
    // neighbors. Side by side it is 1 or 15, and any gap between them would make it larger.
    const int step = (LaidTiles().back()->Index - LaidTiles().front()->Index) / 2;
    EXPECT_TRUE(step == 1 || step == RowLength) << "The tiles should lie side by side";
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::ERROR_NOT_BUILT_FROM_EXISTING_LETTERS)
        << "The tiles should lie apart from the other word";
    EXPECT_EQ(TextOf("TurnInfo"), "There is no room for <b>PRY</b> on this board");
    EXPECT_FALSE(IsShown("ErrorInfo")) << "The player may still be typing a longer word";

    // While the player types, the reason stands only in the header. Enter moves it to the lines
    // that explain a refusal, and it must not be said in a second place at the same time.
    PressKey(Key::Enter);
    EXPECT_EQ(TextOf("Lines/Reason"), "There is no room for <b>PRY</b> on this board");
    EXPECT_FALSE(IsShown("ErrorInfo")) << "The reason should be shown only once";

    TypeLetters("e");  // the word could become PRYER
    EXPECT_EQ(LaidLetters(), "prye");
    // The rack has only one Y. The new word takes over the E that was typed last, and the P, the R
    // and the first Y go back to the rack, so that the Y can be laid again behind the E.
    TypeLetters("y");  // no word begins with PRYEY, but EYE is possible
    EXPECT_EQ(LaidLetters(), "ey");

    PressKey(Key::Back);
    TypeLetters("pry");
    PressKey(Key::Enter);
    PressKey(Key::Back);
    EXPECT_EQ(LaidLetters(), "") << "One Escape should remove the tiles and what is said about them";

    // The R and the Y still follow, but the O in the middle is missing. The message has to be
    // about that letter and not about room for PRY, which is only what is left of the typed word.
    TypeLetters("pory");
    EXPECT_EQ(TextOf("ErrorInfo"), "You have no <b>O</b> on your rack") << "The player hasn't typed PRY";
}

TEST_F(Match, ATypedWordGoesToItsBestPlaceOrTheClickedSquare) {
    ShowSeal(*this, {"p", "r", "e", "y", "s", "i", "i"});
    const Vec2 belowSeal = PositionOf(TileLayer::BOARD, SquareIndex(7, 8));
    Input::Post({Input::Event::Move, Input::Mouse, belowSeal});  // no word fits there

    TypeLetters("preys");
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);
    // The score of the best place is kept as the measure for the following steps: after a detour
    // it has to be reached again, and at a square of the player's choice it has to be lower.
    const int bestScore = Manager().PlayedTurn()->TurnScore;

    PressKey(Key::Backspace);
    EXPECT_EQ(LaidLetters().size(), 4u);

    // While the tile bag is open, the tiles are on the rack. The next letter closes it and brings them back.
    Tap("TileBag");
    Wait(1);
    EXPECT_EQ(LaidLetters(), "");
    TypeLetters("s");
    EXPECT_EQ(Manager().PlayedTurn()->TurnScore, bestScore);

    // From square 83, the word runs down over 98 to the E on 113, and on to 128 and 143. Four
    // tiles are laid, because that E is the one of SEAL.
    ClickSquare(*this, SquareIndex(8, 5));  // the word moves there, and runs down through the E
    EXPECT_EQ(LaidLetters(), "prys");
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);
    EXPECT_LT(Manager().PlayedTurn()->TurnScore, bestScore);
    EXPECT_EQ(LetterOn(SquareIndex(8, 5)), "p");

    PressKey(Key::Back);
    TypeLetters("yp");
    PressKey(Key::Enter);
    EXPECT_EQ(TextOf("Lines/Reason"), "<b>YP</b> is not in the dictionary")
        << "The typed word should be named, not YPE, which the tiles form with the E on the board";
    TypeLetters("preys");  // replaces the refused word
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);

    PressKey(Key::Back);
    // Escape has just removed the word. Square 0 touches nothing, so the click must not become the
    // beginning of the next word, which would then be invalid.
    ClickSquare(*this, 0);  // ignored, because no word can begin there
    TypeLetters("preys");
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);
}

TEST_F(Match, ABlankStandsForATypedLetterUntilTheWordIsComplete) {
    // The rack has no R, so the blank has to take its place. A blank is reported with the letter
    // that it stands for, which is why the laid letters read like the typed ones.
    ShowSeal(*this, {"p", " ", "e", "y", "s", "i", "i"});
    TypeLetters("preys");
    EXPECT_EQ(LaidLetters(), "preys");
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);
}

TEST_F(Match, TypingAMissingLetterNamesItAndKeepsTheWord) {
    ShowSeal(*this, {"p", "r", "i", "e", "y", "s", "i"});
    MovePointerAway();

    TypeLetters("q");
    EXPECT_EQ(RefusedLetter(), "Q");
    TypeLetters("pies");
    EXPECT_EQ(LaidLetters(), "pies") << "The missing Q should not keep the next word from its best place";
    PressKey(Key::Back);

    TypeLetters("dopric");
    EXPECT_EQ(LaidLetters(), "pri");
    EXPECT_EQ(RefusedLetter(), "C");
    TypeLetters("e");
    EXPECT_EQ(LaidLetters(), "prie");
    EXPECT_EQ(RefusedLetter(), "C")
        << "The C should still be named, not the score of a word that isn't meant";
    Tap("Play");
    Wait(0.5);
    EXPECT_EQ(TextOf("Lines/Reason"), "You have no <b>C</b> on your rack") << "Play should work like Enter";

    TypeLetters("preys");  // replaces the refused word
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);

    const std::string preys = LaidLetters();
    TypeLetters("ci");
    EXPECT_EQ(RefusedLetter(), "C");
    EXPECT_EQ(LaidLetters(), preys + "i") << "The other letters should be laid";

    // The first Backspace takes back the I, which was typed last, and the second the C, which has
    // no tile. Only the third one takes a tile of PREYS, its S.
    for (int letter = 0; letter < 2; ++letter) PressKey(Key::Backspace, 0.1);
    EXPECT_EQ(LaidLetters(), preys) << "Backspace should take back the C and the I";
    EXPECT_EQ(RefusedLetter(), "");
    PressKey(Key::Backspace, 0.3);
    EXPECT_EQ(LaidLetters().size(), preys.size() - 1);

    // After a look into the tile bag, Enter still names the missing letter instead of playing.
    TypeLetters("sc");
    Tap("TileBag");
    Wait(1);
    // The bag is still open when the arrow is pressed, and Escape then closes the bag. Neither may
    // make the board forget that a C was typed, or Enter would play PREYS.
    PressKey(Key::Down, 0.1);
    PressKey(Key::Back, 1);
    PressKey(Key::Enter);
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
}

TEST_F(Match, TypedLettersOnTheBoardCountOnlyForTheirOwnWord) {
    ShowSeal(*this, {"p", "r", "i", "e", "y", "s", "i"});
    MovePointerAway();

    // There is no A on the rack, but one in SEAL. So the letter isn't refused yet: the dots say
    // that the player may go on to type the rest of a word that contains it.
    TypeLetters("a");
    EXPECT_EQ(TextOf("TurnInfo"), "<b>A</b>…") << "The A may be the one on the board";
    PressKey(Key::Back);
    EXPECT_NE(TextOf("TurnInfo"), "<b>A</b>…");

    // The A and the L are read from the board, and only the P is laid. When Backspace takes that
    // away, nothing of the word is left to see, so PIES has to start afresh and not continue AL.
    TypeLetters("alp");
    PressKey(Key::Backspace, 0.3);
    TypeLetters("pies");
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID)
        << "With the last tile, the typed letters on the board should be forgotten, too";
    PressKey(Key::Back);

    TypeLetters("sealp");
    PressKey(Key::Backspace, 0.3);
    TypeLetters("er");
    EXPECT_EQ(LaidLetters(), "er") << "After the correction, the player has typed SEALER";
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);
    PressKey(Key::Back);

    TypeLetters("al");
    EXPECT_EQ(TextOf("TurnInfo"), "<b>AL</b>…") << "AL is a word, but the player hasn't laid a tile yet";
    // The arrow drops the typed letters that were found on the board. If they were kept, the next
    // word would still be read as the continuation of AL.
    PressKey(Key::Down, 0.1);
    EXPECT_NE(TextOf("TurnInfo"), "<b>AL</b>…") << "The arrow should let the word begin elsewhere";
    PressKey(Key::Back);
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());
}

// Of two missing letters, Enter first names the last one. Backspace takes back the letter that was named.
TEST_F(Match, TheWordIsPlayedWhenAllMissingLettersAreTakenBack) {
    ShowSeal(*this, {"p", "r", "i", "e", "y", "s", "i"});
    MovePointerAway();

    TypeLetters("cripesq");
    for (auto named : {"Q", "C"}) {
        // Each letter is named twice in a row. A repeated Enter must not play the word while two
        // letters are missing, nor right after the last one has been named. The arrow between them
        // takes the message away, so that the second Enter has to bring it back.
        for (int times = 0; times < 2; ++times) {
            PressKey(Key::Enter);
            EXPECT_EQ(TextOf("Lines/Reason"), Concat("You have no <b>", named, "</b> on your rack"));
            PressKey(Key::Down, 0.1);
        }
        PressKey(Key::Backspace, 0.1);
    }
    // With the Q and the C gone, the typed word is RIPES, for which all tiles are there. This
    // Enter has nothing left to name and plays it.
    Hand::Press(Key::Enter);
    AwaitState(TILES_ANIMATE);
}

TEST_F(Match, AWordCutOffByTheEdgeMovesAsAWhole) {
    const struct {
        std::vector<Text> rack;
        const char *typed, *laid;  // "<" is Backspace
    } cases[] = {
        {{"d", "i", "n", "n", "e", "r", "x"}, "dinner", "dinner"},
        {{"p", "a", "r", "t", "y", "s", "x"}, "party<s", "parts"},
    };
    auto referee = StartWithReferee();
    for (auto& [rack, typed, laid] : cases) {
        SCOPED_TRACE(typed);
        referee->Start({OwnUserId(), Referee::Opponent});
        referee->Player(0).Rack = {"s", "e", "a", "l", "x", "x", "x"};
        referee->Player(1).Rack = {"e", "a", "t", "h", "e", "r", "x"};
        ASSERT_TRUE(referee->manager->ProcessAction(referee->Word("seal", 7, 7)));
        // EATHER runs down below the L of SEAL, from row 8 to row 13 of column 10, and makes
        // LEATHER. It leaves only a few free rows at the bottom, which the test needs.
        ASSERT_TRUE(referee->manager->ProcessAction(referee->Word("eather", 10, 8, /*isVertical=*/true)));
        referee->Player(0).Rack = rack;
        ShowGame(DeepCopy(referee->game));
        AwaitRack();

        const std::string_view keys = typed;
        // If there is no "<", find() returns npos and substr() takes the whole text. For
        // "party<s", the word is "party".
        const std::string_view word = keys.substr(0, keys.find('<'));
        // The word begins beside the E or the R and runs down, but there is no room for all of it.
        const int square = SquareIndex(11, 7 + int(word.size()));
        // The first click sets the cursor, the second turns the word down. DINNER begins in row 13
        // and has room for two letters, PARTY begins in row 12 and has room for three.
        for (int clicks = 0; clicks < 2; ++clicks) ClickSquare(*this, square);
        TypeLetters(word);
        EXPECT_LT(LaidLetters().size(), word.size());

        // From column 5 of the last row, there are ten squares to the right. The letters that had
        // no room before have to be laid now, too, although only the first ones were on the board.
        ClickSquare(*this, SquareIndex(5, 14));
        EXPECT_EQ(LaidLetters(), word);
        if (word == keys) continue;

        PressKey(Key::Backspace);
        // What follows the "<" is typed after one Backspace: PARTY becomes PART and then PARTS.
        // This shows that the moved word can still be edited at its end.
        TypeLetters(keys.substr(word.size() + 1));
        EXPECT_EQ(LaidLetters(), laid);
    }
}

// Shows a match with the word SEAL on the board, and SOT running down from its S. The player is on turn. The
// rack has the letters of PURITY and an A, unless the test gives another one.
static void ShowSot(
    Match& match, Referee& referee, std::vector<Text> rack = {"p", "u", "a", "r", "t", "y", "i"}) {
    // Each call starts a new match with the same referee, so a test can come back to this board as
    // often as it likes. The O and the T lie on 127 and 142, below the S on 112.
    referee.Start({OwnUserId(), Referee::Opponent});
    referee.Player(0).Rack = {"s", "e", "a", "l", "x", "x", "x"};
    referee.Player(1).Rack = {"o", "t", "x", "x", "x", "x", "x"};
    ASSERT_TRUE(referee.manager->ProcessAction(referee.Word("seal", 7, 7)));
    ASSERT_TRUE(referee.manager->ProcessAction(referee.Word("ot", 7, 8, /*isVertical=*/true)));
    // The player's rack is replaced after both words, because their tiles were refilled from the
    // bag. With a fixed rack, a test knows exactly which letters are missing.
    referee.Player(0).Rack = std::move(rack);
    match.ShowGame(DeepCopy(referee.game));
    match.AwaitRack();
    MovePointerAway();
}

TEST_F(Match, LayingTilesByHandForgetsAMissingTypedLetter) {
    auto referee = StartWithReferee();
    ShowSot(*this, *referee);
    TypeLetters("q");
    EXPECT_EQ(RefusedLetter(), "Q");

    // Square 224 is the last one and touches no other tile. So the status can only be about the
    // lonely P, and the missing Q must no longer be mentioned when Play is clicked.
    LayTile("p", SquareIndex(14, 14));
    Tap("Play");
    Wait(0.5);
    EXPECT_EQ(RefusedLetter(), "");
    EXPECT_EQ(StatusOfWord(), PlayWordStatus::ERROR_NOT_BUILT_FROM_EXISTING_LETTERS);

    // The player lays the S by dragging or by clicking it. Then it doesn't matter that the Q was missing.
    for (bool isDragged : {true, false}) {
        ShowSot(*this, *referee, {"s", "u", "a", "r", "t", "y", "i"});
        // The cursor waits behind SEAL when the Q is typed. The S then completes SEALS, and Enter
        // has to play it at once, without naming the Q first.
        ClickSquare(*this, BehindSeal);
        TypeLetters("q");

        if (isDragged) {
            LayTile("s", BehindSeal);
        } else {
            // Slot 0 holds the S of this rack. The click lays it at the cursor, which has stayed
            // on its square because the Q got no tile.
            TapAt(PositionOf(TileLayer::RACK, 0));
            Wait(0.5);
        }
        Hand::Press(Key::Enter);
        AwaitState(TILES_ANIMATE);
    }
}

TEST_F(Match, BackspaceAlsoTakesBackLettersThatWereNotLaid) {
    ShowSeal(*this, {"h", "o", "u", "s", "e", "x", "i"});
    MovePointerAway();
    const std::pair<const char*, int> cases[] = {{"houz", 1}, {"houze", 2}};
    // In "houz", the last letter is the missing one, so one Backspace removes it without touching
    // a tile. In "houze", the E was laid after the Z, so the first Backspace takes the E and the
    // second the Z. Both leave HOU.
    for (auto [slip, backspaces] : cases) {
        TypeLetters(slip);
        for (int times = 0; times < backspaces; ++times) PressKey(Key::Backspace, 0.1);
        TypeLetters("se");

        EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID) << slip;
        EXPECT_EQ(WholeWord(), "house") << slip;
        PressKey(Key::Back);
    }
}

TEST_F(Match, AfterARefusedWordNewLettersAreLaidOrNamed) {
    auto referee = StartWithReferee();
    ShowSot(*this, *referee);
    const struct {
        const char *refused, *typed;
        const char* counts;  // the word that the tiles form then
        const char* named;  // the missing letter that Enter names
    } cases[] = {
        {"pu", "party", "party", ""},  // PUP is impossible with one P, so a new word begins
        {"tr", "ap", "trap", ""},  // continues the refused word
        {"tr", "apx", "trap", "X"},  // the same, with a missing letter
        {"tr", "app", "trap", "P"},  // TRAP is valid, so APP doesn't replace it
        {"pu", "bait", "ait", "B"},  // a new word, with a missing letter
        {"pu", "spay", "pay", "S"},  // there is no room beside the S on the board
    };
    for (auto& [refusedWord, typed, counts, named] : cases) {
        SCOPED_TRACE(typed);
        TypeLetters(refusedWord);
        // PU and TR are no words, so Enter refuses them and leaves their tiles on the board. What
        // is typed next decides whether they are continued or replaced.
        PressKey(Key::Enter);

        TypeLetters(typed);
        // The word is compared with the letters on the board included, while a missing letter
        // doesn't appear in it. For "bait", only AIT counts, and the B is what Enter names below.
        EXPECT_EQ(WholeWord(), Text(counts));
        EXPECT_EQ(StatusOfWord(), PlayWordStatus::VALID);

        if (*named) {
            PressKey(Key::Enter);
            EXPECT_EQ(TextOf("Lines/Reason"), Concat("You have no <b>", named, "</b> on your rack"));
        }
        PressKey(Key::Back);
    }

    TypeLetters("pu");
    PressKey(Key::Enter);
    Input::Post({Input::Event::Type, Input::Mouse, {}, {.code = ' '}});
    Wait(0.5);
    EXPECT_EQ(LaidLetters(), "") << "Space, too, takes back refused tiles";

    LayTile("p", SquareIndex(14, 14));
    // The A should continue the P that was laid by hand. But that lies on the last square, with
    // nothing to its right or below it, so the message says that there is no room here, not on the
    // whole board.
    TypeLetters("a");
    EXPECT_EQ(TextOf("ErrorInfo"), "There is no room for <b>A</b> here");
    PressKey(Key::Enter);
    EXPECT_EQ(TextOf("Lines/WayOut"), "Backspace takes it back");
}

TEST_F(Match, AMissingLetterStopsEnterOnlyInsideAWord) {
    auto referee = StartWithReferee();
    const struct {
        const char* typed;
        bool isNamed;  // Enter names the missing letter
        bool isRead;  // the player has had time to read that, so another Enter plays the word
    } cases[] = {
        {.typed = "zparty", .isNamed = false, .isRead = false},
        {.typed = "paxrty", .isNamed = true, .isRead = false},
        {.typed = "paxrty", .isNamed = true, .isRead = true},
    };
    for (auto& [typed, isNamed, isRead] : cases) {
        SCOPED_TRACE(typed);
        // The board is set up again for each case, because the case before ended by playing a
        // word.
        ShowSot(*this, *referee);
        TypeLetters(typed);

        // The second Enter comes too soon to play the word.
        for (int times = 0; isNamed && times < 2; ++times) {
            PressKey(Key::Enter);
            EXPECT_EQ(TextOf("Lines/Reason"), "You have no <b>X</b> on your rack");
            EXPECT_EQ(TextOf("Lines/WayOut"), "Backspace takes it back, Enter plays the rest");
        }
        // There are two ways on from the message: wait until it can have been read and let Enter
        // play PARTY without the X, or take the X back. A letter that wasn't named at all needs
        // neither.
        if (isRead) {
            Wait(1);
        } else if (isNamed) {
            PressKey(Key::Backspace, 0.1);
        }
        Hand::Press(Key::Enter);
        AwaitState(TILES_ANIMATE);
    }

    ShowSot(*this, *referee);
    TypeLetters("paxrtyz");
    // Each Enter is followed by 1.2 seconds, which is enough to read one message. Still the word
    // isn't played, because only the Z was named, and the X is missing as well.
    for (int times = 0; times < 2; ++times) PressKey(Key::Enter, 1.2);
    ASSERT_EQ(Manager().State(), READY_SELF_PLAYER)
        << "The player can't have read that the X is missing, too";
    EXPECT_EQ(TextOf("Lines/Reason"), "You have no <b>Z</b> on your rack");
    EXPECT_EQ(TextOf("Lines/WayOut"), "Backspace takes it back");

    ShowSot(*this, *referee, {"s", "u", "a", "r", "t", "y", "i"});
    ClickSquare(*this, SquareIndex(7, 10));  // below the T
    // The H is missing, and the S would come directly below the T if it were laid alone. Although
    // the H is the first typed letter, it stands behind SOT, so it isn't forgotten as a slip.
    TypeLetters("hs");
    PressKey(Key::Enter);
    EXPECT_EQ(TextOf("Lines/Reason"), "You have no <b>H</b> on your rack")
        << "SOTHS should not be played as SOTS";
}

// Presses the key that the character stands for: "<" is Backspace, ">" Enter and "~" Escape. All others are
// typed.
static void PressCharacter(RunningMatch& match, char character) {
    switch (character) {
        case '<': Hand::Press(Key::Backspace); break;
        case '>': Hand::Press(Key::Enter); break;
        case '~': Hand::Press(Key::Back); break;
        default: Hand::Type(std::string(1, character));
    }
    // One frame is enough for the key to arrive, but not for a long wait. So the next key may come
    // while the board is still busy, which some tests want.
    match.Frame();
}

// The same, with more that a player can do: "!" is a click on Play, "@" a click on a free square, "|" an
// arrow, and "#" a look into the tile bag.
static void PerformAction(RunningMatch& match, char action, std::mt19937& random) {
    if (action == '!') {
        Hand::Tap("Play");
        match.Frame();
    } else if (action == '@') {
        int square = 0;
        // Picks squares until one has no tile. The board has to have a free square, or the loop
        // wouldn't end.
        do {
            square = int(random() % (RowLength * RowLength));
        } while (!LetterOn(square).Empty());
        ClickSquare(match, square);
    } else if (action == '|') {
        Hand::Press(random() % 2 ? Key::Down : Key::Right);
        match.Frame();
    } else if (action == '#') {
        match.Tap("TileBag");
        match.Wait(1);
        // The arrow is pressed while the bag is open, and Escape closes it again. The waits let
        // the bag open and close, so that the tiles are back on the board when the caller compares
        // them.
        Hand::Press(Key::Down);
        match.Frame();
        Hand::Press(Key::Back);
        match.Wait(1);
    } else {
        PressCharacter(match, action);
    }
}

// The typed letters that the word lacks. Each letter of the word counts once.
static std::string MissingLetters(std::string word, std::string_view typed) {
    std::string missing;
    for (char letter : typed) {
        // The word is a copy, and each letter that is found is erased from it, so a second one
        // needs a second tile. For the word "trap" and the typed "app", the A and one P are found,
        // and the result is "p".
        if (const size_t at = word.find(letter); at != word.npos) {
            word.erase(at, 1);
        } else {
            missing += letter;
        }
    }
    return missing;
}

// Presses random keys and clicks, and opens the tile bag now and then. No tile may get lost, and a word that
// Enter plays must contain every letter that was typed for it.
TEST_F(Match, RandomKeysAndClicksNeverLoseATypedLetter) {
    auto referee = StartWithReferee();
    constexpr std::string_view words[] = {"party", "purity", "pay", "trap", "bait", "clap", "spay", "seat",
        "sealing", "platter", "air", "puree", "tapir", "xq"};
    // Begins as true so that the first round sets up a board. Later it is true only after a valid
    // word was played, as refused words leave the match as it was.
    bool isPlayed = true;
    const auto playConnection = DomainEvents::RegisterDomainEventHandler<WordPlayedEvent>(
        [&](auto& play) { isPlayed = play.Status == PlayWordStatus::VALID; });
    for (unsigned seed = 1; seed <= 24; ++seed) {
        // Reads the flag and clears it in one step. If the last round ended without a word, the
        // board is used again, and the loop below only takes back what is left on it.
        if (std::exchange(isPlayed, false)) ShowSot(*this, *referee);
        // One Escape may put down just a held-up tile or remove the cursor. It is pressed until
        // there is no turn left, so that each round begins without typed letters.
        while (Manager().PlayedTurn()) {
            Hand::Press(Key::Back);
            Frame();
        }
        // The generator is seeded with the number of the round. The same seed gives the same
        // sequence of numbers, and the list of actions in a failure message shows what was done.
        std::mt19937 random(seed);
        // All tiles that the player has in this round, in sorted order. As long as no word is
        // played, the rack and the laid tiles together have to give the same letters, whatever was
        // pressed.
        const std::string tiles = Sorted(Rack());

        std::string actions;  // what the player has done so far
        std::string typed;  // the letters since the last other action
        const auto act = [&](char action) {
            // The laid letters are kept from before the action, because a look into the bag takes
            // the tiles away and has to bring back the same ones.
            const std::string laid = LaidLetters();
            if (isPlayed || (action == '!' && laid.empty())) return;

            actions += action;
            PerformAction(*this, action, random);
            // A click on Play plays what the player sees, so only Enter needs all typed letters.
            if (action == '>' && isPlayed) EXPECT_EQ(MissingLetters(WholeWord().Str(), typed), "") << actions;
            if (action == '#') EXPECT_EQ(LaidLetters(), laid) << actions;
            if (!isPlayed) EXPECT_EQ(Sorted(LettersOnRack() + LaidLetters()), tiles) << actions;

            // Any other action may remove letters or begin a new word. From then on, it is only
            // sure that the letters typed after it belong to the word, so the list starts again.
            if (!std::isalpha(action)) {
                typed.clear();
            } else if (!LaidLetters().empty() || RefusedLetter().empty()) {
                typed += action;  // otherwise, the letter counts as a slip
            }
        };

        constexpr std::string_view otherActions = ">>>>>!<<<<@|#";  // each as often as it should occur
        // The limit is checked between words, so a round may have a few more than 40 actions. Only
        // the beginning of a word is typed, from one letter up to all. Two more actions follow on
        // average, as the inner loop goes on in two of three cases.
        while (!isPlayed && actions.size() < 40) {
            const auto word = words[random() % std::size(words)];
            const size_t length = 1 + random() % word.size();
            for (char letter : word.substr(0, length)) act(letter);
            while (random() % 3 > 0) act(otherActions[random() % otherActions.size()]);
        }
    }
}

TEST_F(Match, ANoRoomMessageNamesTheWholeTypedWord) {
    auto referee = StartWithReferee();
    referee->Start({OwnUserId(), Referee::Opponent});
    referee->Player(0).Rack = {"m", "i", "n", "e", "s", "x", "x"};
    referee->Player(1).Rack = {"r", "o", "u", "t", "e", "r", "x"};
    ASSERT_TRUE(referee->manager->ProcessAction(referee->Word("mines", 4, 7)));
    ASSERT_TRUE(referee->manager->ProcessAction(referee->Word("router", 2, 8)));
    referee->Player(0).Rack = {"p", "i", "x", "e", "e", "j", "n"};
    ShowGame(DeepCopy(referee->game));
    AwaitRack();

    TypeLetters("pixie");  // could run down through the I of MINES, but then comes the T of ROUTER
    EXPECT_EQ(LaidLetters(), "pix");
    EXPECT_EQ(TextOf("ErrorInfo"), "There is no room for <b>PIXIE</b> on this board");
    // PIX is only the part that could be laid. A score for it would look as if the typed word
    // could be played.
    EXPECT_EQ(Board().CurrentScorePip.AnimationState.Value(), ScorePipAnimationStates::HIDDEN)
        << "The word can't be played, so it has no score";
}

TEST_F(Match, AnInvalidWordIsNamedInFullEvenIfItDoesNotFit) {
    auto referee = StartWithReferee();
    referee->Start({OwnUserId(), Referee::Opponent});
    referee->Player(0).Rack = {"s", "e", "a", "l", "i", "n", "g"};
    ASSERT_TRUE(referee->manager->ProcessAction(referee->Word("sealing", 7, 7)));
    ASSERT_TRUE(referee->manager->ProcessAction(PassOf(Referee::Opponent)));
    referee->Player(0).Rack = {"c", "r", "z", "a", "x", "x", "x"};
    ShowGame(DeepCopy(referee->game));
    AwaitRack();

    // The pointer is above the N of SEALING, at column 12. To the right there are only three
    // squares, 12 to 14, and downwards the N is in the way. The four letters don't fit there, but
    // the message has to name all of them.
    Input::Post({Input::Event::Move, Input::Mouse, PositionOf(TileLayer::BOARD, SquareIndex(12, 6))});
    TypeLetters("crza");
    EXPECT_EQ(TextOf("TurnInfo"), "<b>CRZA</b> is not in the dictionary");

    PressKey(Key::Enter);
    EXPECT_EQ(TextOf("Lines/Reason"), "<b>CRZA</b> is not in the dictionary");
}

// Shows a match with the word CIVIC on the board. The opponent is on turn, and can make it CIVICS.
static void ShowCivic(Match& match, Referee& referee) {
    referee.Start({OwnUserId(), Referee::Opponent});
    referee.Player(0).Rack = {"c", "i", "v", "i", "c", "x", "x"};
    ASSERT_TRUE(referee.manager->ProcessAction(referee.Word("civic", 4, 7)));
    // Both racks are set after CIVIC was played, so that refilled tiles don't get between. The
    // opponent has only one useful letter, and the player's PRY finds no place until the S is
    // there.
    referee.Player(0).Rack = {"p", "r", "y", "x", "x", "x", "x"};
    referee.Player(1).Rack = {"s", "x", "x", "x", "x", "x", "x"};
    match.ShowGame(DeepCopy(referee.game));
    match.AwaitState(READY_OPPONENT_PLAYER);
    match.Wait(0.6);
}
// 7 * 15 + 9 = 114, one to the right of the last C on 113. The S of CIVICS goes here, so a player
// who has chosen this square before loses it.
constexpr int BehindCivic = SquareIndex(9, 7);

// The opponent lays the S of CIVICS, and the client learns of it.
static void PlayCivics(Referee& referee) {
    referee.ApplyActions({referee.Word("s", 9, 7)});
    referee.NotifyClient();
}

TEST_F(Match, ATypedWordIsCheckedAgainAfterTheOpponentsWord) {
    auto referee = StartWithReferee();
    ShowCivic(*this, *referee);
    // The player types while the opponent is on turn. PRY touches nothing, so it can't be played
    // yet, but its tiles stay on the board during the other turn.
    TypeLetters("pry");
    EXPECT_EQ(TextOf("TurnInfo"), "There is no room for <b>PRY</b> on this board");

    PlayCivics(*referee);  // the S lies right above the typed tiles
    AwaitRack();
    // With the S on 114, the column below it reads SPRY. The tiles haven't moved, so the board has
    // to check them again by itself, without another key.
    EXPECT_TRUE(TextOf("TurnInfo").starts_with("<b>SPRY</b> for ")) << TextOf("TurnInfo");
}

TEST_F(Match, BackspaceWaitsUntilTheOpponentsWordIsShown) {
    auto referee = StartWithReferee();
    ShowCivic(*this, *referee);
    TypeLetters("pry");

    Service<IPopupsService> popups;
    popups->OpenPopup(Make<GenericPromptPopup::Config>());
    AwaitPopup("GenericPrompt");

    // The word arrives while a popup is open, so the board doesn't show it yet. This creates the
    // moment that the test needs: the turn is known, but not on the board.
    PlayCivics(*referee);

    Hand::Press(Key::Back);
    AwaitNoPopup();
    Wait(0.3);
    // The popup is gone, but the opponent's word is still to be shown. The key is kept until then,
    // and it removes the Y only after the S has been laid.
    Hand::Press(Key::Backspace);
    EXPECT_TRUE(Board().HasTurnToShow());
    EXPECT_EQ(LaidLetters(), "pry") << "Backspace should wait until the opponent's word is shown";
    WaitUntil([] { return LaidLetters() == "pr"; });
    EXPECT_FALSE(Board().HasTurnToShow());
}

TEST_F(Match, AMissingLetterIsNamedAgainAfterTheOpponentsTurn) {
    auto referee = StartWithReferee();
    ShowCivic(*this, *referee);
    TypeLetters("prqy");
    // The wait after Enter is longer than the message needs to be read. Even so, only Backspace is
    // offered, since PRY without the Q can't be played at this moment.
    PressKey(Key::Enter, 1.5);
    EXPECT_EQ(TextOf("Lines/WayOut"), "Backspace takes it back");

    PlayCivics(*referee);
    AwaitRack();

    // The opponent's word has made SPRY possible, so the offer is new to the player. The first
    // Enter after it has to make the offer, although the Q was named before, and must not play
    // yet.
    PressKey(Key::Enter);
    ASSERT_EQ(Turns(), "PLAY *") << "The player hasn't been told yet that Enter plays SPRY";
    EXPECT_EQ(TextOf("Lines/WayOut"), "Backspace takes it back, Enter plays the rest");
}

TEST_F(Match, TypedLettersWithoutTilesAreForgottenAfterATurn) {
    auto referee = StartWithReferee();
    ShowCivic(*this, *referee);
    TypeLetters("cq");  // the C is on the board, and the Q is missing
    // There is a turn although no tile is laid, because the typed letters alone have something to
    // tell the player. After the opponent's word, that is out of date and has to be gone.
    EXPECT_TRUE(Manager().PlayedTurn());

    PlayCivics(*referee);
    AwaitTurn();
    EXPECT_FALSE(Manager().PlayedTurn());
}

TEST_F(Match, LettersTypedDuringTheScoreAnimationAreLaidLater) {
    ShowSeal(*this, {"p", "r", "i", "e", "y", "s", "i"});
    TypeLetters("preys");

    Hand::Press(Key::Enter);
    AwaitState(TILES_ANIMATE);
    TypeLetters("i", 0.1);
    EXPECT_EQ(Manager().State(), TILES_ANIMATE);
    WaitUntil([] { return LaidLetters() == "i"; });
}

TEST_F(Match, TypedLettersWaitUntilTheOpponentsWordIsShown) {
    StartMatch();
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitState(TILES_ANIMATE);

    // The tiles are taken from the rack after the word was laid, so the letters are ones that the
    // player still has.
    const auto rest = Board().Tiles.GetRackTiles();
    Hand::Type(rest.at(0)->Content);
    Wait(0.1);
    AwaitState(SYNC);
    // The second key comes in another state than the first. A long word may leave only one tile on
    // the rack, in which case there is nothing more to type.
    if (rest.size() > 1) Hand::Type(rest[1]->Content);
    WaitUntil([] { return !LaidLetters().empty(); });
    EXPECT_FALSE(Board().HasTurnToShow());
    AwaitTurn();
    PressKey(Key::Back);
}

TEST_F(Match, TypingInTheMenuShowsTheOpponentsWordFirst) {
    StartMatch();
    PlayWord();
    AwaitState(SYNC);
    Tap("Menu");
    WaitUntil([] { return Board().HasTurnToShow(); });
    Wait(3);

    Hand::Type(LettersOnRack().substr(0, 1));
    // The letter can only be laid when the menu is closed and the opponent's word has been shown.
    // So the key has to bring about both, and wait for them.
    WaitUntil([] { return !LaidLetters().empty(); });
    EXPECT_FALSE(Board().HasTurnToShow());
    PressKey(Key::Back);
}

TEST_F(Match, KeysPressedDuringTheOpponentsWordKeepTheirOrder) {
    const struct {
        std::optional<int> clickedBefore;
        const char* keys;  // see PressCharacter
        const char* laid;
        bool isPlayed;
    } cases[] = {
        {{}, "spry>", "", true},
        {{}, "spt<ry>xx", "xx", true},
        {{}, ">", "", false},
        {{}, "spr~y", "y", false},
        // The S takes the clicked square. So the word lies elsewhere, and Enter doesn't play it.
        {BehindCivic, "spry>", "pry", false},
    };
    auto referee = StartWithReferee();
    for (auto& [clickedBefore, keys, laid, isPlayed] : cases) {
        SCOPED_TRACE(keys);
        ShowCivic(*this, *referee);
        if (clickedBefore) ClickSquare(*this, *clickedBefore);

        PlayCivics(*referee);
        // The tiles are busy as soon as the S starts to be laid. All keys are pressed from then
        // on, so none of them may act before the animation is over.
        WaitUntil([] { return Board().Tiles.IsBusy.Value(); });
        for (char key : std::string_view(keys)) PressCharacter(*this, key);
        // Still nothing is laid, so all keys are waiting. Their order matters later: in
        // "spt<ry>xx", the T is taken back, SPRY is played, and the two X are laid afterwards.
        EXPECT_EQ(LaidLetters(), "");

        if (isPlayed) {
            // In these cases, the waiting Enter plays the word with the S that has just been laid.
            // The rack has no S, so SPRY is only possible with the one on the board.
            AwaitState(TILES_ANIMATE);
        } else {
            AwaitTurn();
            Wait(1);
        }
        // Laid letters after a played word have to wait once more, for its animation. That is why
        // they get up to ten seconds.
        WaitUntil([&] { return LaidLetters() == laid; }, 10);
        EXPECT_EQ(Turns(), isPlayed ? "PLAY * PLAY" : "PLAY *");
        EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());

        if (*laid) PressKey(Key::Back);  // otherwise, the tiles would also lie on the next board
    }
}

TEST_F(Match, ATypedWordDoesNotWasteABlank) {
    ShowSeal(*this, {"p", "l", "e", "a", "i", "i", " "});
    // With the blank as its S, PLEAS would score more behind SEAL. But the S on the board will do.
    TypeLetters("pleas");
    // PLEA goes above the S of SEAL, on the squares 52, 67, 82 and 97, and the S on 112 completes
    // the word. The blank stays on the rack.
    EXPECT_EQ(LaidLetters(), "plea");
}

TEST_F(Match, TheBoardFillsTheHeightOfAWideWindow) {
    UseNarrowWindow();
    StartMatch();
    const Vec2 before = PositionOf(TileLayer::BOARD, 0);
    const auto size = Screen::Size();
    EXPECT_FALSE(IsShown("BesideBoard/Card"));

    // The three windows are wide, nearly square and very wide. Width divided by height gives 1.78,
    // 1.33 and 2.37, so only the middle one is below 1.5 and may have a smaller board.
    for (Vec2 wide : {Vec2(1600, 900), {1200, 900}, {2560, 1080}}) {
        Display::OpenHidden(int(wide.x), int(wide.y));
        Wait(0.1);
        const Vec2 upper = PositionOf(TileLayer::BOARD, 0);
        const Vec2 lower = PositionOf(TileLayer::BOARD, SquareIndex(14, 14));
        const Vec2 rack = PositionOf(TileLayer::RACK, 0);
        const float leastShare = wide.x > 1.5f * wide.y ? 0.87f : 0.6f;
        // The height is measured from the middle of the first row to that of the last, which is 14
        // of 15 squares. Even a board as high as the window would only reach 0.93, so 0.87 is
        // close to the most that is possible.
        EXPECT_GT(upper.y - lower.y, leastShare * wide.y);
        EXPECT_GT(upper.x, 0);
        EXPECT_GT(rack.x, lower.x);
        EXPECT_LT(PositionOf(TileLayer::RACK, 6).x, wide.x);
        EXPECT_TRUE(IsShown("BesideBoard/Card"));
    }

    Display::OpenHidden(int(size.x), int(size.y));
    Wait(0.1);
    // The window has its old size again, and the board has to be where it was. A small tolerance
    // allows for rounding.
    EXPECT_LT((PositionOf(TileLayer::BOARD, 0) - before).Length(), 0.1f);
    EXPECT_FALSE(IsShown("BesideBoard/Card"));
}

TEST_F(Match, TheHistoryBesideTheBoardEndsWithAWholeTurn) {
    StartMatch();
    Display::OpenHidden(2560, 1080);
    Wait(0.1);
    const auto listedTurns = [] {
        return Hand::Find("BesideBoard/Card/Turns").GetInChildren<GameLedgerItemVM>().size();
    };
    PlayWord();
    EXPECT_EQ(listedTurns(), 1u) << "The player's own word should be listed at once";
    EXPECT_EQ(TextOf("Heading"), "Tobias’s turn");
    // The answer is known now but not shown. The list has to stay as it is, or it would give away
    // the word before the board does.
    WaitUntil([] { return bool(Board().OpponentTurnPending()); });
    EXPECT_EQ(listedTurns(), 1u) << "The opponent's word should be listed only when it is on the board";
    AwaitTurn();
    EXPECT_EQ(listedTurns(), 2u);

    auto& history = *Hand::Find("BesideBoard/Card/Turns").Get<GameLedgerVM>()->Model();
    // Shows a history of so many turns, of which the first has so many words. Returns how much of the list is
    // cut off at the bottom.
    const auto hiddenBelow = [&](size_t turns, size_t wordsOfOldest = 0) {
        history.GameLedgerItems.clear();
        while (history.GameLedgerItems.size() < turns) {
            history.GameLedgerItems.push_back(
                Make<GameLedgerItemModel>(*Service<ILexaroGameService>()->Self()));
        }
        while (history.GameLedgerItems.front()->Words.size() < wordsOfOldest) {
            history.GameLedgerItems.front()->Words.push_back(Make<StatWord>());
        }
        // The list was changed directly, so the view has to be told. Without this, it would still
        // show the turns from before.
        history.RaiseChange();
        Wait(0.1);
        return Hand::Find("BesideBoard/Card/Turns/Scroller").Get<RectMask>()->padding->bottom;
    };
    const float cut = hiddenBelow(40);
    EXPECT_GT(cut, 0) << "The list should end with a whole turn";
    // Eleven turns fit, so nothing is cut off. From the twelfth on, the list is longer than its
    // place, and the cut has to be the same for 12 and for 40 turns, as it depends only on the
    // height of a turn.
    EXPECT_EQ(hiddenBelow(11), 0) << "All turns should have room";
    EXPECT_EQ(hiddenBelow(12), cut) << "The cut should not depend on the number of turns";
    EXPECT_LT(hiddenBelow(4, 20), 56) << "Of a long turn, as many words should be shown as have room";
}

TEST_F(Match, ABlankKeepsItsLetterWhenTheMatchIsReopened) {
    auto referee = StartWithReferee();
    referee->Start({OwnUserId(), Referee::Opponent});
    referee->Player(0).Rack = {"a", "t", " ", "e", "r", "i", "n"};
    ShowGame(DeepCopy(referee->game));
    AwaitRack();

    LayTile("c", StarSquare, /*asBlank=*/true);  // no other tile is moved after this one

    // The record is the same as before and knows only a blank on the rack. The letter can
    // therefore only come from what the client remembered when the tile was laid.
    ShowGame(DeepCopy(referee->game));
    AwaitTurn();
    EXPECT_EQ(LetterOn(StarSquare), "c");
}

TEST_F(Match, EnterDoesNotPlayABlankWithoutALetter) {
    ShowSeal(*this, {"p", "r", "e", "y", "i", "i", " "});
    // The slot of the blank is found by its "_" in the rack. As soon as the tile lies behind SEAL,
    // the player is asked for its letter.
    Drag(PositionOf(TileLayer::RACK, int(Rack().find('_'))), PositionOf(TileLayer::BOARD, BehindSeal));
    AwaitNode("Lexaro_BlankTile/Card/Letters");
    Wait(0.5);

    // Enter comes while the letter is still to be chosen, and has to be ignored. The S then goes
    // to the blank instead of laying a tile, so SEALS is on the board but not played.
    PressKey(Key::Enter, 0.1);
    TypeLetters("s", 1);
    EXPECT_EQ(LaidLetters(), "s");
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
}

TEST_F(Match, TheBackKeyClosesOneThingAtATimeAndAsksToLeave) {
    StartMatch();
    const auto id = Board().GameId();

    const auto expectToClose = [this](const char* node) {
        Wait(0.5);
        EXPECT_TRUE(IsShown(node)) << node;
        PressKey(Key::Back);
        EXPECT_FALSE(IsShown(node)) << node;
    };

    ChooseInMenu({"Pass"});
    // The confirmation lies above the menu. The first Escape closes only that, and the menu is
    // still there for the second.
    expectToClose("ConfirmPass");
    expectToClose("Pass");

    // The player is dragging a tile to the star.
    const Vec2 from = PositionOf(TileLayer::RACK, 0);
    const Vec2 to = PositionOf(TileLayer::BOARD, StarSquare);
    // The tile is picked up and moved to the star, but not released. The stop halfway makes it a
    // drag and not a jump.
    for (auto [kind, position] : {std::pair(Input::Event::Move, from), {Input::Event::Down, from},
             {Input::Event::Move, (from + to) / 2}, {Input::Event::Move, to}}) {
        Input::Post({kind, Input::Mouse, position});
        Frame();
    }

    Hand::Press(Key::Back);
    // The button is released over the star after Escape. As the drag has ended, this must not drop
    // the tile there.
    Input::Post({Input::Event::Up, Input::Mouse, to});
    Wait(0.5);
    EXPECT_FALSE(Board().Tiles.DirtyTiles) << "Escape should put the dragged tile back";
    Service<IPopupsService> popups;
    EXPECT_FALSE(popups->IsPopupOpen());

    // Nothing is left to close or take back, so now the question appears. Another Escape answers
    // it with no, and after the next one, Button1 leaves the match.
    Hand::Press(Key::Back);
    AwaitPopup("GenericPrompt");
    Hand::Press(Key::Back);
    AwaitNoPopup();
    EXPECT_TRUE(IsOnBoard());

    Hand::Press(Key::Back);
    Tap("Button1");
    WaitUntil([] { return !IsOnBoard(); });

    EnterGame(id);
    Tap("Header/Back");
    WaitUntil([] { return !IsOnBoard(); });
}

TEST_F(Match, ContinuesAfterLeavingAndAfterACrash) {
    StartMatch();
    auto id = Board().GameId();
    PlayWord();
    AwaitState(SYNC);
    int ownTiles = TilesOnBoard();
    auto rack = Rack();

    // The player leaves before the opponent's word is shown.
    Tap("Header/Back");
    WaitUntil([] { return !IsOnBoard(); });

    // The match is entered again before the answer was shown. It has to be still pending, with the
    // old rack, so that the player sees the word being laid and doesn't find it there already.
    EnterGame(id);
    EXPECT_TRUE(Board().OpponentTurnPending());
    EXPECT_EQ(Rack(), rack);
    AwaitTurn();
    EXPECT_GT(TilesOnBoard(), ownTiles);
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());

    // The client ends before the server has taken the word.
    ASSERT_TRUE(LayWord());
    // The server fails the next requests for matches, and the client is closed during the
    // animation. The word is played, but nobody except the client knows about it. After the start,
    // it has to be sent again.
    ControlServer("route=hxgame&faults=503,503,503");
    Tap("Play");
    AwaitState(TILES_ANIMATE);
    Quit();
    Start();
    EnterGame(id);
    WaitUntil([] { return Turns() == "PLAY * PLAY *"; });
    AwaitTurn();

    // The client starts again by itself.
    PlayWord();
    // The disk cache is kept, as it would be when the client restarts itself. The second of
    // waiting lets the old services end, so that IsComplete() is asked about the new start.
    Service<ITeardownService>()->Teardown("test", /*clearDiskCache=*/false);
    Wait(1);
    WaitUntil([] { return Service<IStartupService>()->IsComplete(); });
    EnterGame(id);
    WaitUntil([] { return Turns() == "PLAY * PLAY * PLAY *"; });
    AwaitTurn();
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
}

TEST_F(Match, TilesLaidAheadKeepTheirScoreAfterReopening) {
    const auto referee = StartWithReferee();
    referee->Start({Referee::Opponent, OwnUserId()});
    // The match is opened twice from the same record, on the opponent's turn. Only the first time
    // the player lays a word. The second time, the tiles have to come back by themselves, with
    // their score and the button to take them back.
    for (bool isBack : {false, true}) {
        ShowGame(DeepCopy(referee->game));
        AwaitState(READY_OPPONENT_PLAYER);
        Wait(0.6);

        if (!isBack) ASSERT_TRUE(LayWord());
        Wait(0.3);

        EXPECT_GT(Board().CurrentScorePip.Score, 0) << isBack;
        EXPECT_EQ(TextOf("ShuffleRecall"), "Recall") << isBack;
    }
}

TEST_F(Match, ContinuesAfterAMinuteWithoutTheServer) {
    StartMatch();
    ASSERT_TRUE(LayWord());
    RefuseRequests();

    Tap("Play");
    AwaitState(TILES_COMPLETE);
    // A short delay is nothing that the player has to know about. The notice has to appear only
    // when the word has been waiting for longer.
    EXPECT_FALSE(IsShown("UnsentNotice"));

    AwaitState(READY_OPPONENT_PLAYER);
    // 240 frames of a quarter of a second make 60 seconds. The long frames keep the test quick
    // while the time for new attempts passes.
    for (int i = 0; i < 240; ++i) Frame(0.25);  // a minute
    EXPECT_TRUE(IsShown("UnsentNotice"));
    EXPECT_EQ(Turns(), "PLAY");

    ControlServer("faults=");
    AwaitTurn();
    EXPECT_FALSE(IsShown("UnsentNotice"));
    EXPECT_EQ(Turns(), "PLAY *");
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
}

TEST_F(Match, ANoticeAppearsIfTheServerLosesAMove) {
    StartMatch();
    ASSERT_TRUE(LayWord());
    // The word fails eleven times. Then the server answers when it is asked about the match, but the word
    // fails again.
    std::string faults = "500";
    // Ten more failures follow the first, which makes the eleven. The faults are limited to the
    // address of this match, so that other requests don't use them up.
    for (int i = 0; i < 10; ++i) faults += ",500";
    faults += ",twice,500";
    ControlServer(Concat("route=hxgame/", Board().GameId(), "&faults=", faults));
    Tap("Play");

    WaitUntil([] { return IsShown("Toast"); }, 600);
    Wait(1.5);

    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
    // The board goes back to what the server knows, which is a match without any word. Then it is
    // the player's turn again.
    EXPECT_EQ(TilesOnBoard(), 0);
    EXPECT_TRUE(TextOf("Toast").starts_with("A move was lost")) << TextOf("Toast");
}

TEST_F(Match, ContinuesWhenTheClockIsSetBack) {
    StartMatch();
    for (int day = 0; day < 2; ++day) {
        PlayWord();
        AwaitState(READY_OPPONENT_PLAYER);
        AwaitTurn();
        // The clock goes back by a whole day after each round. The second round therefore happens
        // earlier than the first, and its turns must not be taken for old ones.
        Skip(TimeSpan::FromDays(-1));
    }
    EXPECT_EQ(Turns(), "PLAY * PLAY *");
    WaitUntil([] { return Clock::Instance()->ServerTime() < DateTime::UtcNow().AddMinutes(1); });
}

TEST_F(Match, AFullDiskIsReportedAndNoMoveIsLost) {
    allowsClientErrors = true;
    StartMatch();
    ControlServer("disk=full");

    PlayWord();
    AwaitNode("Dialog");
    EXPECT_TRUE(TextOf("Dialog").starts_with("Your disk is full"));

    Tap("Dialog/Box/Accept");
    // The player has accepted the message, and the disk stays full for another minute. In this
    // time, the message must not come back, and the word has to be kept.
    Wait(60);
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());
    EXPECT_EQ(Turns(), "PLAY");

    ControlServer("disk=free");
    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY *");
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
}

TEST_F(Match, AdsAndQuestsThatNeverEndDoNotBlockTheTurn) {
    struct Ads : IBoardAdsController {
        // The answer is not called, as if the ad never ended. The turn can only go on if the board
        // stops waiting by itself. The quests below do the same.
        void ShowAd(Lexaro::GameMode, Answer<>) override {}
        void IncrementTurnOpportunities(const GameDetailDto&) override {}
        bool ShowsBanner(const GameDetailDto&) const override { return false; }
    };
    struct Quests : QuietQuests {
        void ShowPopup(Answer<>) override {}
    };
    settings["match-prizes-at-its-end"] = "false";  // quests are shown after each word, too
    StartMatch();
    // The services are replaced after the match has started, so the start is not affected. From
    // now on, whoever asks for them gets these.
    CommonServiceFactory::Register<IBoardAdsController, Ads>();
    CommonServiceFactory::Register<IQuestService, Quests>();

    PlayWord();
    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY *");
}

TEST_F(Match, NoQuestPopupDelaysTheResultAfterTheLastWord) {
    struct Quests : QuietQuests {
        void ShowPopup(Answer<> done) override {
            ++popupCount;
            done();
        }
        int popupCount = 0;
    };
    settings["express-module-config"] = R"({"TurnLimit": 4})";
    settings["match-prizes-at-its-end"] = "false";  // quests are shown after each word, too
    StartMatch(Lexaro::GameMode::EXPRESS);
    // The same object is registered and kept here, so that its count can be read. In the test
    // above, only the type was registered, because nothing is asked of it.
    auto quests = Make<Quests>();
    CommonServiceFactory::Register<IQuestService>(quests);

    // The limit of four turns leaves two for each player. After the first word, the popup appears
    // once. The second word is the last, and the count has to stay at 1.
    for (int word : {1, 2}) {
        PlayWord();
        AwaitTurn();
        EXPECT_EQ(quests->popupCount, 1) << word;
    }

    EXPECT_TRUE(Board().IsGameOver());
    EXPECT_EQ(TextOf("Heading"), "Game over");
}

TEST_F(Match, AResetDuringTheWordAnimationShowsTheRecord) {
    StartMatch();
    PlayWord();

    // The reset comes while the word is still moving. Steps of the old animation that are yet to
    // come must not change the board that is now built from the record, which the wait below gives
    // them time for.
    LexaroBoardResetEvent::Raise(Board().Rules().Game, true);
    AwaitTurn();
    Wait(3);

    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
    EXPECT_EQ(Rack().find('.'), std::string::npos);
}

TEST_F(Match, ContinuesIfTheServerRefusesAResignation) {
    const auto referee = StartRefereedMatch(*this);
    auto before = DeepCopy(referee->game);
    // The copy is from before the resignation, but has a higher version. So it counts as newer
    // than what the client has, and replaces the match that the client believes to be over.
    before->Version += 10;

    ChooseInMenu({"Resign", "ConfirmResign"});
    AwaitState(ROUND_OVER);

    Service<ILexaroGameService>()->Match()->UpdateRecord(before);
    Wait(5);
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
    EXPECT_TRUE(LayWord());
}

TEST_F(Match, ThreePlayersTakeTurnsAndAnotherMatchCanFollow) {
    settings["opponents-seconds-a-word"] = "[0, 0]";  // both opponents answer at once
    StartWithSeed(1007);
    // The match that follows is created first, with the seed of the start. Only then is the server
    // given another seed for the match of three, so each has its own fixed tiles.
    auto next = CreateGame();
    Wait(1);  // until no earlier request can use the new seed
    ControlServer("seed=7");
    EnterGame(CreateGame(Lexaro::GameMode::MODERN, {Amina, Henrik})->GameId);
    const auto& tileStyle = Service<LexaroManifestService>()->TileConfig().OpponentTile;
    const Text styleOfAmina = tileStyle->archive;

    PlayWord();
    AwaitState(READY_OPPONENT_PLAYER);
    Wait(2.2);
    // Both answers are in the record at once, but the board shows them one after the other. After
    // 2.2 seconds, there has to be at least one tile that isn't shown yet.
    EXPECT_LT(TilesOnBoard(), TilesInRecord());

    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY * *");
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
    EXPECT_EQ(tileStyle->archive, styleOfAmina) << "The header counts the tiles of the next opponent again";

    EnterGame(next->GameId);
    // The board of the other match is empty, so no tile of the match before may be left on it.
    EXPECT_EQ(TilesOnBoard(), 0);
    PlayWord();
    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY *");
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
}

TEST_F(Match, APlayerCanLeaveAGameOfThreeEvenOffline) {
    Start();
    for (bool isOnline : {true, false}) {
        auto id = CreateGame(Lexaro::GameMode::MODERN, {Amina, Henrik})->GameId;
        EnterGame(id);

        // Only the requests for matches are refused. The match has been created and entered
        // before, so what is tested is just the way out.
        if (!isOnline) RefuseRequests("hxgame");
        ChooseInMenu({"Resign"});
        Tap("Leave");
        Wait(1);
        // While the resignation is on its way, the board is busy, and the player can't lay
        // anything. After a while, the match has to close even without an answer.
        if (!isOnline) EXPECT_TRUE(Board().Tiles.IsBusy);
        WaitUntil([] { return !IsOnBoard(); }, 60);

        ControlServer("faults=");
        // The action has been kept and is sent once the server answers again. Only then can the
        // server know that the player, who is in the first seat, has left.
        WaitUntil([&] { return !Service<IGameDataService>()->HasPendingAction(id); }, 120);
        auto own = GetParcel<ClassicLexaroDataParcel>(GameOnServer(id)->Data)->Players[0];
        EXPECT_EQ(own.As<LexaroPlayerStateDataParcel>()->Status, LexaroPlayerStatus::Left);
    }
}

TEST_F(Match, AnOpponentWhoLeavesIsNamedAndSkipped) {
    const auto referee = StartRefereedMatch(*this, {Amina, Henrik});
    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitState(READY_OPPONENT_PLAYER);
    Wait(0.5);

    // It isn't this player's turn when he leaves. The match goes on between the others, so after
    // the banner the heading has to name the opponent who was on turn all the time.
    referee->ApplyActions({TestGame::By(Henrik, Make<PlayerLeaveByResignOutOfTurnAction>())});
    referee->NotifyClient();
    Wait(0.5);
    EXPECT_EQ(TextOf("Banner/Title"), "Henrik has left the game");

    Wait(3);
    EXPECT_EQ(TextOf("Top/Heading"), "Amina’s turn");
    referee->ApplyActions({PassOf(Amina)});
    referee->NotifyClient();
    AwaitTurn();
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
}

TEST_F(Match, TheLastRemainingPlayerWins) {
    const auto referee = StartRefereedMatch(*this, {Amina, Henrik});
    referee->ApplyActions({TestGame::By(Amina, Make<PlayerLeaveByResignOutOfTurnAction>())});
    // The two opponents leave in different ways, by resigning and by rejecting the match. Both
    // have to count, so that the player is the only one left and wins without a word.
    referee->ApplyActions({TestGame::By(Henrik, Make<PlayerLeaveByRejectAction>())});
    referee->NotifyClient();

    AwaitState(ROUND_OVER);
    EXPECT_EQ(Service<ILexaroTurnService>()->GameDetailDto()->WinningPlayerId, OwnUserId());
}

TEST_F(Match, ThePlayerCanKeepTypingWhenAnOpponentLeaves) {
    const auto referee = StartRefereedMatch(*this, {Amina, Henrik});
    referee->ApplyActions({TestGame::By(Amina, Make<PlayerLeaveByResignOutOfTurnAction>())});
    referee->NotifyClient();
    Wait(1);

    const Text letter = Board().Tiles.GetRackTiles()[0]->Content;
    // The news of the player who left has already been shown when the letter is typed. It must not
    // have taken the turn or the keyboard away.
    Hand::Type(letter);
    Wait(0.5);
    EXPECT_EQ(LaidLetters(), letter.Str());
    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitState(READY_OPPONENT_PLAYER);
}

TEST_F(Match, AnOpponentsScoreRisesOnlyWhenTheWordIsShown) {
    const auto referee = StartWithReferee();
    referee->Start({OwnUserId(), Amina, Henrik});
    // The match isn't started by StartRefereedMatch(), because the rack of the opponent has to be
    // set before the client gets its copy.
    referee->game->GameMode = Lexaro::GameMode::MODERN;
    referee->Player(1).Rack = {"s", "e", "a", "t", "e", "e", "e"};
    ShowGame(DeepCopy(referee->game));
    AwaitTurn();
    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitState(READY_OPPONENT_PLAYER);
    Wait(0.5);

    // The menu is open while both opponents make their turns.
    Tap("Menu");
    Wait(0.5);
    const std::string before = TextOf("Top/Heading");
    referee->ApplyActions({referee->Word("seat", 6, 7)});
    referee->NotifyClient();
    // With this pass, it is the player's turn again in the record. But the menu has been open all
    // the time, so the heading and the score must still be those from before SEAT.
    referee->ApplyActions({PassOf(Henrik)});
    referee->NotifyClient();
    Wait(1);
    ASSERT_TRUE(Board().HasTurnToShow());
    EXPECT_EQ(TextOf("Seats/Opponent/Score"), "0");
    EXPECT_EQ(TextOf("Top/Heading"), before);

    Tap("Close");
    WaitUntil([] { return TilesOnBoard() == 4; });
    AwaitTurn();
    // The four tiles are on the board and the turn has been shown. Only now may the score be the
    // one that the referee has counted.
    EXPECT_EQ(TextOf("Seats/Opponent/Score"), Concat(referee->game->Players[1]->Score));
}

TEST_F(Match, AWordClickedInTheHistoryIsExplainedFirst) {
    UseNarrowWindow();  // in which the history is a panel
    ShowSeal(*this, {"o", "x", "i", "i", "i", "i", "i"});
    LayTile("o", SquareIndex(7, 8));
    LayTile("x", SquareIndex(8, 8));
    Tap("Play");
    AwaitState(READY_OPPONENT_PLAYER);
    Tap("History");
    Wait(0.5);
    const size_t words = Hand::Find("Turn").GetInChildren<LedgerWordVM>().size();
    // The O lies below the S of SEAL and the X below its E. So one play makes three words: OX in
    // the row, and SO and EX in the columns.
    ASSERT_EQ(words, 3u);

    for (size_t i = 0; i < words; ++i) {
        const auto& word = *Hand::Find("Turn").GetInChildren<LedgerWordVM>()[i];
        std::string letters;
        for (auto& letter : word.Model()->Letters) letters += letter->Letter.View();
        // Each word is tapped at its own middle and the heading compared with its letters. An
        // explanation that began with the main word each time would fail for the other two.
        TapAt(Hand::Middle(*word.node));
        AwaitNode("Meaning");
        EXPECT_EQ(TextOf("Definition/Heading/Word"), letters);
        PressKey(Key::Back);
    }
}

TEST_F(Match, EndsIfTheOpponentResignsBeforeTheFirstWord) {
    Start();
    // The opponent is a second client with an account of its own on the same server. So the
    // resignation reaches the player over the server, as it would from another device.
    Server::Testing::Client ben(Service<NetworkService>()->BaseUrl);
    const Text id = CreateGame(Lexaro::GameMode::MODERN, {ben.Register("Benedict")->Id})->GameId;
    EnterGame(id);
    AwaitTurn();

    ProcessEventsRequest turn;
    // The UserId of a final action is the winner's.
    turn.Actions = {TestGame::By(OwnUserId(), Make<OutOfTurnResignAction>())};
    turn.Actions[0]->Id = "end";
    ASSERT_TRUE(ben.Post<GameDetailDto>("hxgame/" + id.Str(), turn));

    AwaitState(ROUND_OVER);
    // The match ended before a word was played, so it has to disappear from the player's list as
    // well.
    EXPECT_FALSE(Service<IGameDataService>()->GetGameById(id));
}

TEST_F(Match, AnalyticsReceiveEachActionOnce) {
    StartMatch(Lexaro::GameMode::MODERN);
    Service<ILexaroProfileService>()->Self()->Stats->UserStats.Set("Elo", 48);
    std::vector<Value::Map> actions;
    std::vector<Text> refusedWords;
    auto connection =
        Service<IDataEventService>()->Subscribe<AnalyticsEvent>([&](const AnalyticsEvent& event) {
            if (event.GetAnalyticsEventName() == "game_action") actions.push_back(event.ToEventSpec());
            if (event.GetAnalyticsEventName() == "game_invalid_word_submitted") {
                refusedWords.push_back(event.ToEventSpec().Get("word").As<Text>());
            }
        });

    for (int i = 0; i < 7; ++i) {
        // The first tile of the rack is taken seven times, since each move makes another one the
        // first. They come to the squares 112 to 118 as they happen to be on the rack, which is
        // meant to be no word.
        Board().Tiles.GetRackTiles()[0]->Move(StarSquare + i, TileLayer::BOARD, TileAnimationType::SNAP);
    }
    Tap("Play");
    EXPECT_EQ(refusedWords.size(), 1u);
    // The refused tiles are taken back, so that the next word can be laid with the full rack.
    Board().Tiles.RackRecall(TileAnimationType::SNAP);
    Wait(0.5);

    Board().Boosts.UseOnce(*Service<ILexaroGameService>()->Boosts().GetBoostByType(BoostType::WordSpyBoost));
    PlayWord();
    AwaitTurn();
    ASSERT_EQ(actions.size(), 2u);
    EXPECT_TRUE(actions[0].Get("boost_usage").As<Text>().Str().starts_with(R"({"offer":{"highest_score")"));
    EXPECT_TRUE(
        actions[1].Get("boost_usage").As<Text>().Str().starts_with(R"({"boost_type":"WordSpyBoost")"));
    // The second action belongs to the played word. Its score has to be the player's whole score,
    // because no other word has counted in this match.
    EXPECT_EQ(actions[1].Get("score_earned").To<int>(), Service<ILexaroGameService>()->Self()->Score);
    EXPECT_EQ(actions[1].Get("player_elo").To<int>(), 48);
}

TEST_F(Match, EndsOnlyWhenTheServersRecordSaysSo) {
    const auto referee = StartRefereedMatch(*this);
    const auto announceEnd = [&](const char* gameId) {
        auto status = Make<ValueContextMessageDto>();
        status->Value = "GAME_ENDED";
        status->Context = gameId;
        PeerDataUpdaterEvent event;
        event.Channel = "GAME";
        event.Message = status;
        DomainEvents::Raise(event);
        Wait(3);
    };
    // The message comes while the match goes on. The board has to look at the record and must not
    // end just because it was told so.
    announceEnd("g1");
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);

    referee->manager->ForfeitOutOfTurn(Referee::Opponent);
    referee->ApplyActions({});
    // The match is over now, but the message is about another one. It has to be ignored, and only
    // the same message with the right ID ends this match.
    announceEnd("another");
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
    announceEnd("g1");
    AwaitState(GAME_OVER);
}

TEST_F(Match, AnOpponentsTurnIsShownAfterAPopupIsClosed) {
    const auto referee = StartRefereedMatch(*this);
    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitState(READY_OPPONENT_PLAYER);
    Wait(0.5);

    Service<IPopupsService>()->OpenPopup(Make<GenericPromptPopup::Config>());
    // The client isn't told about this turn, so the board has to ask for it.
    referee->ApplyActions({PassOf(Referee::Opponent)});
    // Twelve seconds give the board time to ask for the turn by itself. The popup is still open,
    // so the turn is known then, but waits to be shown.
    Wait(12);
    EXPECT_EQ(Turns(), "PASS *");
    EXPECT_TRUE(Board().HasTurnToShow());

    Service<IPopupsService>()->DestroyAllPopups();
    AwaitTurn();
    ASSERT_EQ(Manager().State(), READY_SELF_PLAYER);

    ASSERT_TRUE(LayWord());
    referee->manager->ForfeitOutOfTurn(Referee::Opponent);
    referee->ApplyActions({});
    referee->NotifyClient();
    AwaitState(ROUND_OVER);
    Wait(0.4);
    // Both players have only passed, so no tile belongs on the board. The word that was laid but
    // not played must not be left on it at the end.
    EXPECT_EQ(TilesOnBoard(), 0);
    AwaitState(GAME_OVER);
}

TEST_F(Match, TheScholarKeepsTheOpponentsWordAfterAPass) {
    auto referee = StartWithReferee();
    referee->Start({Referee::Opponent, OwnUserId()});
    referee->ApplyActions({referee->Word("hold", 5, 7)});
    ShowGame(DeepCopy(referee->game));
    AwaitTurn();
    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitState(READY_OPPONENT_PLAYER);

    Manager().OnLexaroScholarPressed();
    auto& tiles = Board().Tiles;
    WaitUntil([&] { return !tiles.GetTilesOfLayer(TileLayer::GHOST).empty(); });
    WaitUntilStill();

    for (auto& tile : tiles.GetTilesOfLayer(TileLayer::BOARD)) {
        EXPECT_NE(tile->AnimateState, TileAnimationType::INTRO_FADEOUT);
        // GHOST holds the tiles that the scholar shows in addition. None may lie on a square that
        // has a tile of the opponent's word, because one would hide the other.
        EXPECT_FALSE(tiles.GetTile(tile->Index, TileLayer::GHOST));
    }
}

// The tiles of the best word that a computer player finds, or none.
static std::vector<Ref<TransferTile>> BestTiles(
    const std::vector<Text>& letters, const ClassicLexaroDataParcel& match) {
    AdjustableBot bot(1);
    const auto rack = BotMoveHelper::CreateRack(GameLocale::English_US, letters);
    // The bot needs the rack, the layout and the tiles on the board before it runs. What it finds
    // is turned into the form that a play action takes.
    bot.Initialize(rack, match.BoardLayout, match.BoardState);
    return BotMoveHelper::ToTransferTiles(bot.Run(GameLocale::English_US).tileSubmissions);
}

// Shows a timed match in which each player has two turns.
static auto StartDuel(Match& match) {
    auto referee = match.StartWithReferee();
    auto time = Make<TimeLimitDataParcel>();
    time->TimeLimit = 12'000;  // milliseconds
    time->TimeLimitConfirmationBuffer = 5'000;
    time->PassOnExpireTurnLimit = 2;
    auto turns = Make<TurnLimitDataParcel>();
    // The limit counts the turns of both players together, so four of them leave two for each.
    turns->TurnLimit = 4;
    referee->Start({OwnUserId(), Referee::Opponent}, {}, {time, turns});
    referee->game->GameMode = Lexaro::GameMode::DUEL;
    match.ShowGame(DeepCopy(referee->game));
    // Returns as soon as the round is announced. The tests wait for the rack themselves before
    // they lay anything.
    match.AwaitState(TIMED_ROUND_START);
    return referee;
}

TEST_F(Match, ReturningToADuelShowsTheAnswerAndRunningClock) {
    auto referee = StartDuel(*this);
    AwaitRack();
    PlayWord();
    AwaitState(READY_OPPONENT_PLAYER);
    Wait(0.5);

    // The opponent answers while the player is away.
    const int laid = TilesOnBoard();
    auto play = Make<PlayTilesAction>();
    // The opponent's word is found with the referee's record and not with the one of the client,
    // so it fits the tiles that the opponent really has.
    play->Tiles = BestTiles(referee->Player(1).Rack, referee->Data());
    ApplicationPauseEvent::Raise(true);
    referee->ApplyActions({TestGame::By(Referee::Opponent, play)});
    // The client comes back without having been notified, and gets a single frame. In this time,
    // the answer has to be fetched and laid at once, not played as an animation, because the clock
    // of the player is running.
    ApplicationPauseEvent::Raise(false);
    Frame();
    EXPECT_EQ(Manager().State(), READY_SELF_PLAYER);
    EXPECT_EQ(TilesOnBoard(), laid + int(play->Tiles.size()));

    Wait(0.6);
    // The word is laid, but Play is not clicked. The turn has to end by the clock, and with a word
    // instead of a pass.
    ASSERT_TRUE(LayWord());
    AwaitState(READY_OPPONENT_PLAYER);  // the word is played when the time is up
    EXPECT_EQ(Turns(), "PLAY * PLAY");
}

TEST_F(Match, ADuelsClockPlaysTheLaidWordOrPasses) {
    auto referee = StartDuel(*this);
    AwaitRack();

    ASSERT_TRUE(LayWord());
    Wait(0.3);
    EXPECT_FALSE(IsShown("Seats/Opponent/Avatar/Touch"));  // the opponent's profile would cover the clock
    AwaitState(READY_OPPONENT_PLAYER);

    referee->ApplyActions({PassOf(Referee::Opponent)});
    referee->NotifyClient();
    WaitUntil([] { return IsShown("Banner/Title") && TextOf("Banner/Title").ends_with(" passed"); }, 2);
    AwaitTurn();

    WaitUntil([] { return IsShown("Banner/Title") && TextOf("Banner/Title") == "Last turn!"; }, 2);

    // The last seconds can be seen, not only heard.
    WaitUntil([] { return Hand::Find("Seats/Clock/Face").Get<Image>()->color->r > 0.5f; });
    // In the second turn, the player lays nothing. So the same clock that played a word before now
    // passes, which the record tells apart from a pass by the player.
    AwaitState(READY_OPPONENT_PLAYER);
    EXPECT_EQ(Turns(), "PLAY * AUTOPASS");

    Tap("Back");
    Wait(0.5);
    EXPECT_TRUE(Service<IPopupsService>()->IsPopupOpen());  // asks first, because leaving means giving up
}

TEST_F(Match, AResignationInADuelWaitsForTheWordBeforeIt) {
    auto referee = StartDuel(*this);
    AwaitRack();
    // The referee takes the word but doesn't tell the client. The board therefore stays in SYNC,
    // and the resignation finds a word before it that isn't confirmed.
    referee->isSilent = true;
    PlayWord();
    AwaitState(SYNC);

    ChooseInMenu({"Resign", "ConfirmResign"});
    Wait(1);
    EXPECT_EQ(Manager().State(), SYNC);
    // Only now does the client learn that its word was taken. After that, the resignation may be
    // sent, and the order of the two is kept.
    referee->NotifyClient();

    AwaitState(ROUND_OVER);
    EXPECT_EQ(referee->game->GameOverReason, GameOverReason::USER_RESIGNED_OUT_OF_TURN);
}

TEST_F(Match, NoLastTurnNoticeAppearsAfterAQuickPlay) {
    auto referee = StartDuel(*this);
    AwaitRack();
    PlayWord();
    AwaitState(READY_OPPONENT_PLAYER);
    Wait(0.5);

    referee->ApplyActions({PassOf(Referee::Opponent)});
    // The word is laid before the client knows that the opponent has passed. So the player is
    // ready to play at the very start of the last turn.
    ASSERT_TRUE(LayWord());
    referee->NotifyClient();
    AwaitState(READY_SELF_PLAYER);
    // The banner is looked at in each frame until it is gone. If the notice of the last turn
    // followed in the same banner, its text would change while it is still visible.
    while (IsShown("Banner/Title")) {
        ASSERT_TRUE(TextOf("Banner/Title").ends_with(" passed")) << "The text changes while it fades out";
        Frame();
    }
    WaitUntil([] { return !Board().Tiles.IsBusy; });

    Hand::Press(Key::Enter);
    AwaitState(TILES_ANIMATE);
    // Checks each frame until it is the opponent's turn. A notice that was put off must not appear
    // after the last word has been played.
    while (Manager().State() != READY_OPPONENT_PLAYER) {
        Frame();
        ASSERT_FALSE(IsShown("Banner/Title")) << TextOf("Banner/Title");
    }
}

TEST_F(Match, CanBePlayedWithoutAScreen) {
    StartWithSeed();
    auto record = CreateGame();
    bool hasWords = false;
    bool isOver = false;
    // The words are loaded in the background. The rules need them from the first turn on, so the
    // test waits for them before it opens the match.
    Service<IDictionaryService>()->UseManager(
        GameLocale::English_US, false, [&](auto&&) { hasWords = true; });
    WaitUntil([&] { return hasWords; });
    Service<ILexaroGameService> game;
    game->Open(record);
    BoardModel board;
    game->EnterGame(board);
    auto ended = board.OnGameOver.Connect([&] { isOver = true; });

    while (!board.IsGameOver()) {
        auto& rules = board.Rules();
        auto word = ToTiles(BestTiles(rules.RackOf(OwnUserId()), *rules.Classic), *rules.Dictionary);
        // The word goes straight to the model, as there are no tiles to drag. If the bot finds
        // none, the list is empty and the turn is passed, so the match comes to its end even with
        // a bad rack.
        board.Boosts.LayWord(word);
        auto turn = word.empty() ? board.PassTurn() : board.PlaceTurn(true);
        ASSERT_FALSE(turn->HasErrorStatus());
        // These are the steps that the board manager takes otherwise, between its animations. The
        // rack is refilled before the turn ends, and only then is the opponent's turn asked for.
        board.UpdateRack(turn);
        board.EndTurn(turn);

        bool isAnswered = false;
        board.GetOpponentsTurn([&](auto&) { isAnswered = true; });
        WaitUntil([&] { return isAnswered; });
        board.EndOpponentsTurn();
        // No view is there whose animation would end. The test itself has to say that the tiles
        // are free again, or the next turn would find them busy.
        board.Tiles.IsBusy.Set(false);
    }
    WaitUntil([&] { return isOver; });

    // The server has counted the same match on its own. Equal scores show that both have applied
    // the same words in the same way.
    EXPECT_EQ(GameOnServer(record->GameId)->Players[0]->Score, game->Self()->Score);
    EXPECT_EQ(board.Tiles.GetTilesOfLayer(TileLayer::BOARD).size(),
        board.Rules().Classic->BoardState->Tiles().size());
    game->ExitGame();
}

TEST_F(Match, CanBePlayedWithThePointerAlone) {
    StartMatch();
    auto id = Board().GameId();
    // Plays until the player is no longer on turn after waiting, which is when the match is over.
    // If no word can be laid, a pass keeps it going.
    while (Manager().State() == READY_SELF_PLAYER) {
        if (LayWord()) {
            Tap("Play");
        } else {
            ChooseInMenu({"Pass", "ConfirmPass"});
        }
        // The state has to change first. Otherwise, AwaitTurn() could find the player still on
        // turn, right after the click, and return too early.
        WaitUntil([] { return Manager().State() != READY_SELF_PLAYER; });
        AwaitTurn();
        ASSERT_EQ(TilesOnBoard(), TilesInRecord());
    }

    Wait(0.4);
    int score = Service<ILexaroGameService>()->Self()->Score;
    auto game = GameOnServer(id);
    EXPECT_TRUE(game->IsGameOver());
    EXPECT_EQ(game->Players[0]->Score, score);
    EXPECT_GT(score, 200);
}

TEST_F(Match, TheMenuSaysWhatIsUnavailableOffline) {
    StartMatch();
    Device::SetNetwork(Reachability::None);
    Tap("Menu");
    Wait(0.6);
    for (auto* entry : {"Exchange", "Pass", "Help", "Resign"}) {
        EXPECT_EQ(TextOf(Concat(entry, "/Note")), "No connection") << entry;
    }
    // A local network counts as a connection. The menu stays open, and its notes have to change
    // back without being opened again.
    Device::SetNetwork(Reachability::LocalNetwork);
    WaitUntil([] { return TextOf("Resign/Note") == "Leave this game for good"; }, 10);
}

TEST_F(Match, InADuelAClickSendsAQuickPhrase) {
    const auto referee = StartDuel(*this);
    AwaitRack();
    Tap("Top/Chat");
    Wait(0.5);
    Tap("QuickPhrase.001");
    Wait(0.5);
    EXPECT_EQ(TextOf("SpeechBubble"), "Hello!");
    // Laying a word needs the rack and the board to be uncovered. So it also proves that the panel
    // with the phrases has closed by itself after the click.
    EXPECT_TRUE(LayWord()) << "The panel should be closed";
}
