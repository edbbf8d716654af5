// Commands for the developers' console. Those that change a level on the screen are in board_manager.cpp.
#include "framework/mvvm/game_console.h"
#include "metagame/api/profile_service.h"
#include "modes/adventures/adventures_service.h"

namespace Lexaro {

namespace {

// Looks the adventure up by its key, whereas MakeCurrent goes by name. If the server no longer
// sends it, the answer stays as it is.
void SetEndDate(LexaroTreeClimbAdventureResponse& answer, const Text& treeId, DateTime end) {
    auto tree = std::ranges::find(answer.Trees, treeId, [](auto& each) { return each->Key; });
    if (tree == answer.Trees.end()) {
        return Log::Warn("Tree climb is no longer active", {{"tree_climb_id", treeId}});
    }
    (*tree)->EndDate = end;
}

// Makes an adventure the current one. That is the one with the earliest start.
void MakeCurrent(LexaroTreeClimbAdventureResponse& answer, const Text& name) {
    auto tree = std::ranges::find(answer.Trees, name, [](auto& each) { return each->Name; });
    if (tree == answer.Trees.end()) return Log::Error("Specified tree climb id does not exist");
    // Needs at least one tree, which addOverride checks before it calls a change. If the earliest
    // start is 10:00:00, the chosen tree gets 09:59:59 and so comes first. The end is set anew for
    // each answer, an hour from then, so the adventure doesn't run out while answers keep coming.
    const auto earliest = std::ranges::min(answer.Trees, {}, [](auto& each) { return each->StartDate; });
    (*tree)->StartDate = earliest->StartDate.AddSeconds(-1);
    (*tree)->EndDate = Now().AddHours(1);
    (*tree)->EligibilityRules.clear();
    Log::Info("Enabled TreeClimb", {{"treeclimb_id", name}});
}

}

Connections AddAdventuresCommands(AdventuresService& service) {
    auto& climb = service.Climb;
    // Shared, because the console callbacks use the list long after this function has returned.
    // They hold `climb` and `service` by reference, so the service must outlive the commands.
    auto overrides = std::make_shared<Connections>();
    // Changes each answer of the server from now on.
    auto addOverride = [overrides, &climb](std::function<void(LexaroTreeClimbAdventureResponse&)> change) {
        *overrides += climb.ResponseReceived.Connect([change](LexaroTreeClimbAdventureResponse& answer) {
            if (answer.Trees.empty()) {
                Log::Error("There are no active tree climbs");
            } else {
                change(answer);
            }
        });
        // Asks for a new answer, so that the change takes effect now and not at some later sync.
        // Overrides add up: an earlier one stays connected when another is added.
        climb.Sync();
    };

    Connections commands;
    commands += GameConsole::AddCallback(
        "adventures-add-currency",
        [] {
            // Changes the profile only. The hearts model takes over the new amount when a
            // LexaroProfileEvent arrives.
            Service<ILexaroProfileService>()->CreditInventory(AdventuresHeartsController::COMMODITY, 1);
            Log::Info("Added 1 adventures currency units");
        },
        "One heart more, on this device");
    commands += GameConsole::AddCallback(
        "adventures-remove-currency",
        [] {
            Service<ILexaroProfileService>()->DebitInventory(AdventuresHeartsController::COMMODITY, 1);
            Log::Info("removed 1 adventures currency units");
        },
        "One heart less, on this device");
    commands += GameConsole::AddCallback(
        "adventures-override-time-left",
        [addOverride, &climb](int seconds) {
            // Computed once, when the command is entered, so later answers don't restart the
            // countdown. With 60 entered at 12:00:00, each answer gets 12:01:00 as its end.
            const DateTime end = Now().AddSeconds(seconds);
            Log::Info("Tree climb end date set", {{"end_date", end}, {"tree_climb_id", climb.Model->TreeId}});
            // Copies the key of the adventure that is current now. If another one becomes current
            // later, this override still applies to the first.
            addOverride([treeId = climb.Model->TreeId, end](
                            LexaroTreeClimbAdventureResponse& answer) { SetEndDate(answer, treeId, end); });
        },
        "Lets the adventure end in so many seconds");
    commands += GameConsole::AddCallback(
        "adventures-override-current-treeclimb",
        [addOverride](Text name) {
            addOverride([name](LexaroTreeClimbAdventureResponse& answer) { MakeCurrent(answer, name); });
        },
        "Overrides the current treeclimb for this session", GameConsole::CaseSensitive::YES);
    commands += GameConsole::AddCallback(
        "adventures-stop-overrides",
        [overrides, &climb] {
            // The overrides must go before the sync, or they would change the new answer as well.
            overrides->Clear();
            climb.Sync();
        },
        "Takes the server's word again");
    commands += GameConsole::AddCallback(
        "adventures-current-treeclimb",
        [&climb] { Log::Info(Concat("Current TreeClimb: ", climb.Model->TreeId)); },
        "Logs the adventure's key");
    commands += GameConsole::AddCallback(
        "adventures-show-claim-reward",
        [&service](int number) {
            auto& steps = service.Climb.Model->Rewards;
            // Numbers count from zero, so with three steps 0 to 2 are accepted. The signed size
            // keeps a negative number from being converted to a huge unsigned one.
            if (number >= 0 && number < std::ssize(steps)) {
                return service.Lobby->ShowRewards(steps[size_t(number)]->Rewards, nullptr);
            }
            Log::Error(
                Concat("Reward number is higher than total rewards in adventures. Max is ", steps.size()));
        },
        "Shows reward claiming flow. Specify the reward number (0 .. X) from the list");
    // The overrides aren't among these connections. The callbacks own them through the shared
    // pointer.
    return commands;
}

}
