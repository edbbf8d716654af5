/*
 * Opens and closes the panels that lie over the board, and keeps the rest of the match in step
 * with them. Panels such as the menu and the ledger are loaded when first needed, filled with
 * data, put into their opening state, and only then are the other panels closed.
 * UpdateBlackoutState works out from the panels' own states whether the footer is dark and the
 * board covered. When the board becomes free, tiles that were set aside are laid again.
 * CloseAllVMs and OnBackButton rely on the visibility tests here, so a new panel has to be added
 * to each of these places.
 */
#include "education/api/onboarding_service.h"
#include "engine/next_touch.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/blank_tile_vm.h"
#include "match/hud/board_key.h"
#include "match/hud/footer.h"
#include "match/hud/ledger.h"
#include "match/hud/menu_vm.h"
#include "match/hud/messages.h"
#include "match/hud/tile_swap.h"
#include "match/hud/tooltip_vm.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/board/view/board_vm.h"
#include "social/api/chat_room_service.h"

namespace Lexaro {

using enum BoardManagerStates;
using MenuState = HamburgerVM::TOPPING_STATE;

// ---- The menu ----

void BoardPanels::ToggleHamburgerPress(void (HamburgerVM::*question)()) {
    if (!_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER, SYNC)) return;
    // A menu that is already closing doesn't count as open here, so a press during that time opens
    // it again. IsMenuVisible is wider and counts that phase too.
    const bool isOpen = _menu && (_menu->State() == MenuState::OPEN || _menu->State() == MenuState::OPENED);
    if (isOpen) {
        CloseAllVMs();
        return;
    }
    // The tiles return through LayTilesAgain, either when the board is no longer covered or at the
    // end of a CloseAllVMs call that excludes nothing.
    _manager.Turn.SetTilesAside();
    _menu.WhenLoaded(*_manager.Views.Panels, [this, question](HamburgerVM& menu) {
        OpenMenu(menu);
        // The question is null for a plain press. It has to come after OpenMenu, which hydrates
        // the menu and puts it into its open state.
        if (question) (menu.*question)();
    });
}

void BoardPanels::OpenMenu(HamburgerVM& menu) {
    menu.RegisterCallbacks({
        .passPress =
            _manager.Guard([this] { _manager.Turn.PassTurnAttempt(BoardGameplayAttemptFlags::AssessMove); }),
        .forfeitPress = _manager.Guard([this] { _manager.Turn.ForfeitPress(); }),
        .tileExchangePress = _manager.Guard([this] {
            // Clears the boost in the shared exchange model first, so that an exchange chosen in
            // the menu starts without one.
            _manager.Exchange.Model->SetBoost(nullptr);
            _manager.OnSwapPressed();
        }),
        .cameraZoomPress = _manager.Guard([this] {
            _manager.Views.Board->ZoomOut();
            Service<IWordPowerMeterService>()->TrackZoomToggle(!LexaroBoardModel::GetCanZoom());
        }),
        .wordPowerPress = _manager.Guard([this] {
            _manager.Meter.UpdateVisibility();
            Service<IWordPowerMeterService> meter;
            meter->TrackWordPowerMeterToggle(meter->IsSwitchedOn());
        }),
        .tileBagPress = _manager.Guard([this] { TileBagPress(); }),
        .hidePreviewsPress = nullptr,
        .onClosed = _manager.Guard([this] {
            // Toasts were paused when the menu opened. They resume only if the opponent is on turn
            // by now; in the player's own turn and in SYNC they stay paused.
            _manager.SetToastsPaused(!_manager.IsIn(READY_OPPONENT_PLAYER));
            UpdateBlackoutState();
        }),
        .sharePress = _manager.Guard([this] { _manager.Views.Footer->OnSharePressed(); }),
    });
    _manager.SetToastsPaused(true);
    _manager.Board.Tiles.UpdateTileVisualState(TileLayer::RACK, TileVisualState::DEFAULT_RACK);
    menu.Hydrate(
        _manager.Board.IsMyTurn() && _manager.Board.HasShownAllTurns(), _manager.Views.Footer->TilesLeft());
    // SetNavigationDisabled does nothing while no menu exists, so a menu that has just been loaded
    // may have missed the lock. It is applied here from the manager's flag.
    SetNavigationDisabled(_manager.IsNavigationLocked());
    menu.ChangeState(MenuState::OPEN);
    // Comes after the change to OPEN, because CloseAllVMs ends with UpdateBlackoutState, which has
    // to find the menu visible. Otherwise the board could count as free and the tiles would be
    // laid again under the menu.
    CloseAllVMs(BoardFooterNav::HAMBURGER);
}

