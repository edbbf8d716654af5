// The rules of a game consist of modules, each for one concern, such as the board, a clock or the boosts.
// The game's configuration lists the modules' names, and HxGameProgressManager calls them in that order.
#pragma once
#include "platform/foundation/random.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

enum class GameModuleProcessFlags : int32_t {
    None = 0,
    Simulate = 1,  // a preview, which changes nothing in the game
    Replay = 2,    // a recorded action, which is applied again to restore the game's state
};
constexpr bool HasFlag(GameModuleProcessFlags flags, GameModuleProcessFlags flag) {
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

    // Called once, before the first action.
    virtual void Init(const DataParcels& parcels, const GameModuleParameters& parameters);
    // Returns false to refuse the action.
    virtual bool BeforeAction(const Ref<ActionBase>&, GameModuleProcessFlags) { return true; }
    // Applies the action. Returns another action that follows from it, or null.
    virtual Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) = 0;
    // Called when all modules have processed the action, unless one of them has stopped it.
    virtual void AfterAction(const Ref<ActionBase>&, GameModuleProcessFlags) {}

protected:
    template <class... Actions>
    static bool IsAny(const Ref<ActionBase>& action) {
        return (action.Is<Actions>() || ...);
    }

    // Makes the action that ends the game, in response to `processingAction`. Returns null if another
    // module has already ended the game in response to it.
    static Ref<GameOverAction> EndGame(ActionBase& processingAction, GameOverReason reason, GameStatus status,
        int winningPlayer, DateTime dateTime, GameModuleProcessFlags flags);

    // Adds the action to the game's list of actions. The module with the game's main rules calls this after
    // each action. Previews, a second start and actions that only this device knows are left out.
    static void StoreAction(
        GameRulesDataParcel& rules, const Ref<ActionBase>& action, GameModuleProcessFlags flags);

    // The game's id, type and mode. They are attached to whatever players pay or earn in the game.
    OrderedMap<Text, Value> TransactionData;
};

// Makes modules by their names. It is a service: when the program starts, it registers all modules here.
class GameModulesFactory {
public:
    template <std::derived_from<BaseGameModule> M>
    void RegisterModule(std::string_view name) {
        if (!_modules.TryAdd(name, [] { return std::unique_ptr<BaseGameModule>(std::make_unique<M>()); })) {
            throw InvalidArgument(Concat("Two game modules have the name ", name));
        }
    }
    // Makes the modules in the order of the configuration. Throws CommonException for an unregistered name.
    std::vector<std::unique_ptr<BaseGameModule>> GetModules(const Ref<GameModuleConfig>& config) const;

private:
    OrderedMap<Text, std::unique_ptr<BaseGameModule> (*)()> _modules;
};

}
