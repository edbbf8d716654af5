/*
 * Turns card models into the values that the card views show, and handles taps on them. Binding a
 * model sets the values common to all cards and reports an impression; OnModelUpdate fills in
 * those of the particular kind, each class calling its base first. Running games add texts that
 * depend on the clock, which a routine renews. A tap sets the source of a new game where needed,
 * is tracked, and then goes to IGameCardService.
 */
#include "app/games/cards/game_card_vm.h"

#include "app/games/api/game_card_service.h"
#include "app/games/api/game_create_source.h"
#include "app/games/api/start_match.h"
#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/records/settings.h"
#include "base/culture.h"
#include "base/strings.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

static NavigationRoute CurrentScene() {
    return Service<INavigationService>()->CurrentScene();
}

void TrackHomeLobbyTap(const GameCardModelBase& card, HomeLobbyCards kind) {
    Service<IHomeLobbyService>()->AnalyticsModule().TrackGameCardInteraction(
        card.FlowName(), EnumName(kind), card.AnalyticsSectionName, card.PositionIndex);
}

// Empty unless the card is locked and is DUELS or LOCKED_ARENAS; other locked cards get no text.
Text UnlockText(const GameCardModelBase& card) {
    if (!card.Locked) return {};
    Service<ILevelUpService> levels;
    if (card.Template == GameCardTemplates::DUELS) return levels->GetLockedMessage(FeatureLocks::DUELS);
    if (card.Template == GameCardTemplates::LOCKED_ARENAS) {
        return levels->GetLockedMessage(FeatureLocks::ARENAS);
    }
    return {};
}

// ---- Any card ----

void BaseGameCardVM::Describe(PartFields& f) {
    // The name set here goes before the card's kind in BaseGameCardVM::InteractionObject.
    f.Field("InteractionObject", &BaseGameCardVM::_analyticsName);
}

void BaseGameCardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _onClick, _userID, _locked, _unlockedText, _template);
    ViewModel::Fields(binder);
}

void BaseGameCardVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& card = *Model();
    _template.Set(card.Template);
    _locked.Set(card.Locked);
    _userID.Set(card.UserID);
    _unlockedText.Set(UnlockText(card));
    // Reported at binding and not in OnModelUpdate, so a later change to the same card isn't
    // counted as another impression.
    Service<IGameCardService>()->HandleImpression(Model());
}

// Without a name of its own, a MOTD card reports "MOTD_card". The classes for running games
// override this and ignore _analyticsName.
Text BaseGameCardVM::InteractionObject() const {
    return _analyticsName.OrIfEmpty(EnumName(Model()->Template)) + "_card";
}

void BaseGameCardVM::Handle() {
    auto card = Model();
    if (!card) return;
    // For these two kinds the tap itself starts a game, so the source must be known now. Other
    // kinds leave the funnel as it is, which keeps the value that MatchMeGameCardVM sets.
    bool startsGameAtOnce =
        card->Template == GameCardTemplates::PRACTICEBOT || card->Template == GameCardTemplates::MOTD;
    if (auto* source = node->GetInParents<GameCreateSource>(); source && startsGameAtOnce) {
        GameCreateFunnel() = source->GameSource;
    }
    const NavigationRoute scene = CurrentScene();
    const bool isInTray = scene == NavigationRoute::LOBBY || scene == NavigationRoute::GAME;
    // A tap is tracked in one of two ways, never both: through the home lobby if that is enabled,
    // otherwise as a tap in a tray. In scenes without a tray only the event from HandleInteraction
    // remains.
    if (Service<IHomeLobbyService>()->IsEnabled()) {
        TrackHomeLobbyTap(*card, card->HomeLobbyTemplate);
    } else if (isInTray) {
        Text tray = scene == NavigationRoute::LOBBY ? "active_games_tray" : "end_of_turn_tray";
        HomeLobbyAnalyticsCommands::OnActiveGameTrayInteraction(
            InteractionObject(), tray, card->PositionIndex, card->FlowName(), 1);
    }
    // Comes last, so that the tracking above describes the scene and the card as they were at the
    // tap.
    Service<IGameCardService>()->HandleInteraction(card);
}