// Some entries of the menu have a key. While the menu is closed, the key opens it and chooses the entry
// there, so that the menu can ask for confirmation or say why the entry isn't available.
void BoardPanels::ChooseMenuEntryByKey(const Keystroke& key) {
    // An open menu handles the key itself.
    const bool isOpen = IsMenuVisible();
    const auto chosenEntry = BoardKey::MenuEntryOf(key);
    if (isOpen || chosenEntry.empty() || Service<ITriggerService>()->FtueGameRunning()) return;
    // In some kinds of match, the menu has no help.
    if (chosenEntry == "Help" && !LexaroRulesTypeExtensions::CanShowHelp(_manager.Game->LexaroRulesType)) {
        return;
    }
    // Passing and resigning go straight to their question, so the key needn't be sent again as it
    // is for other entries.
    if (chosenEntry == "Pass") return ToggleHamburgerPress(&HamburgerVM::OpenPassQuestion);
    if (chosenEntry == "Resign") return ToggleHamburgerPress(&HamburgerVM::OpenResignQuestion);
    ToggleHamburgerPress();
    // Typing hands easily touch Tab, and an exchange costs the turn. So the menu waits for another Tab.
    if (chosenEntry == "Exchange") return;
    _manager.StartInState(SendKeyToMenu(key));
}

// Sends the key again once the menu is open, where the entry hears it.
Routine BoardPanels::SendKeyToMenu(Keystroke key) {
    auto isOpen = [this] { return _menu && _menu->State() == MenuState::OPENED; };
    co_await Until(isOpen, BoardTiming::MenuLimit);
    // The wait may also have ended at its time limit. Then the menu isn't ready, and the key is
    // dropped.
    if (isOpen()) Input::Post({Input::Event::Type, Input::Mouse, {}, key});
}

void BoardPanels::SetNavigationDisabled(bool disabled) {
    if (!_menu) return;
    if (disabled) {
        _menu->DisableNavigationElements();
    } else {
        _menu->EnableNavigationElements();
    }
}

// ---- Turns, tiles and what words mean ----

void BoardPanels::ToggleLedger(bool showTileBag) {
    using enum GameLedgerStates;
    // An open ledger is closed whichever section was asked for. Asking for the tile bag while the
    // turns are shown therefore closes the panel and doesn't switch sections.
    const bool isOpen = _ledger && (_ledger->State() == INTRO || _ledger->State() == INTRO_COMPLETE);
    if (isOpen) {
        CloseAllVMs();
        return;
    }
    _manager.Turn.SetTilesAside();
    _ledger.WhenLoaded(*_manager.Views.Panels,
        [this, showTileBag](GameLedgerAndTileBagVM& ledger) { OpenLedger(ledger, showTileBag); });
}

void BoardPanels::OpenLedger(GameLedgerAndTileBagVM& ledger, bool showTileBag) {
    using Section = GameLedgerAndTileBagVM::Section;
    auto onClosed = _manager.Guard([this] {
        _manager.Views.Footer->TilebagClosed();
        UpdateBlackoutState();
    });
    ledger.RegisterCallback(
        _manager.Guard([this](Ref<DefinitionWindowModel> words) { DefineWords(words); }), onClosed);
    ledger.ShowGameLedgerAndTileBag(_manager.Hud.Ledger, _manager.Hud.TileBag, _manager.Game->GameMode(),
        _manager.GameService->Players());
    ledger.ShowSection(showTileBag ? Section::TILE_BAG : Section::LEDGER);
    ledger.ChangeState(GameLedgerStates::INTRO);
    if (showTileBag) _manager.Views.Footer->SetTileBagEnabled();
    CloseAllVMs(BoardFooterNav::LEDGER);
}

