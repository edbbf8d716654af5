/*
 * Checks words, adds up their letter values and sets up tiles, with tables that depend on the
 * locale. Words go through CharacterMappings first, so that lookups work on the language's letters
 * rather than on raw characters.
 */
#include "rules/play/dictionary_manager.h"

#include "platform/foundation/common_service_factory.h"
#include "rules/words/word_dictionary_factory.h"

namespace Lexaro {

Ref<DictionaryManager> DictionaryManager::ForLocale(GameLocale locale, DawgType type) {
    return Make<DictionaryManager>(Service<IWordDictionaryFactory>()->GetDictionaryForLocale({locale, type}));
}

bool DictionaryManager::IsWordValid(std::string_view word) const {
    return _words->HasWord(CharacterMappings::ConvertAllMultiCharacters(Locale(), word));
}

int DictionaryManager::ScoreWord(std::string_view word) const {
    const auto letters = CharacterMappings::ToLetterIds(Locale(), word);
    // The whole word is converted before any value is added, so an unknown letter gives an
    // exception instead of a partial score.
    if (!letters) throw OutOfRange(Concat("Not written in letters of ", EnumName(Locale()), ": ", word));
    int score = 0;
    for (uint8_t letter : *letters) score += CharacterMappings::CharacterScoreMap(Locale())[letter];
    return score;
}

void DictionaryManager::SetupTiles(std::span<const Ref<Tile>> tiles, GameLocale locale) {
    for (auto& tile : tiles) {
        // Must come first, because the last branch looks up the letter that this sets.
        tile->SetContent(locale);
        // Tested before IsBlank, so a blank with an override of 5 scores 5.
        if (tile->ScoreOverride) {
            tile->Score = *tile->ScoreOverride;
        } else if (tile->IsBlank) {
            tile->Score = 0;
        } else {
            tile->Score = CharacterMappings::GetScoreForLetter(locale, tile->Content.Letter);
        }
    }
}

}
