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

AssetConfig Scenes::ConfigOf(Kind kind) {
    switch (kind) {
        case Board: return {"Lexaro", "gamemodes/lexaro/scenes.ab"};
        case Tumbler: return {"Veruvov", "gamemodes/arena/tumblerscene.ab"};
        case WordFind: return {"VadiRive", "gamemodes/arena/wordfindscene.ab"};
        default: return Service<IHomeLobbyService>()->SceneLobbyAssetConfig();
    }
}

static const char* TelemetryProcess(Scenes::Kind kind) {
    if (kind == Scenes::Lobby) return "NavigationService.LoadLobbyScene";
    if (kind == Scenes::Board) return "NavigationService.LoadLexaroScene";
    return nullptr;
}

void Scenes::Await(Kind kind, Answer<bool> loaded) {
    if (Get(kind)) return loaded(true);
    _slots[kind].waiting.push_back(std::move(loaded));
}

void Scenes::Load(Kind kind, Answer<bool> loaded) {
    if (Get(kind)) return loaded(true);
    Await(kind, std::move(loaded));
    if (std::exchange(_slots[kind].loading, true)) return;
    if (auto process = TelemetryProcess(kind)) StartTelemetryProcessEvent::Raise(process, "service");
    _assets->LoadSceneAdditiveAsync(
        ConfigOf(kind), [self = Weak(this), kind, restarts = _restarts](Scene* scene) {
            if (auto process = TelemetryProcess(kind)) EndTelemetryProcessEvent::Raise(process);
            if (self && self->_restarts == restarts) {
                self->OnLoaded(kind, scene);
            } else if (scene) {
                Scene::Unload(*scene);
            }
        });
}

static Weak<IGameScene> FindGameScene(const Scene& scene) {
    for (auto& root : scene.Roots()) {
        if (auto* found = root->GetFirstInChildren<IGameScene>(true)) {
            return {found, dynamic_cast<Component&>(*found).Life()};
        }
    }
    return nullptr;
}

void Scenes::OnLoaded(Kind kind, Scene* loaded) {
    auto scene = loaded ? FindGameScene(*loaded) : nullptr;
    if (!scene) {
        if (loaded) Scene::Unload(*loaded);
        auto name = ConfigOf(kind).assetName;
        if (kind == Lobby) Log::Error("Failed to load Lobby Scene", {{"lobby_scene", name}});
        if (kind == Board) Log::Error("Failed to load lexaro scene, boardScene", {{"board_scene", name}});
    }
    auto waiting = std::move(_slots[kind].waiting);
    _slots[kind] = {scene, false, {}};
    for (auto& answer : waiting) answer(bool(scene));
}

void Scenes::MoveOutAllBut(const IGameScene* kept, bool popupOpen) {
    for (auto& slot : _slots) {
        auto* scene = slot.scene.Get();
        if (!scene || scene == kept || scene->State() != SceneStates::ENTER) continue;
        scene->ChangeState(popupOpen ? SceneStates::UNLOAD_FORCE : SceneStates::UNLOAD);
    }
}

void Scenes::DropMinigames() {
    for (Kind kind : {Tumbler, WordFind}) {
        if (std::exchange(_slots[kind].scene, nullptr)) _assets->UnloadScene(ConfigOf(kind));
    }
}

void Scenes::Forget() {
    ++_restarts;
    _slots = {};
}

}