void BoardPanels::DefineWords(const Ref<DefinitionWindowModel>& words) {
    if (_definitionWindow) return;
    // Destroying the window also makes the test at the top false again, which lets the next word
    // be looked up.
    words->Hydrate(_manager.Guard([this] { _definitionWindow.Destroy(); }));
    _definitionWindow.WhenLoaded(
        *_manager.Views.Panels, [words](DefinitionWindowVM& window) { window.Bind(words); });
}

void BoardPanels::OpenWordDefinition(const std::vector<Text>& words) {
    // A busy board normally blocks this, but once the game is over words can be looked up even
    // then.
    if (_manager.IsBusy() && !_manager.Board.IsGameOver()) return;
    auto model = Make<WordDefinitionModel>();
    model->Hydrate(words, _manager.Game->LexaroRulesType);
    _manager.Views.WordDefinition->RegisterLedgerCallback(_manager.Guard([this] { GameLedgerPress(); }));
    _manager.Views.WordDefinition->Bind(model);
}

void BoardPanels::ChatPress() {
    if (_manager.Game->IsGameTimed()) {
        ToggleQuickReactions();
        // The exclusion is essential: without it, CloseAllVMs would find the reactions that were
        // just opened and toggle them shut again.
        CloseAllVMs(BoardFooterNav::CHAT);
    } else if (LexaroRulesTypeExtensions::ShouldShowEott(_manager.Game->LexaroRulesType)) {
        // Only matches with these rules have an opponent to chat with.
        CloseAllVMs();
        Service<IChatRoomLexaroService>()->OpenChatRoomPopup(GameMode::MODERN);
    }
}

void BoardPanels::ToggleQuickReactions() {
    Service<IChatRoomLexaroService>()->ToggleQuickReactions(
        *_manager.Views.Panels, _manager.Guard([this] { UpdateBlackoutState(); }));
}

// ---- While the player lays a word ----

bool BoardPanels::ChooseBlankLetter(const Text& letter) {
    // False means that no chooser took the letter, including when none has been loaded.
    return _blankTile && _blankTile->ChooseLetter(letter);
}

void BoardPanels::OpenBlankChooser(const Ref<TileModel>& tile) {
    auto openChooser = [this, tile](BlankTileVM& chooser) {
        auto onSelected = _manager.Guard([this, tile](const CountModel& letter) {
            _manager.Board.Tiles.SetBlankTileLetterValue(*tile, letter.letter);
            // Reports the tile's move again: TurnActions ignored it while the blank had no letter.
            _manager.Board.Tiles.HandleMove(*tile);
        });
        auto onClosed = _manager.Guard([this] {
            UpdateBlackoutState();
            // The block itself keeps the board busy, so it has to be released before the test
            // below. Otherwise the turn attempt wouldn't be updated.
            _blankLetterChoice = {};
            if (!_manager.IsBusy()) _manager.Turn.UpdateTurnAttempt();
        });
        chooser.Bind(_manager.Board);
        chooser.RegisterCallbacks(onSelected, onClosed);
        chooser.BlankTile = tile;
        chooser.ChangeState(BLANK_TILE_STATES::OPEN);
        // The member holds the block for as long as the chooser is open; the closing callback
        // releases it.
        _blankLetterChoice = _manager.BlockInput();
        UpdateBlackoutState();
    };
    _blankTile.WhenLoaded(
        *_manager.Views.Panels, openChooser, [tile] { tile->RecallToRack(TileAnimationType::RECALL); });
}

void BoardPanels::ShowInvalidPlay() {
    _toast.WhenLoaded(*_manager.Views.Panels, [this](LexaroToastVM& toast) {
        toast.Bind(*_manager.Hud.Header);
        _manager.Hud.Header->SetErrorOnToast(true);
        _dismissal.Stop();
        // The toast and the tooltip share one dismissal, which closes both. If a tooltip has a
        // minimum of 5 seconds and a refused word follows after 2, the remaining 3 are dropped and
        // the next touch removes both.
        _dismissal = _manager.Start(DismissWhenRead(0));
    });
}

