/*
 * Brings a match onto the screen and takes it off again. Enter clears the former match and starts
 * EnterMatch, which waits for the dictionary, loads the header, model and manager, animates the
 * match in and starts the round. ChangeState leads out, either through the fade of PlayOutro or at
 * once, and both ways end in Unload. A single routine, _transition, runs the entry or the exit,
 * and Unload stops it before it takes the match away. If the next match follows directly, a
 * picture of the old one bridges the gap.
 */
#include "match/board/board_scene.h"

#include "app/lobby/api/tooltip_service.h"
#include "base/awaited.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "framework/binders/key_tap.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/keystroke_event.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/place_gone_event.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "match/hud/celebration_vm.h"
#include "match/hud/definitions.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/ledger.h"
#include "match/hud/messages.h"
#include "match/hud/meter/word_power_meter.h"
#include "match/hud/score_pip_vm.h"
#include "match/hud/screenshot_utils.h"
#include "match/hud/tooltip_vm.h"
#include "match/board/manager/timing.h"
#include "match/board/register.h"
#include "match/board/unsent_turn_vm.h"
#include "match/board/view/board_vm.h"
#include "match/core/api/game_modes.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "metagame/api/profile_service.h"

namespace Lexaro {

namespace {

constexpr float IntroSeconds = 0.4f, OutroSeconds = 0.2f;
constexpr float CurtainSeconds = 0.45f;  // until one sees the rack behind the versus screen

// Slow at both ends: 0.25 gives 0.0625, 0.5 gives 0.5 and 0.75 gives 0.9375.
float EaseInOut(float t) {
    return t < 0.5f ? 4 * t * t * t : 1 - 4 * (1 - t) * (1 - t) * (1 - t);
}

}

// The order of the members matters: the manager is built from the board, and is destroyed before
// it. The type of manager depends on board.GameMode() during construction, before LoadMatch hands
// the board to EnterGame.
struct BoardScene::Match {
    explicit Match(const BoardViews& views)
        : manager(BoardManagerFactory::CreateBoardManagerOfType(board.GameMode(), board, views)) {}