// ---- Ways to start a game ----

void MatchMeGameCardVM::Handle() {
    // Must be set before the base handles the tap, as that runs the card's handler.
    GameCreateFunnel() = CurrentScene() == NavigationRoute::GAME ? "Eott_Random" : "TurnTray_Random";
    BaseGameCardVM::Handle();
}

void StartNewGameCardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _anyPvpActiveTurns);
    BaseGameCardVM::Fields(binder);
}

void StartNewGameCardVM::OnModelUpdate() {
    BaseGameCardVM::OnModelUpdate();
    // The model must be a StartNewGameCard; the result of As isn't checked.
    _anyPvpActiveTurns.Set(Model().As<StartNewGameCard>()->AnyPvpActiveTurns);
}

// ---- All games ----

void RunningGameCardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _gameState, _gameMode, _locale, _hasChat, _hasNudge, _isShowingExpireClock,
        _timeSince, _sendingNudge, _onNudge);
    BaseGameCardVM::Fields(binder);
}

void RunningGameCardVM::OnModelUpdate() {
    BaseGameCardVM::OnModelUpdate();
    auto card = Model().As<RunningGameCard>();
    _gameState.Set(card->GameState());
    _gameMode.Set(card->GameMode);
    _locale.Set(card->Locale);
    _hasChat.Set(card->HasChat);
    _hasNudge.Set(card->HasNudge);
    ShowTime();
}

// Time passes without any change to the model, so the texts are renewed every 20 seconds. The
// first pass runs at once, and passes without a model do nothing.
Routine RunningGameCardVM::RefreshTimeRegularly() {
    for (;;) {
        if (Model()) ShowTime();
        co_await RealSeconds(20);
    }
}

// An age of 59 seconds gives the plain text; from exactly 60 seconds it is put into the localized
// "ago" phrase. Without a date the result of FormattedTimeSince is returned unchanged.
static Text TimeAgo(std::optional<DateTime> date) {
    const Text since = FormattedTimeSince(date);
    // Within the first minute the text is "just now", without "ago".
    const bool isOverMinuteAgo = date && Clock::Instance()->ServerTime() - *date >= TimeSpan::FromMinutes(1);
    return isOverMinuteAgo ? Text(Format("CARD_TIME_AGO"_text.Localize(), since)) : since;
}

void RunningGameCardVM::ShowTime() {
    auto card = Model().As<RunningGameCard>();
    // The setting takes precedence; the view's own value is used only if there is none.
    float warningSeconds = Settings::GameCardAboutToExpire.Or(_warnOfExpirySeconds);
    // With a warning time of 3600 seconds, a game that expires in 50 minutes shows the clock and
    // one that expires in 70 doesn't. A game past its ExpireTime still shows it while under way.
    _isShowingExpireClock.Set(card->IsUnderWay() && card->ExpireTime &&
        *card->ExpireTime <= Clock::Instance()->ServerTime().AddSeconds(warningSeconds));
    _timeSince.Set(TimeAgo(card->UpdatedOn));
}

void RunningGameCardVM::SendNudge() {
    auto card = Model().As<RunningGameCard>();
    // Only a game in state NUDGE can be nudged. As the state becomes WAITING below, a second tap
    // does nothing.
    if (!card || card->GameState() != GameCardState::NUDGE) return;
    Service<IGameDataService>()->NudgeGame(card->Id);
    _sendingNudge.Raise();
    // The card changes at once, without waiting to hear how the nudge went. RaiseChange must
    // follow the new state, so that listeners read WAITING.
    card->SetGameState(GameCardState::WAITING);
    card->RaiseChange();
}

// ---- Games against one opponent ----

void PVPGameCardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _opponent, _opponentName, _opponentIsFriend, _score, _scoreState, _showScore,
        _showFlag, _showAsLivePVP, _isGameRoom, _gameRoom, _language);
    RunningGameCardVM::Fields(binder);
}

// The language comes from the localization service, not from the card, so it is shown once here
// and again whenever the menu language changes.
void PVPGameCardVM::OnCreated() {
    auto showLanguage = [this] { _language.Set(Service<ILocalizationService>()->Locale()); };
    _languageChanges = DomainEvents::RegisterDomainEventHandler<MenuLanguageChangedEvent>(
        [showLanguage](auto&) { showLanguage(); });
    showLanguage();
}

