// Console commands for developers that show and change the player's metagame objects.
#include "base/unicode.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/harbix_response.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/progression/metagame_object_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "devtools/api/game_command_service.h"

namespace Lexaro {

using Objects = MetagameObjectInventory::Objects;

static void PrintObjects(const Objects& objects) {
    std::string text = Concat("Meta object Count: ", objects.size());
    for (auto& object : objects) {
        const size_t taskCount = object->Dto->CompletionTasks.size();
        const size_t doneCount = object->TasksCompleted.Count();
        // One finished task is enough: an object with amount 0 and 1 of 3 tasks done prints True.
        const bool hasProgress = object->Amount > 0 || doneCount > 0;
        text += Concat("\n", object->Dto->Key, " - ", EnumName(object->Status()), " Amount: ", object->Amount,
            " HasProgress: ", hasProgress ? "True" : "False");
        if (taskCount > 0) text += Concat(" Tasks (", doneCount, "/", taskCount, ")completed");
    }
    Log::Info(text);
}

void MetagameObjectService::AddConsoleCommands() {
    auto addCommand = [this](const char* name, auto command) {
        // The commands capture a bare this, so their connections are kept in _lasting and mustn't
        // outlive the service.
        _lasting += GameConsole::AddCallback(name, command, "");
    };
    addCommand("meta-inventory", [this] { PrintObjects(OwnInventory().GetMetagameObjects()); });
    addCommand("meta-by-root-key", [this](Text key) { PrintObjects(GetMetagameObjectsByCommodityKey(key)); });
    addCommand(
        "meta-reset-by-root-key", [this](Text key) { ResetObjects(GetMetagameObjectsByCommodityKey(key)); });
    addCommand("meta-eval", [this] {
        // The list is printed from the callback so that it shows the state after the evaluation.
        // The weak reference covers a service that is gone by then.
        Eval({}, [self = Weak(this)](const auto&) {
            if (self) PrintObjects(self->OwnInventory().GetMetagameObjects());
        });
    });
    addCommand("meta-eval-by-key", [this](Text key) {
        auto object = FindForConsole(key);
        if (!object) return;
        object->CheckForCompletedTasks();
        Log::Info("ConsoleEvalObject", {{"key", key}, {"status", object->Status()}});
    });
    addCommand("meta-complete-by-key", [this](Text key) {
        auto object = FindForConsole(key);
        if (!object) return;
        if (object->Status() != MetagameObjectStatus::PENDING_COMPLETION) {
            return Log::Info("Object is not in PENDING_COMPLETION state", {{"status", object->Status()}});
        }
        // Passes the object's own key, since the typed one may differ from it in case.
        Complete(object->Dto->Key, [key](bool completed) {
            if (!completed) Log::Info("Completion for key failed", {{"key", key}});
        });
    });
    addCommand("meta-complete-tile", [this](Text key) {
        auto tile = FindForConsole(key);
        if (!tile) return Log::Error("meta-complete-tile command - invalid tile key", {{"key", key}});
        for (auto& card : OwnInventory().GetMetagameObjects()) {
            const bool isCardOfTile = card->Dto->MetagameObjectType == MetagameObjectType::Card &&
                card->Dto->ParentId == tile->Dto->Id;
            if (!isCardOfTile) continue;
            // A card that needs 10 and has 4 is given 6. A card with no amount to complete counts
            // as needing 0, so it is skipped, as is a full one.
            const int missing = card->AmountToComplete().value_or(0) - card->Amount;
            if (missing > 0) Service<IGameCommandService>()->Post("give", {card->Dto->Key, Concat(missing)});
        }
        Eval();
    });
}

// Ignores case, and returns the first match in the inventory. A miss is logged here, so callers
// can simply return on null.
Ref<MetagameObjectBase> MetagameObjectService::FindForConsole(const Text& key) const {
    for (auto& object : OwnInventory().GetMetagameObjects()) {
        if (EqualIgnoreCase(object->Dto->Key, key)) return object;
    }
    Log::Info("Key not found in meta inventory", {{"key", key}});
    return nullptr;
}

// Finds the object with the key and puts it first, followed by the objects whose RootId is its id.
// An unknown key gives an empty list.
Objects MetagameObjectService::GetMetagameObjectsByCommodityKey(const Text& key) const {
    auto root = FindForConsole(key);
    if (!root) return {};
    Objects family{root};
    for (auto& object : OwnInventory().GetMetagameObjects()) {
        // The root is already in the list, so it is left out here in case its RootId is its own
        // id.
        if (object != root && object->Dto->RootId == root->Dto->Id) family.push_back(object);
    }
    return family;
}

// Asks the server first and changes the local inventory only after it has agreed, so a failed
// request leaves the local objects as they were.
void MetagameObjectService::ResetObjects(const Objects& objects) {
    auto request = Make<MetagameInventoryRequest>();
    for (auto& object : objects) request->Keys.push_back(object->Dto->Key);
    // Keeps its own copies of the objects and keys, because the answer arrives after this method
    // has returned.
    auto onAnswer = [self = Weak(this), objects, keys = request->Keys](const Ref<Response>& answer) {
        if (!answer->IsSuccess) {
            return Log::Error("Reset failed", {{"error", HarbixResponse<>(answer).ToString()}});
        }
        // The server has done the reset by now, but without the service there is no local
        // inventory to update.
        if (!self) return;
        for (auto& object : objects) {
            // Writes the reset through a user record for each object: unlocked, with amount 0 and
            // no completed tasks.
            auto user = object->ToUserDto();
            user->Status = MetagameObjectStatus::UNLOCKED;
            user->Amount = 0;
            user->TasksCompleted.Clear();
            self->OwnInventory().UpsertUserMetagameObjectDto(user);
        }
        // The cache is saved once, after all the objects have been updated. The evaluation comes
        // last, so it starts from the reset values, and it is given just the keys that were reset.
        self->SaveUserInventoryCache();
        self->Eval(keys);
        Log::Info("Reset successful");
    };
    Service<INetworkRequestService>()->SendNetworkRequest(Api::ResetMetagame(request), std::move(onAnswer));
}

}
