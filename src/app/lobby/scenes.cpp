/*
 * Keeps one slot for each kind of scene and fills it on request. Load queues the caller's answer
 * and asks the asset service once, and OnLoaded then stores the scene and answers the whole queue.
 * A restart empties the slots and raises a counter, by which late results of older requests are
 * recognised.
 */
#include "app/lobby/scenes.h"

#include "app/lobby/api/home_lobby_service.h"
#include "engine/scene.h"
#include "framework/mvvm/telemetry_events.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

std::optional<Scenes::Kind> Scenes::OfRoute(NavigationRoute route) {
    if (route == NavigationRoute::LOBBY) return Lobby;
    if (route == NavigationRoute::GAME) return Board;
    return {};
}

std::optional<Scenes::Kind> Scenes::OfMinigame(NavigationViews view) {
    if (view == NavigationViews::GAME_ARENA_RARADID) return Tumbler;
    if (view == NavigationViews::GAME_ARENA_DAROREDI) return WordFind;
    return {};
}

AssetConfig Scenes::AssetOf(Kind kind) {
    switch (kind) {
        case Board: return {"Lexaro", "gamemodes/lexaro/scenes.ab"};
        case Tumbler: return {"Veruvov", "gamemodes/arena/tumblerscene.ab"};
        case WordFind: return {"VadiRive", "gamemodes/arena/wordfindscene.ab"};
        default: return Service<IHomeLobbyService>()->SceneLobbyAssetConfig();
    }
}

// The minigames have no name here, and Load raises no telemetry events for null.
static const char* TelemetryName(Scenes::Kind kind) {
    if (kind == Scenes::Lobby) return "NavigationService.LoadLobbyScene";
    if (kind == Scenes::Board) return "NavigationService.LoadLexaroScene";
    return nullptr;
}

void Scenes::WaitFor(Kind kind, Answer<bool> loaded) {
    if (Get(kind)) return loaded(true);
    _slots[kind].callbacks.push_back(std::move(loaded));
}

void Scenes::Load(Kind kind, Answer<bool> loaded) {
    if (Get(kind)) return loaded(true);
    // The answer is queued before the request, because the asset service may call back at once,
    // and OnLoaded answers only what is in the queue by then.
    WaitFor(kind, std::move(loaded));
    // The first caller finds false and goes on to the request. A second one finds true and
    // returns, with its answer in the queue.
    if (std::exchange(_slots[kind].loading, true)) return;
    if (auto process = TelemetryName(kind)) StartTelemetryProcessEvent::Raise(process, "service");
    _assets->LoadSceneAdditiveAsync(
        AssetOf(kind), [self = Weak(this), kind, restarts = _restarts](Scene* scene) {
            if (auto process = TelemetryName(kind)) EndTelemetryProcessEvent::Raise(process);
            // A request made at _restarts 0 that arrives after ForgetScenes finds 1. Its scene is
            // unloaded here, as no slot will hold it.
            if (self && self->_restarts == restarts) {
                self->OnLoaded(kind, scene);
            } else if (scene) {
                Scene::Unload(*scene);
            }
        });
}

static Weak<IGameScene> FindGameScene(const Scene& scene) {
    for (auto& root : scene.Roots()) {
        if (auto* gameScene = root->GetFirstInChildren<IGameScene>(true)) {
            return {gameScene, dynamic_cast<Component&>(*gameScene).Life()};
        }
    }
    return nullptr;
}

void Scenes::OnLoaded(Kind kind, Scene* loaded) {
    auto scene = loaded ? FindGameScene(*loaded) : nullptr;
    // A scene without an IGameScene counts as failed, just like one that didn't load, but it has
    // to be unloaded.
    if (!scene) {
        if (loaded) Scene::Unload(*loaded);
        auto name = AssetOf(kind).assetName;
        if (kind == Lobby) Log::Error("Failed to load Lobby Scene", {{"lobby_scene", name}});
        if (kind == Board) Log::Error("Failed to load lexaro scene, boardScene", {{"board_scene", name}});
    }
    auto callbacks = std::move(_slots[kind].callbacks);
    // The slot is complete before the answers run, so an answer can call Get or Load. After a
    // failure the slot is empty and not loading, so the next Load tries again.
    _slots[kind] = {scene, false, {}};
    for (auto& answer : callbacks) answer(bool(scene));
}

void Scenes::HideAllExcept(const IGameScene* visibleScene, bool popupOpen) {
    for (auto& slot : _slots) {
        auto* scene = slot.scene.Get();
        // Only scenes in the ENTER state are told to unload, so one that is already leaving isn't
        // told twice.
        if (!scene || scene == visibleScene || scene->State() != SceneStates::ENTER) continue;
        scene->ChangeState(popupOpen ? SceneStates::UNLOAD_FORCE : SceneStates::UNLOAD);
    }
}

void Scenes::UnloadMinigames() {
    for (Kind kind : {Tumbler, WordFind}) {
        // The slot is emptied too, so the next Load requests the minigame again.
        if (std::exchange(_slots[kind].scene, nullptr)) _assets->UnloadScene(AssetOf(kind));
    }
}

void Scenes::ForgetScenes() {
    // Answers still waiting in the slots are dropped without being called.
    ++_restarts;
    _slots = {};
}

}
