// Knock-out rounds on the clock: a word from the rack that reaches the target. The server runs the rounds; the rules keep
// what happened, and let players pay for boosts.
#pragma once
#include "rules/play/api/records/showdown_parcels.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

class ShowdownModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>&, GameModuleProcessFlags) override { return nullptr; }
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override { Store(*_game, action, flags); }

    // ---- For the screens ----

    const ShowdownLevelDto& Level() const;  // of the round that is on
    bool IsWordValid(std::string_view word) const { return _dictionary->IsWordValid(word); }
    // More letters for a rack; the bag never runs out.
    std::optional<std::vector<LocaleLetter>> Draw(size_t count, std::span<const Text> rack, IRandom& random) const;

private:
    Ref<::Lexaro::ShowdownDataParcel> _game;
    Ref<::Lexaro::DictionaryManager> _dictionary;
};

class ShowdownBoostModule : public BaseBoostModule {
public:
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
};

}
