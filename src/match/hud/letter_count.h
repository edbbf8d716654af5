// A letter of the game's alphabet, and how many of its tiles the player has not seen yet.
#pragma once
#include "framework/mvvm/view_model.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class BoardModel;

// in capitals, letters of two characters written out
Text ReadableWord(GameLocale locale, std::string_view word);

struct CountModel : ModelBase {
    int count = 0, score = 0;
    Text letter, upperCaseLetter;
    bool isVowel = false, isConsonant = false;
    Action<const CountModel&> Select;  // it was pressed

    bool IsBlank() const;
    bool Equals(const CountModel& other) const { return letter == other.letter; }
};

// In the order of the alphabet, the blank last. `includeBoard`: what lies there counts as seen, like the player's rack.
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
