#include "rules/modes/game_modules.h"

#include "rules/modes/classic_game_module.h"

namespace Lexaro {

Ref<GameModulesFactory> AllGameModules() {
    auto modules = Make<GameModulesFactory>();
    modules->RegisterModule<ClassicLexaroGameModule>("ClassicLexaroGameModule");
    return modules;
}

}
