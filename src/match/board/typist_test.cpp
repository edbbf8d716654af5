// Plays whole matches with the keyboard alone. The player types while the opponent's words are still being
// shown.
#include "app/popups/api/generic_prompt_popup.h"
#include "app/startup/quick_typist.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/match_testing.h"

using namespace Lexaro;
using enum BoardManagerStates;

namespace {

struct Typist : Match {
    // The words that the player has made so far, one for each turn. A single tile can make two words at once.
    // If one of them was typed, that word counts.
    static std::vector<Text> OwnWords(const std::vector<Text>& typed) {
        std::vector<Text> words;
        for (auto& turn : Service<ILexaroTurnService>()->Turns()) {
            if (turn->CurrentPlayer() != CurrentPlayer::SELF || turn->TurnType != TurnType::PLAY) continue;
            const Text typedWord = words.size() < typed.size() ? typed[words.size()] : Text();
            const auto madeWords = turn->CalculateWords(WordRequestType::ALL);
            const bool hasTypedWord =
                std::ranges::any_of(madeWords, [&](auto& word) { return word->Word == typedWord; });
            words.push_back(hasTypedWord ? typedWord : turn->CalculateLaidWord(WordRequestType::ALL)->Word);
        }
        return words;
    }

    // Types each of the player's words until the match is over, and checks that the board gets exactly these
    // words.
    void PlayByTyping(GameLocale locale) {
        StartWithSeed();
        EnterGame(CreateGame(Lexaro::GameMode::CLASSIC, {11}, locale)->GameId);
        // The player may type while the opponent's word is still being laid.
        const auto canType = [] {
            const auto state = Manager().State();
            const bool isBeingLaid = state == READY_OPPONENT_PLAYER && Board().Tiles.IsBusy.Value();
            return Board().IsMyTurn() && (state == READY_SELF_PLAYER || isBeingLaid);
        };
        std::vector<Text> typed;
        while (true) {
            WaitUntil([&] { return Board().IsGameOver() || canType(); }, 60);
            if (Board().IsGameOver()) break;
            const Text word = BestWord();
            if (word.Empty()) {
                AwaitTurn();
                ChooseInMenu({"Pass", "ConfirmPass"});
                WaitUntil([] { return Manager().State() != READY_SELF_PLAYER; });
                continue;
            }
            // The speed changes from word to word: all keys in one frame, or up to three frames for each key.
            TypeQuickly(locale, word, /*frames=*/typed.size() % 4);
            typed.push_back(word);
            SCOPED_TRACE(word);
            WaitUntil([&] { return OwnWords(typed).size() == typed.size(); });
            ASSERT_EQ(OwnWords(typed), typed);
        }
        EXPECT_GT(typed.size(), 5u);
    }
};

}

TEST_F(Typist, LosesNoKeyInAnEnglishMatch) {
    PlayByTyping(GameLocale::English_US);
}
TEST_F(Typist, LosesNoKeyInAFrenchMatch) {
    PlayByTyping(GameLocale::French);
}
TEST_F(Typist, LosesNoKeyInASpanishMatch) {
    PlayByTyping(GameLocale::Spanish);
}

TEST_F(Typist, CanTypeWhileAPopupIsClosing) {
    StartMatch();
    std::string letters = Rack();
    std::erase(letters, '_');

    for (Key closingKey : {Key::Enter, Key::Back}) {
        auto config = Make<GenericPromptPopup::Config>();
        config->Buttons = {{"GENERAL_YES"_text, {}, GameButtonColor::Green}};
        Service<IPopupsService>()->OpenPopup(config);
        AwaitPopup("GenericPrompt");
        Wait(1);

        // The player doesn't wait until the popup has disappeared.
        Hand::Press(closingKey);
        for (char letter : letters.substr(0, 4)) {
            Hand::Type(std::string(1, letter));
            Frame();
        }
        Wait(0.5);
        EXPECT_EQ(Board().Tiles.GetBoardPlayableTiles().size(), 4u);

        Hand::Press(Key::Back);  // takes the tiles back
        Wait(0.5);
    }
}