// Returns true only if the note was being shown, since callers take that as something closed. The
// header's error flag is cleared even if the note was already hidden.
bool BoardPanels::HideInvalidPlay() {
    if (!_toast) return false;
    _manager.Hud.Header->SetErrorOnToast(false);
    if (_toast->VisualState() != LexaroToastVM::VisualStates::SHOW) return false;
    _toast->ChangeVisualState(LexaroToastVM::VisualStates::HIDE);
    return true;
}

void BoardPanels::ShowTooltip(const Ref<BoardTooltipModel>& tooltip) {
    _manager.Views.Tooltip->Bind(tooltip);
    _manager.Views.Tooltip->ShowTooltip();
    // An older dismissal that is still waiting would close this new tooltip before its time.
    _dismissal.Stop();
    _dismissal = _manager.Start(DismissWhenRead(tooltip->HideTimeSeconds));
}

Routine BoardPanels::DismissWhenRead(int seconds) {
    co_await Seconds(seconds);
    // Begins to listen only after the minimum time. With 3 seconds, a touch after 2 doesn't close
    // the tooltip, but the first one after 3 does.
    co_await NextTouch();
    CloseTooltip();
    HideInvalidPlay();
}

void BoardPanels::CloseTooltip() {
    if (auto tooltip = _manager.Views.Tooltip; tooltip && tooltip->HasModel()) tooltip->CloseTooltip();
}

// ---- Closing ----

bool BoardPanels::IsMenuVisible() const {
    // A menu in CLOSE still counts as visible until it reaches CLOSED. So the blackout is lifted
    // by the menu's onClosed callback, not by the call that began to close it.
    return _menu && _menu->State() != MenuState::CLOSED;
}
bool BoardPanels::IsLedgerVisible() const {
    return _ledger && _ledger->State() != GameLedgerStates::HIDDEN;
}
bool BoardPanels::IsBlankChooserVisible() const {
    return _blankTile && _blankTile->State() != BLANK_TILE_STATES::CLOSED;
}

// Closes everything except the excluded panel and returns whether anything was open. OnBackButton
// uses the result to decide whether the press has been spent.
bool BoardPanels::CloseAllVMs(BoardFooterNav exclude) {
    using enum BoardFooterNav;
    bool wasAnyOpen = false;
    auto closePanel = [&](BoardFooterNav panel, bool isOpen, auto close) {
        // NONE is both the default exclusion and the mark of panels that can't be excluded.
        // Without the first test, a plain CloseAllVMs() would compare NONE with NONE and leave the
        // definition window open.
        const bool isExcluded = panel != NONE && panel == exclude;
        if (!isOpen || isExcluded) return;
        wasAnyOpen = true;
        close();
    };
    auto& views = _manager.Views;
    closePanel(NONE, bool(_definitionWindow), [&] { _definitionWindow.Destroy(); });
    closePanel(BLANK_TILE, IsBlankChooserVisible(), [&] { _blankTile->PressedButtonClose(); });
    // The |= always runs the call on its right. With a short-circuiting || the exchange would stay
    // open whenever an earlier panel had been closed.
    if (exclude != TILE_SWAP) wasAnyOpen |= _manager.Exchange.Close();
    if (exclude != BLANK_TILE_CONVERTER) wasAnyOpen |= _manager.Boosters.ClosePanels();
    closePanel(HAMBURGER, IsMenuVisible(), [&] { _menu->ChangeState(MenuState::CLOSE); });
    closePanel(FOOTER, views.Footer->GameTrayIsVisible(), [&] { views.Footer->HideTrayTotally(); });
    // The call is a toggle, so it closes the reactions only because they are known to be open.
    closePanel(
        CHAT, Service<IChatRoomLexaroService>()->AreQuickReactionsOpen(), [&] { ToggleQuickReactions(); });
    closePanel(LEDGER, IsLedgerVisible(), [&] { _ledger->ChangeState(GameLedgerStates::OUTRO); });
    closePanel(NONE, views.WordDefinition->IsVisible(), [&] { views.WordDefinition->Close(); });
    wasAnyOpen |= HideInvalidPlay();
    wasAnyOpen |= _manager.Scholar.Close();
    wasAnyOpen |= _manager.Coaching.Coach->CloseAllVMs();
    UpdateBlackoutState();
    // The caller may go on with the player's tiles, so they have to lie on the board again.
    if (exclude == BoardFooterNav::NONE) _manager.Turn.LayTilesAgain();
    return wasAnyOpen;
}

