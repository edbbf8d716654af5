// The rules of a game are a list of modules, one concern each (board, clock, boosts, target…), named in the game's
// configuration and asked in that order by the HxGameProgressManager.
#pragma once
#include "platform/foundation/random.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

enum class GameModuleProcessFlags : int32_t {
    None = 0,
    Simulate = 1,  // a preview: nothing of the game changes
    Replay = 2,  // a recorded action, applied again to rebuild the game's state
};
constexpr bool Has(GameModuleProcessFlags flags, GameModuleProcessFlags flag) {
    return (int(flags) & int(flag)) != 0;
}

struct GameModuleParameters {
    ::Lexaro::GameType GameType{};
    ::Lexaro::GameMode GameMode{};
    Ref<::Lexaro::DictionaryManager> DictionaryManager;
    Ref<IRandom> Random;  // counts its draws in the game's header
};

class BaseGameModule {
public:
    virtual ~BaseGameModule() = default;

    // once, before the first action
    virtual void Init(const DataParcels& parcels, const GameModuleParameters& parameters);
    // false: it does not happen
    virtual bool BeforeAction(const Ref<ActionBase>&, GameModuleProcessFlags) { return true; }
    // answers what follows from it
    virtual Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) = 0;
    virtual void AfterAction(const Ref<ActionBase>&, GameModuleProcessFlags) {}

protected:
    template <class... Actions>
    static bool IsAny(const Ref<ActionBase>& action) {
        return (action.Is<Actions>() || ...);
    }

    // The end of the game as the answer to an action; null when another module has ended it already because of that.
    static Ref<GameOverAction> EndGame(ActionBase& processingAction, GameOverReason reason, GameStatus status,
        int winningPlayer, DateTime dateTime, GameModuleProcessFlags flags);

    // What the module with the game's rules does after each action: one start, and nothing that only this device sees.
    static void Store(
        GameRulesDataParcel& rules, const Ref<ActionBase>& action, GameModuleProcessFlags flags);

    OrderedMap<Text, Value> TransactionData;  // tags what players pay or earn with their game
};

// Knows how to make a module by its name. A service: whoever starts the program registers all modules once.
class GameModulesFactory {
public:
    template <std::derived_from<BaseGameModule> M>
    void RegisterModule(std::string_view name) {
        if (!_modules.TryAdd(name, [] { return std::unique_ptr<BaseGameModule>(std::make_unique<M>()); })) {
            throw InvalidArgument(Concat("Two game modules have the name ", name));
        }
    }
    // New ones, in the order of the configuration. Throws CommonException for a name that nobody registered.
    std::vector<std::unique_ptr<BaseGameModule>> GetModules(const Ref<GameModuleConfig>& config) const;

private:
    OrderedMap<Text, std::unique_ptr<BaseGameModule> (*)()> _modules;
};

}
