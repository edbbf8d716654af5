// The minigame that players know as Word Reels. The code calls it "Tumbler" or "Raradid". The player lays
// words from the front tiles of a row of reels.
#pragma once
#include "modes/minigames/game_service.h"
#include "modes/minigames/tumbler/models.h"
#include "modes/shared/typing.h"

namespace Lexaro {

class RaradidGameModule;

class RaradidGameService final : public MinigameGameService, public IRaradidNetworkingService {
public:
    RaradidGameService();

    Ref<RaradidSlotMachineModel> SlotMachineModel;
    Ref<Object> PlayModel() const override { return SlotMachineModel; }

    bool IsUIInteractable() const { return IsPlaying() && !_respinning.Running(); }
    bool CanSubmit() const;
    void Submit();
    void Type(const Keystroke& key);

    bool IsBoostEnabled(BoostType type) const override;
    bool UseBoost(BoostType type) override;

private:
    Settings CreateTiles() override;
    void EnterTiles() override { SlotMachineModel->Spin(); }
    void OnPlaying() override { ScanReels(); }
    void TimeoutRound() override;
    void OnRoundEnding() override {
        _keys.Drop();
        SlotMachineModel->Recall();
    }

    RaradidGameModule& Rules() const;
    void ScanReels();
    Routine RespinWhenNoSolutions();
    void TypeNow(const Keystroke& key);

    WordTyping _typing;
    AwaitingKeys _keys{[this] { return !_respinning.Running() && SlotMachineModel->CanBeTyped(); },
        [this](auto& key) { TypeNow(key); }};
    RoutineHandle _respinning;
    Connection _boardChanged;  // shows the word after each change of the row
};

Ref<RaradidGameService> TheTumbler();

}
