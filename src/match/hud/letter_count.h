// A letter of the game's alphabet, and how many of its tiles the player has not seen yet.
#pragma once
#include "framework/mvvm/view_model.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class BoardModel;

// The word in capitals, with letters of two characters written out.
Text ReadableWord(GameLocale locale, std::string_view word);

struct CountModel : ModelBase {
    int count = 0, score = 0;
    Text letter, upperCaseLetter;
    bool isVowel = false, isConsonant = false;
    Action<const CountModel&> Select;  // called when the player taps the letter

    bool IsBlank() const;
    bool Equals(const CountModel& other) const { return letter == other.letter; }
};

// All letters in the order of the alphabet, the blank last. Their counts leave out the tiles on the
// player's rack and, with `includeBoard`, those on the board.
std::vector<Ref<CountModel>> GetMenuLetterArray(
    const BoardModel& board, bool includeBlanks, bool includeBoard);

class CountVM final : public ViewModel<CountModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnCountClick();

    Observable<Text> count, letter, score;
    Observable<bool> countEmpty;
    Observable<Action<>> onClick;
};

}
