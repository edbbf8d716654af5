/*
 * Builds the list of letters with the tiles still unaccounted for, and shows one entry of it.
 * GetMenuLetterArray takes the starting counts from the tile bag state, adds blanks from boosters,
 * takes off the tiles it treats as seen and sorts the result. CountVM copies an entry into
 * observables on each model update and hands a tap to that entry's Select.
 */
#include "match/hud/letter_count.h"

#include "base/strings.h"
#include "match/core/board_model.h"
#include "rules/board/api/records/board.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/play/api/records/boost_actions.h"

namespace Lexaro {

Text ReadableWord(GameLocale locale, std::string_view word) {
    return Culture::Of(ToIsoString(locale))
        .ToUpper(CharacterMappings::ConvertAllToMultiCharacters(locale, word));
}

bool CountModel::IsBlank() const {
    return Trim(letter).empty();
}

std::vector<Ref<CountModel>> GetMenuLetterArray(
    const BoardModel& board, bool includeBlanks, bool includeBoard) {
    auto locale = board.Rules().Game->GameLocale().value_or(GameLocale::English_US);
    auto bag = board.Rules().Classic->BoardLayout->TileBagState;
    std::vector<Ref<CountModel>> letters;  // by letter id; the blank has the id 0
    for (auto letter : CharacterMappings::CharacterMap(locale)) {
        auto& entry = *letters.emplace_back(Make<CountModel>());
        entry.letter = letter;
        entry.upperCaseLetter = ReadableWord(locale, letter);
        entry.score = CharacterMappings::GetScoreForLetter(locale, letter);
        entry.isVowel = CharacterMappings::IsVowel(locale, letter);
        entry.isConsonant = !entry.isVowel;
        entry.count = bag ? bag->Count(letter) : 0;
    }
    // The booster that turns a tile into a blank puts the tile's letter back into the bag,
    // so it adds a blank to the game.
    for (auto& action : board.Rules().Classic->Actions) {
        if (bag && action.Is<BlankTileBoostAction>()) ++letters[0]->count;
    }
    for (auto tile : board.Tiles.Tiles) {
        bool isSeen = tile->IsBoard() ? includeBoard : tile->IsRack() || tile->IsPlayable;
        if (!isSeen || tile->IsGhost || !tile->Data) continue;
        // A blank counts under id 0 whatever letter it stands for, so a blank played as E lowers
        // the blanks and leaves the count of E.
        size_t id = tile->IsBlank ? 0 : tile->Data->GetCharacterCode();
        // The count stops at zero, which also covers a game without a bag, where all counts start
        // at zero.
        if (id < letters.size() && letters[id]->count > 0) --letters[id]->count;
    }
    // From here on, ids no longer match positions, so all counting by id has to come before.
    std::ranges::rotate(letters, letters.begin() + 1);  // the blank goes to the end
    // In some languages, letter ids aren't in the order of the alphabet.
    auto& culture = Culture::Of(ToIsoString(locale));
    // The range ends before the blank, which keeps it last for the pop_back below.
    std::ranges::stable_sort(letters.begin(), letters.end() - 1, {},
        [&](auto& letter) { return culture.SortKey(letter->letter); });
    if (!includeBlanks) letters.pop_back();
    return letters;
}

void CountVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, count, letter, score, countEmpty, onClick);
    ViewModel::Fields(binder);
}

void CountVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    count.Set(Concat(Model()->count));
    letter.Set(Model()->upperCaseLetter);
    score.Set(Model()->score == 0 ? "" : Concat(Model()->score));
    countEmpty.Set(Model()->count == 0);
    onClick.Set({this, &CountVM::OnCountClick});
}

void CountVM::OnCountClick() {
    if (auto model = Model(); model && model->Select) model->Select(*model);
}

}
