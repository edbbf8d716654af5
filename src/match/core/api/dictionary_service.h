// The word lists of the game's languages. They are large, so they are loaded beside the game, each once.
#pragma once
#include "framework/mvvm/base_service.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class DictionaryManager;
struct WordDefinitionResponse;

class IDictionaryService : public virtual IBaseService {
public:
    // `useCommon`: only words that most people know.
    virtual void PreloadDictionary(GameLocale locale) = 0;
    // null when it can't be had
    virtual void UseManager(GameLocale locale, bool useCommon, Answer<Ref<DictionaryManager>> callback) = 0;
    // null while it is being loaded
    virtual Ref<DictionaryManager> GetManager(GameLocale locale, bool useCommon) = 0;

    // One definition for each word, in their order; an empty one for a word of which none can be had.
    virtual void DefineWords(
        GameLocale locale, const std::vector<Text>& words, Answer<Ref<WordDefinitionResponse>> callback) = 0;

    // The two American word lists are one language.
    static bool IsListContainingMultipleLanguages(const std::vector<GameLocale>& locales) {
        auto language = [](GameLocale locale) {
            return locale == GameLocale::English_NORVEX ? GameLocale::English_US : locale;
        };
        return std::ranges::adjacent_find(locales, std::ranges::not_equal_to(), language) != locales.end();
    }
};

}
