/*
 * Offers the strengths of the practice opponent and turns a press on one into a started, continued
 * or replaced practice game. SelectAIDifficultyPopupContent makes one model for each strength that
 * the server offers, and SelectAIDifficultyElement shows a model and decides what a press does. If
 * a practice game of another strength exists, a second popup asks first, gives that game up
 * through ForfeitGame and starts the new one only once the old one is over or gone. Both popups
 * cancel themselves when the network becomes unreachable.
 */
#include "app/games/start/difficulty_popup.h"

#include "app/games/api/game_card_service.h"
#include "app/games/register.h"
#include "app/games/start/answer_game.h"
#include "app/lobby/api/join_game_service.h"
#include "app/lobby/api/records/settings.h"
#include "engine/parts.h"
#include "framework/assets/api/language_select_event.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/localization_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/stats_events.h"

namespace Lexaro {

namespace {

using Services = CommonServiceFactory;

// The keys of the strengths that the server offers, and the text keys of their labels.
OrderedMap<Text, Text> DifficultyLabelKeys() {
    return Settings::BotAiList();
}

Text DifficultyOf(const GameDetailDto& game) {
    return GetParcelOrFail<ClassicLexaroDataParcel>(game.Data)->BotDifficultyKey;
}

// The player's practice game, or null. There is never more than one.
Ref<GameDetailDto> FindPracticeGame() {
    // The callback writes to this local by reference, so it has to run before GetPracticeBotGameId
    // returns. If it isn't called, the result stays null.
    Ref<GameDetailDto> practiceGame;
    Service<IJoinGameService>()->GetPracticeBotGameId([&](int, auto&, auto& game) { practiceGame = game; });
    return practiceGame;
}

// Does the same as a tap on the lobby's card for practice games, but with this strength.
void StartPractice(const Text& difficultyKey) {
    auto card = Make<GameCardModelBase>();
    card->Template = GameCardTemplates::PRACTICEBOT;
    card->HomeLobbyTemplate = HomeLobbyCards::PRACTICEBOT;
    card->DifficultyKey = difficultyKey;
    Service<IGameCardService>()->HandleInteraction(card);
}

void ContinueGame(const Text& gameId) {
    // This can also take away the popup that made the call, so gameId must not refer to text
    // inside a popup. The callers pass a copy or the id of a game that they hold.
    Service<IPopupsService>()->DestroyAllPopups();
    Service<INavigationService>()->Navigate(NavigationViews::GAME_LEXARO, gameId);
}

// The handler keeps a plain reference to the popup, so the connection must not outlive it. Both
// popups store it in a member.
Connection CancelWhenOffline(PopupContent& popup) {
    return DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([&popup](auto& health) {
        if (!health.IsReachable() && !popup.IsBeingClosed()) popup.Cancel();
    });
}

// Asks whether to give up the practice game for one of another strength.
class SelectAIDifficultyConfirmationPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Text MatchId;
        // Not called if the forfeit fails or the popup is cancelled.
        Function<void()> AcceptCallback;  // called after the game has ended

        Config(Text matchId, Function<void()> accept)
            : PopupConfig("SelectAIDifficultyConfirmationPopupContent", "popups/selectaidifficulty.ab"),
              MatchId(std::move(matchId)),
              AcceptCallback(std::move(accept)) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto game = _games->GetGameById(GameId());
        for (auto& player : game->Players) {
            // Whoever isn't the player counts as the opponent, which fits a game of two.
            auto& scoreText = player->UserId == OwnUserId() ? _playerScoreText : _opponentScoreText;
            scoreText.Set(Concat(player->Score));
        }
        auto label = DifficultyLabel(DifficultyOf(*game));
        // A strength that the server no longer offers has no label. The text is then empty and
        // _noDifficultyInfo is set instead.
        _difficultyText.Set(label.value_or(""));
        _noDifficultyInfo.Set(!label);
        // Giving up doesn't count as a loss in every game, so the player is told beforehand which
        // case applies.
        const bool canCount = TurnBasedGameEndEvent::CanResigningCount(*game, OwnUserId());
        _forfeitCost.Set(canCount ? "MENU_RESIGN_LOSS"_text : "MENU_RESIGN_NO_LOSS"_text);
        _network = CancelWhenOffline(*this);
    }