static PVPGameCardVM::ScoreStates ScoreStateOf(const PvPGameCard& card) {
    using enum PVPGameCardVM::ScoreStates;
    if (card.SelfScore == card.OpponentScore) return DRAW;
    return card.SelfScore > card.OpponentScore ? WIN : LOSE;
}

void PVPGameCardVM::OnModelUpdate() {
    RunningGameCardVM::OnModelUpdate();
    auto& card = *Model().As<PvPGameCard>();
    _showFlag.Set(card.ShowLocale);
    // An online opponent is enough to look live here, whereas the SortIndex considers IsLivePVP
    // alone.
    _showAsLivePVP.Set(card.IsLivePVP || card.IsOnline);
    _isGameRoom.Set(card.GameRoom != nullptr);
    _gameRoom.Set(card.GameRoom);

    // An update with the same opponent doesn't set it again.
    if (_opponent.Value() != card.Opponent) _opponent.Set(card.Opponent);
    // The opponent may be null; the name is then "…" and the friend flag false.
    _opponentName.Set(card.Opponent ? card.Opponent->DisplayName() : "…");
    _opponentIsFriend.Set(card.Opponent && card.Opponent->SocialState() != PlayerSocialState::OTHER_PLAYER);

    _score.Set(Concat(card.SelfScore, " - ", card.OpponentScore));
    _scoreState.Set(ScoreStateOf(card));
    const bool isInvitation = card.GameState() == GameCardState::CHALLENGE;
    // A draw hides the score, which includes 0 - 0 before anyone has scored. Invitations and games
    // no longer under way hide it too.
    _showScore.Set(card.IsUnderWay() && !isInvitation && card.SelfScore != card.OpponentScore);
}

Text PVPGameCardVM::InteractionObject() const {
    auto card = Model().As<PvPGameCard>();
    // Coached games share one name whatever their mode and state. Other names combine kind, mode
    // and state, so a PVP game to play starts with "pvp_" and ends with "_PLAY_card".
    if (GameModeExtensions::IsCoached(card->GameMode)) return "continue_practice_card";
    return Concat(card->Template == GameCardTemplates::BLITZ ? "blitz_" : "pvp_", EnumName(card->GameMode),
        '_', EnumName(card->GameState()), "_card");
}

// ---- Games against several opponents ----

void MultiplayerGameCardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _myPosition, _numPlayers, _names, _showPlayerRank, _showFlag);
    // The names count from 1, the array from 0.
    binder.Field("_playerOpponent1", _playerOpponents[0]);
    binder.Field("_playerOpponent2", _playerOpponents[1]);
    binder.Field("_playerOpponent3", _playerOpponents[2]);
    RunningGameCardVM::Fields(binder);
}

void MultiplayerGameCardVM::OnModelUpdate() {
    RunningGameCardVM::OnModelUpdate();
    auto& card = *Model().As<MultiplayerGameCard>();
    _myPosition.Set(card.SelfPlayerRank);
    _numPlayers.Set(card.PlayersCount());
    // A rank of 0 or less isn't shown.
    _showPlayerRank.Set(card.IsUnderWay() && card.SelfPlayerRank > 0);
    _showFlag.Set(card.ShowLocale);
    std::vector<Text> names;
    // Lists every opponent, also those beyond the three slots below. A missing one keeps its place
    // as "…".
    for (auto& opponent : card.OrganizedOpponents) names.push_back(opponent ? opponent->DisplayName() : "…");
    _names.Set(Join(names, ", "));
    for (size_t i = 0; i < std::size(_playerOpponents); ++i) {
        // Slots without an opponent are set to null, so nobody from an earlier update remains.
        // With two opponents the third slot is cleared.
        _playerOpponents[i].Set(i < card.OrganizedOpponents.size() ? card.OrganizedOpponents[i] : nullptr);
    }
}

Text MultiplayerGameCardVM::InteractionObject() const {
    return Concat("multiplayer_", EnumName(Model().As<MultiplayerGameCard>()->GameState()), "_card");
}

}
