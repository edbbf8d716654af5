/*
 * Registers the services that the rules look up through CommonServiceFactory, then loads the win
 * chances and the bags of letters.
 */
#include "rules/modes/set_up_rules.h"

#include "platform/foundation/common_service_factory.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/game_modules.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/ai_config.h"
#include "rules/words/bots/win_prob.h"
#include "rules/words/word_dictionary_factory.h"

namespace Lexaro {

// The steps aren't undone if a later one throws: services registered before it stay. A further
// call with another folder is allowed, and the test relies on that to return to content/rules.
void SetUpRules(const std::filesystem::path& folder) {
    CommonServiceFactory::Register<GameModulesFactory>(AllGameModules());
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    CommonServiceFactory::Register<IBadWordFilter>(Make<AllLanguageBadWordFilter>(folder / "bad_words.txt"));
    CommonServiceFactory::Register<UnplayedWords>(Make<UnplayedWords>(folder / "unplayed_words"));
    CommonServiceFactory::Register<ICommonAiConfigService>(Make<AiTunings>(folder / "ai_tunings.json"));
    WinProb::ReadFrom(folder / "win_chances.txt");
    LetterSets::InitializeAllSets(folder / "bags");
}

}