    void Accept() override {
        auto game = _games->GetGameById(GameId());
        // The game may have ended or vanished while the popup was open. There is nothing left to
        // forfeit then, and the new game can start at once.
        if (!game || game->IsGameOver()) return OnForfeit(true);
        _loading->StartLoading(this, _onCancelPopup);
        // The popup may be gone before the server answers, hence the weak reference.
        ForfeitGame(game, [self = Weak(this)](bool isOver) {
            if (self) self->OnForfeit(isOver);
        });
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _difficultyText, _playerScoreText, _opponentScoreText, _noDifficultyInfo,
            _forfeitCost, _onContinueGame);
        PopupContent::Fields(binder);
    }
    void OnDestroyed() override {
        // The loading service may no longer exist when the popup is destroyed, so it is looked up
        // again instead of using _loading.
        if (auto loading = Services::GetServiceIfExists<ILoadingScreenService>();
            loading && loading->IsLoading(this)) {
            loading->StopLoading(this);
        }
    }
    Text GameId() const { return ConfigAs<Config>().MatchId; }

    void OnForfeit(bool isOver) {
        // Comes before the checks below, so that the loading screen also ends when the popup is
        // closing or the forfeit failed.
        if (_loading->IsLoading(this)) _loading->StopLoading(this);
        if (IsBeingClosed()) return;
        // The old game goes on, so no new one may be started.
        if (!isOver) return Cancel();
        if (_games->GetGameById(GameId())) _games->OnGameResultsShown(GameId());
        // This class's own Accept would find the game over, call OnForfeit again and never end.
        PopupContent::Accept();
        ConfigAs<Config>().AcceptCallback();
    }

    Service<IGameDataService> _games;
    Service<ILoadingScreenService> _loading;
    Connection _network;
    Observable<Text> _difficultyText, _playerScoreText, _opponentScoreText;
    Observable<bool> _noDifficultyInfo;
    Observable<LocalizableString> _forfeitCost;
    Observable<Action<>> _onContinueGame{[this] { ContinueGame(GameId()); }};
};

// A row: one strength.
class SelectAIDifficultyElement final : public ViewModel<AIDifficultyModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _textKey, _rank, _isRunning, _language, _onPressed);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        node->name = Model()->Key;
        _textKey.Set(Model()->Text);
        _rank.Set(Model()->Rank);
        _isRunning.Set(Model()->IsRunning);
        _language.Set(Model()->Language);
    }
    // Without a practice game one starts at once, and one of the same strength is continued. Only
    // a different strength needs the confirmation, because the running game is lost by it.
    void OnPressed() {
        Text key = Model()->Key;
        auto practiceGame = FindPracticeGame();
        if (!practiceGame) return StartPractice(key);
        if (DifficultyOf(*practiceGame) == key) return ContinueGame(practiceGame->GameId);
        // The lambda holds its own copy of the key, since it runs long after this press, when the
        // server has ended the old game.
        auto confirmation = Make<SelectAIDifficultyConfirmationPopupContent::Config>(
            practiceGame->GameId, [key] { StartPractice(key); });
        Service<IPopupsService>()->OpenPopup(confirmation);
    }

    Observable<Text> _textKey;
    Observable<int> _rank;
    Observable<bool> _isRunning;
    Observable<GameLocale> _language;
    Observable<Action<>> _onPressed{{this, &SelectAIDifficultyElement::OnPressed}};
};

}

std::optional<Text> DifficultyLabel(const Text& key) {
    Text label = DifficultyLabelKeys().Get(key);
    // A key that isn't in the map yields a null text, which marks an unknown strength.
    if (label.Null()) return std::nullopt;
    return Service<ILocalizationService>()->GetLocalizedValue(label, "");
}

void SelectAIDifficultyPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _models, _locale);
    // Offers the inherited cancel action to the view under a second name.
    binder.Field("_onClosePopup", _onCancelPopup);
    PopupContent::Fields(binder);
}

void SelectAIDifficultyPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    for (auto& key : DifficultyLabelKeys().Keys()) {
        auto model = Make<AIDifficultyModel>();
        model->Key = key;
        // The key comes from the same map that DifficultyLabel searches, so there is a label to
        // read.
        model->Text = *DifficultyLabel(key);
        // Counted before the model is added: the first key gets rank 1, the third rank 3. The
        // ranks are right only if the map lists the strengths from weakest to strongest.
        model->Rank = _models.Count() + 1;
        _models.Add(model);
    }
    // Has to follow the loop, because it marks the rows that the loop adds.
    MarkRunningGame();
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroLanguageSelectEvent>(
        [this](auto& chosen) { _locale.Set(chosen.Language); });
    _connections += CancelWhenOffline(*this);
}

// Also called when the player comes back from the versus screen. A language that was chosen there is for one
// match only, so the primary language is shown again.
void SelectAIDifficultyPopupContent::OnEnabled() {
    MarkRunningGame();
    _locale.Set(Service<ILexaroProfileService>()->PrimaryLanguage());
}

void SelectAIDifficultyPopupContent::MarkRunningGame() {
    // The lookup is skipped when no bot game is active, and then no row is marked.
    auto practiceGame = Service<IBotService>()->IsAnyBotGameActive() ? FindPracticeGame() : nullptr;
    for (auto model : _models) {
        // At most one row matches, since the keys of the map are unique. None does if the game's
        // strength is no longer offered.
        model->IsRunning = practiceGame && DifficultyOf(*practiceGame) == model->Key;
        // Every row gets the language of the running game, not just the marked one. It is Unknown
        // without a game or if the game names no locale.
        model->Language =
            practiceGame ? practiceGame->GameLocale().value_or(GameLocale::Unknown) : GameLocale::Unknown;
        // The model's fields are plain values, so a row learns of the change only through this
        // call.
        model->RaiseChange();
    }
}

void RegisterDifficultyPopups() {
    REGISTER_PARTS(SelectAIDifficultyPopupContent, SelectAIDifficultyElement,
        SelectAIDifficultyConfirmationPopupContent);
}

}
