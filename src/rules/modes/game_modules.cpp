#include "rules/modes/game_modules.h"

#include "rules/modes/classic_game_module.h"
#include "rules/modes/lexaro_boost_modules.h"

namespace Lexaro {

Ref<GameModulesFactory> AllGameModules() {
    auto modules = Make<GameModulesFactory>();
    modules->RegisterModule<ClassicLexaroGameModule>("ClassicLexaroGameModule");
    modules->RegisterModule<LexaroBoostModule>("LexaroBoostModule");
    modules->RegisterModule<LexaroBoostsV2Module>("LexaroBoostsV2Module");
    return modules;
}

}