    BoardModel board;
    const std::unique_ptr<BaseBoardManager> manager;
};

// Constructor and destructor are defined here because destroying the pointer to Match needs the
// complete type.
BoardScene::BoardScene() = default;
BoardScene::~BoardScene() = default;

void BoardViews::Describe(PartFields& f) {
    PART_FIELDS(f, BoardViews, Board, Header, History, Footer, Message, Celebration, CurrentScorePip,
        PreviousScorePip, WordPowerMeter, WordPowerPip, WordDefinition, Tooltip, Panels);
}

void BoardScene::Describe(PartFields& f) {
    PART_FIELDS(f, BoardScene, _views, _screen, _content, _rooms, _last);
}

const Feature BoardFeature{.parts = [] { REGISTER_PARTS(BoardScene, UnsentTurnVM); }};

// Null until LoadMatch has created a match, and again as soon as Unload has begun.
IBoardManager* BoardScene::BoardManager() const {
    return _match ? _match->manager.get() : nullptr;
}

void BoardScene::OnStarted() {
    _keys = PriorityEvents<KeystrokeEvent>::Register([this](KeystrokeEvent& e) {
        const auto reaches = [&](Component& view) {
            return KeyReaches(e.Keystroke, *_screen->node, *view.node);
        };
        // Between matches, and when neither the board nor the footer can be reached, the keystroke
        // is ignored.
        if (_match && (reaches(*_views.Board) || reaches(*_views.Footer))) {
            _match->manager->OnKeystroke(e.Keystroke);
        }
    });
    auto self = Service<ILexaroProfileService>()->Self();
    if (self && self->PrimaryLanguage != GameLocale::Unknown) {
        Service<IDictionaryService>()->PreloadDictionary(self->PrimaryLanguage);
    }
}

// ---- Entering a match ----

void BoardScene::Enter(Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool deeplink) {
    // ChangeState leaves the screen active when it keeps a picture of the old match, and the slide
    // needs that picture. A deep link or an open popup rules the slide out.
    bool followsMatch = _screen->node->ActiveSelf() && !deeplink && !Service<IPopupsService>()->IsPopupOpen();
    Unload();
    if (!game || game->Data.empty()) {
        Log::Error("BoardScene::Enter --- NO DATA PARCELS FOUND");
        return AbortEntry(callback);
    }
    Service<ITooltipService>()->DestroyAllTooltips();
    Service<IToastService> toasts;
    toasts->DismissToastsForRefId(game->GameId);
    // Must come after Unload, which lets toasts through again.
    toasts->SetPaused(GameModeExtensions::ShouldDisableToasts(game->GameMode));
    _transition = Start(EnterMatch(std::move(game), std::move(callback), quick, followsMatch));
}

// With `quick`, the match doesn't fade in. With `followsMatch`, the player comes from another match, which is
// still on the screen, and this one slides in over it.
Routine BoardScene::EnterMatch(
    Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool followsMatch) {
    Awaited<void> dictionaryLoaded;
    Service<IDictionaryService>()->UseManager(game->GameLocale().value_or(GameLocale::Unknown),
        /*useCommon=*/false, dictionaryLoaded.Callback());
    // If the limit passes first, the entry goes on without the dictionary, as the result isn't
    // checked again.
    if (!dictionaryLoaded.Ready()) {
        co_await Until([dictionaryLoaded] { return dictionaryLoaded.Ready(); }, BoardTiming::LoadingLimit);
    }
    // Has to be done before LoadMatch, which chooses between the two headers.
    if (auto& header = GameModeExtensions::CustomHeader(game->GameMode); header.Name) {
        co_await LoadHeader({header.Name, header.Bundle});
    }
    if (!LoadMatch(game)) co_return AbortEntry(callback);
    // For ENTER, ChangeState only raises the event. It returns before it would stop _transition,
    // which is this very routine.
    ChangeState(SceneStates::ENTER);

    auto& manager = *_match->manager;
    if (!manager.DidFinishLoading()) {
        co_await Until([&] { return manager.DidFinishLoading(); }, BoardTiming::LoadingLimit);
    }
    // The wait also ends at the limit, so this check tells a finished manager from one that took
    // too long.
    if (!manager.DidFinishLoading()) co_return AbortEntry(callback);
    if (followsMatch) {
        SetOpacity(1);
        co_await Animate(IntroSeconds, [this](float t) {
            auto& place = *_content->Rect();
            // The match starts one full width to the right. With a width of 1000 and t at 0.25, it
            // stands at 750, and the old picture keeps its left 75 percent.
            place.anchoredPosition = Vec2{place.Size().x * (1 - t), place.anchoredPosition->y};
            // The new match is see-through, so the picture of the old one ends where it begins.
            _last->Rect()->anchorMax = Vec2{1 - t, 1};
            // Cut by the same share as the rectangle, so the picture is cropped and not squeezed.
            _last->uvRect = {0, 0, 1 - t, 1};
        });
    } else if (!quick) {
        co_await Animate(IntroSeconds, [this](float t) { SetOpacity(t); });
    }
    ShowPreviousMatch(nullptr);
    // Completes all three ways of entering. Animate stops short of 1, and a quick entry without a
    // slide still has opacity 0. This also sets the horizontal position to exactly 0.
    SetOpacity(1);
    callback(true);
    // The callback may have led to leaving the match. The manager can still be asked, because
    // Unload puts off its destruction.
    if (manager.IsUnloaded()) co_return;
    // The versus screen only begins to open now. Before that, nobody would see the tiles being dealt.
    if (quick && Service<IPopupsService>()->IsPopupOpen()) co_await Seconds(CurtainSeconds);
    manager.StartRound();
    if (quick && !followsMatch) SceneLoadedEvent::Raise(SceneLoadedEvent::GAME);
    if (quick) manager.Board.Refresh();
}

// Loads the header of a mode that has its own. If this fails, the usual header is shown.
Routine BoardScene::LoadHeader(AssetConfig header) {
    auto& usualHeader = *_views.Header->node;
    bool isAnswered = false;
    auto loading = Service<IAssetService>()->CreateGameObjectAsync(
        header,
        [&](Node* loadedHeader) {
            isAnswered = true;
            _customHeader = loadedHeader;
            // Takes the place of the usual header among its siblings. If loading has failed,
            // _customHeader stays null, and LoadMatch falls back on the usual one.
            if (loadedHeader) loadedHeader->SetSiblingIndex(usualHeader.SiblingIndex());
        },
        _content.Get(), GetAssetContext());
    // The answer may already have come during the call above, and then there is nothing to wait
    // for.
    if (!isAnswered) co_await Until([&] { return isAnswered; }, BoardTiming::LoadingLimit);
}

bool BoardScene::LoadMatch(const Ref<GameDetailDto>& game) {
    try {
        Service<ILexaroGameService> service;
        // A game that the service already has open isn't opened again.
        if (!service->Game() || service->Game()->GameId() != game->GameId) service->Open(game);
        _content->SetActive(true);
        _screen->node->SetActive(true);
        _screen->interactable = true;
        ShowBackground(game->GameMode);
        // Hides the match until EnterMatch animates it in.
        SetOpacity(0);
        // A copy, so that a custom header replaces the usual one for this match only.
        auto views = _views;
        auto* customHeader =
            _customHeader ? _customHeader->GetFirstInChildren<LexaroHeaderVM>(true) : nullptr;
        if (customHeader) views.Header = customHeader;
        _views.Header->node->SetActive(!customHeader);
        // The board must exist before EnterGame receives it, and EnterGame comes before the
        // manager is initialized.
        _match = std::make_unique<Match>(views);
        service->EnterGame(_match->board);
        _match->manager->Initialize();
        return true;
    } catch (const Exception& failure) {
        Log::Error(failure, {{"game_id", game->GameId}});
        // An exception ends here. The caller then calls AbortEntry, which clears up whatever was
        // already created.
        return false;
    }
}

void BoardScene::ShowBackground(GameMode mode) {
    // Backgrounds are found by the name of the mode. A mode without one of its own gets the first
    // child.
    auto* ownBackground = _rooms->Find(EnumName(mode));
    for (auto* room : _rooms->Children()) {
        auto* shownBackground = ownBackground ? ownBackground : _rooms->Children().front();
        room->SetActive(room == shownBackground);
    }
}

void BoardScene::AbortEntry(const Answer<bool>& callback) {
    Unload();
    Hide();
    // Unload only exits the game if there was a match. This also covers a failure after the game
    // was opened but before the match existed.
    Service<ILexaroGameService>()->ExitGame();
    callback(false);
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
}

// ---- Leaving a match ----

void BoardScene::ChangeState(SceneStates state) {
    const SceneStates oldState = std::exchange(_state, state);
    if (oldState == state) return;
    SceneStateChangedEvent::Raise(NavigationRoute::GAME, state);
    // These two states are only announced. The rest of the function is about leaving.
    if (state == SceneStates::NONE || state == SceneStates::ENTER) return;
    _transition.Stop();
    if (state == SceneStates::UNLOAD && _match) {
        // PlayOutro unloads the match itself once it has faded. Without a match, UNLOAD goes on
        // below and hides the screen at once.
        _transition = Start(PlayOutro());
        return;
    }
    // If the next match follows at once, a picture of this one stays on the screen.
    bool isNextMatchFollowing = state == SceneStates::UNLOAD_QUICK && _match && _screen->alpha == 1.f &&
        !Service<IPopupsService>()->IsPopupOpen();
    auto picture =
        isNextMatchFollowing ? ScreenshotUtils::GetRenderTextureTextures({_screen->Rect()}).at(0) : nullptr;
    // The picture has to be taken before this, while the board can still be drawn.
    Unload();
    if (!isNextMatchFollowing) return Hide();
    // Only the content is switched off. The screen stays active to show the picture, and Enter
    // recognizes a following match by that.
    _content->SetActive(false);
    ShowPreviousMatch(picture);
}

Routine BoardScene::PlayOutro() {
    _screen->interactable = false;
    // The match exists until the fade is over, but its routines must not carry on meanwhile.
    _match->manager->StopRoutines();
    // A picture fades out as a whole. Otherwise, the board would show through the summary.
    ShowPreviousMatch(ScreenshotUtils::GetRenderTextureTextures({_screen->Rect()}).at(0));
    _content->SetActive(false);
    co_await Animate(OutroSeconds, [this](float t) { SetOpacity(1 - t); });
    Unload();
    Hide();
    PlaceGoneEvent::Raise();
}

void BoardScene::Unload() {
    _transition.Stop();
    // Taken out of the member first, so that BoardManager() returns null and a nested Unload finds
    // no match while the manager shuts down.
    auto match = std::move(_match);
    if (match) match->manager->ForceUnload();
    if (auto header = std::exchange(_customHeader, nullptr)) header->Destroy();
    // Done even without a match, since Enter may pause the toasts before loading fails.
    Service<IToastService>()->SetPaused(false);
    if (!match) return;
    match->board.Dispose();
    Service<ILexaroGameService> service;
    // If the service has moved on to another game, that one must stay open.
    if (service->Game() == match->manager->Game) service->ExitGame();
    Service<IAssetService>()->UnloadAssetBundleCacheContext(GetAssetContext());
    // The manager itself may have asked to leave, so the match is destroyed only in the next frame.
    MainThread::Post([match = std::move(match)] {});
}

void BoardScene::Hide() {
    ShowPreviousMatch(nullptr);
    _screen->node->SetActive(false);
}

void BoardScene::ShowPreviousMatch(const Ref<Texture>& picture) {
    _last->texture = picture;
    // Undoes the cropping by the slide in EnterMatch, so the next picture is shown whole.
    _last->Rect()->anchorMax = Vec2{1, 1};
    _last->uvRect = {0, 0, 1, 1};
    _last->node->SetActive(picture != nullptr);
}

// ---- Animations ----

Routine BoardScene::Animate(float seconds, Function<void(float)> step) {
    Service<IDisplayService>()->EnableHighFPS(2);
    // The frame that has loaded the match was long. The limit
    // keeps the animation from skipping its beginning.
    for (float t = 0; t < 1; t += std::min(Frame::Delta(), 0.05f) / seconds) {
        // The value for t = 1 is never passed on. With 0.2 seconds and frames of 0.05, t is 0,
        // 0.25, 0.5 and 0.75, so the last step gets 0.9375. Callers have to set the final state
        // themselves.
        step(EaseInOut(t));
        co_await NextFrame();
    }
}

// An advert's banner moves the match, too, so only the change is applied.
void BoardScene::SetOpacity(float opacity) {
    // Uses the old alpha, so it must come before the assignment. From 0.5 to 0.75, the match rises
    // by 22.5, and over a whole fade by 90.
    const float rise = 90 * (opacity - *_screen->alpha);
    _screen->alpha = opacity;
    float scale = 0.9f + 0.1f * opacity;
    // The content and the picture move alike, so either can be the one that is seen fading.
    for (auto* match : {_content.Get(), _last->node}) {
        match->Place().scale = Vec3{scale, scale, 1};
        match->Rect()->anchoredPosition = Vec2{0, match->Rect()->anchoredPosition->y + rise};
    }
}

}
