// Provides the word lists of the game's languages. They are large, so each is loaded once, in the background.
#pragma once
#include "framework/mvvm/base_service.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class DictionaryManager;
struct WordDefinitionResponse;

class IDictionaryService : public virtual IBaseService {
public:
    virtual void PreloadDictionary(GameLocale locale) = 0;
    // Answers null if the word list can't be loaded. `useCommon`: only the words that most people know.
    virtual void UseManager(GameLocale locale, bool useCommon, Answer<Ref<DictionaryManager>> callback) = 0;
    // Null until the word list has been loaded. The first call begins to load it.
    virtual Ref<DictionaryManager> GetManager(GameLocale locale, bool useCommon) = 0;

    // Answers with one definition for each word, in the same order. It is empty if none is known.
    virtual void DefineWords(
        GameLocale locale, const std::vector<Text>& words, Answer<Ref<WordDefinitionResponse>> callback) = 0;

    // The two American word lists count as one language.
    static bool IsListContainingMultipleLanguages(const std::vector<GameLocale>& locales) {
        auto language = [](GameLocale locale) {
            return locale == GameLocale::English_NORVEX ? GameLocale::English_US : locale;
        };
        return std::ranges::adjacent_find(locales, std::ranges::not_equal_to(), language) != locales.end();
    }
};

}