bool BoardPanels::IsBoardCovered() const {
    // Definition windows cover the board without darkening the footer or raising
    // BoardCoveredEvent, so they are added here and aren't part of _isCovered.
    return _isCovered || _definitionWindow || _manager.Views.WordDefinition->IsVisible();
}

void BoardPanels::UpdateBlackoutState() {
    const bool isDark = IsBlankChooserVisible() || IsMenuVisible() || IsLedgerVisible() ||
        Service<IChatRoomLexaroService>()->AreQuickReactionsOpen();
    if (isDark) {
        _manager.Views.Footer->ShowBlackout();
    } else {
        _manager.Views.Footer->HideBlackout();
    }
    // The exchange can cover the board without the blackout.
    const bool isCovered = isDark || _manager.Exchange.CoversBoard();
    // Stores the new value before the event is raised, so a listener that asks IsBoardCovered gets
    // the current answer, and a nested call finds no change and stops.
    const bool wasCovered = std::exchange(_isCovered, isCovered);
    if (wasCovered == isCovered) return;
    BoardCoveredEvent::Raise(isCovered);
    if (!isCovered) _manager.Turn.LayTilesAgain();
}

// Undoes one thing for each press, in this order: keys that still wait for the board, an open window or
// panel, the tile in the player's hand, the laid tiles, the typing cursor. Then the key leaves the board. The
// note about refused tiles is hidden along the way.
void BoardPanels::OnBackButton() {
    if (_manager.Typing.DropWaitingKeys()) return;
    // Closed by itself, before CloseAllVMs, so that a ledger beneath it stays open for the next
    // press.
    if (_definitionWindow) return _definitionWindow.Destroy();
    // Hidden before CloseAllVMs, which would otherwise count the note as a closed panel and end
    // the press. So one press can hide the note and also recall the laid tiles.
    const bool wasRefused = HideInvalidPlay();
    // The menu first steps back from its own extra states. Only a later press closes the menu
    // itself.
    if (_menu && _menu->CloseExtraOpenStates()) return;
    if (CloseAllVMs()) return;
    auto& tiles = _manager.Board.Tiles;
    if (std::ranges::any_of(tiles.Tiles, &TileModel::DragState)) return tiles.CancelDrag();
    if (_manager.Typing.PutDownTile()) return;
    if (!_manager.IsBusy() && tiles.DirtyTiles) return _manager.Turn.RecallPress();
    if (_manager.Typing.Cancel()) return;
    // If the note was all there was to undo, the press ends here, and it takes another one to
    // leave the board.
    if (wasRefused) return;
    if (Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns()) return;
    // A running tutorial gets the press as its own question about quitting, so the key doesn't
    // leave the match.
    if (Service<ITriggerService> triggers; triggers->FtueGameRunning()) return triggers->FtueQuitToggle();
    _manager.Exit.LeaveByKey();
}

void BoardPanels::Unload() {
    Service<IChatRoomLexaroService>()->UnloadQuickReactions();
    _menu.Destroy();
    _ledger.Destroy();
    _blankTile.Destroy();
    _definitionWindow.Destroy();
    _toast.Destroy();
    CloseTooltip();
    // Tells listeners that the board is free without the footer and tile work of
    // UpdateBlackoutState. As the flag is reset, a second call raises nothing.
    if (std::exchange(_isCovered, false)) BoardCoveredEvent::Raise(false);
}

}
