// Loads the word lists of the languages, and keeps them.
#pragma once
#include "base/ordered_map.h"
#include "base/routine.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/word_definitions.h"
#include "rules/words/dawg_file.h"

namespace Lexaro {

// Entries are added on first request and stay for the life of the service. Definitions of words
// are passed on to a module of their own.
class DictionaryService : public BaseService, public IDictionaryService {
public:
    // Loads the full list only. The common one is loaded when it is first asked for.
    void PreloadDictionary(GameLocale locale) override {
        UseManager(locale, /*useCommon=*/false, /*callback=*/nullptr);
    }
    void UseManager(GameLocale locale, bool useCommon, Answer<Ref<DictionaryManager>> callback) override;
    Ref<DictionaryManager> GetManager(GameLocale locale, bool useCommon) override;
    void DefineWords(GameLocale locale, const std::vector<Text>& words,
        Answer<Ref<WordDefinitionResponse>> callback) override {
        _definitions.DefineWords(locale, words, std::move(callback));
    }

private:
    // The state of one file. The manager is null until a load succeeds, and callbacks holds the
    // requests that came in the meantime.
    struct Dictionary {
        DawgFile file;
        Ref<DictionaryManager> manager;
        bool isLoading = false;
        std::vector<Answer<Ref<DictionaryManager>>> callbacks;
    };
    Ref<Dictionary> FindOrAdd(GameLocale locale, bool useCommon);
    Routine Load(Ref<Dictionary> dictionary);

    std::vector<Ref<Dictionary>> _dictionaries;
    WordDefinitionModule _definitions;
    // Declared last and so destroyed first, while the entries that a running load works on still
    // exist.
    Routines _routines;
};

}
