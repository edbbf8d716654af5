// For tests of the rules: the services they need, a clock that stands still, and new games.
#pragma once
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/game_modules.h"
#include "rules/modes/new_game.h"
#include "rules/words/word_dictionary_factory.h"

namespace Lexaro {

struct StoppedClock : IClock {
    DateTime Now{2024, 1, 31, 12, 0, 0, 0, DateTimeKind::Utc};
    DateTime ServerTime() override { return Now; }
    DateTime DeviceTime() override { return Now; }
    void Update() override {}
    void Sync() override {}
};

inline Ref<StoppedClock> RegisterRules() {
    auto clock = Make<StoppedClock>();
    CommonServiceFactory::Register<IClock>(clock);
    CommonServiceFactory::Register<GameModulesFactory>(AllGameModules());
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    LetterSets::InitializeAllSets("content/rules/bags");
    return clock;
}

inline Ref<BoardLayout> ClassicBoard(GameLocale locale = GameLocale::English_US) { return ReadBoard("content/rules/boards/classic.txt", locale); }

}
