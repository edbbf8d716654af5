/*
 * Runs the popups that ask the player to confirm something or tell them about a mode or language,
 * and the path for adding and removing favourites. A popup that overrides ProcessConfig calls the
 * base class first and then reads its config or listens for events. An answer takes effect in
 * Accept, either through a callback from the config or directly through the player service.
 */
#include "app/games/api/question_popups.h"

#include "app/games/api/favorites.h"
#include "app/games/register.h"
#include "engine/parts.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void ConfirmationPopupContent::Accept() {
    // A second tap while the popup closes mustn't run the callback again.
    if (IsBeingClosed()) return;
    // Copied before the base class handles the answer, so that the callback no longer depends on
    // the config when it runs.
    auto accepted = ConfigAs<Config>().AcceptCallback;
    PopupContent::Accept();
    if (accepted) accepted();
}

void ForfeitPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    // Once the round is over there is nothing left to forfeit, so the question withdraws itself as
    // if declined.
    _roundOver = DomainEvents::RegisterDomainEventHandler<GameRoundOverEvent>([this](auto&) { Cancel(); });
}

void LanguageUnavailablePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, UserLanguage, DefaultGameLanguage);
    PopupContent::Fields(binder);
}

void LanguageUnavailablePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    UserLanguage.Set(ConfigAs<Config>().UserLanguage);
    DefaultGameLanguage.Set(ConfigAs<Config>().DefaultGameLanguage);
}

WelcomeModePopup::Config::Config(WelcomeStates state)
    : GenericPromptPopup::Config("WelcomeModePopup", "popups/streamline/welcomemodepopup.ab"),
      WelcomeState(state) {
    // The state's name is part of both keys: KILLSWITCH gives "WELCOME_MODE_TITLE:KILLSWITCH". A
    // new or renamed state therefore needs a title and a text under its name.
    TitleKey = "WELCOME_MODE_TITLE:" + EnumName(state);
    DescriptionKey = "WELCOME_MODE_TEXT:" + EnumName(state);
}

void WelcomeModePopup::ProcessConfig() {
    GenericPromptPopup::ProcessConfig();
    if (ConfigAs<Config>().WelcomeState == WelcomeStates::KILLSWITCH) {
        Service<IStreamlineGameModeService>()->PublishGameModeKillSwitchPopupShowEvent();
    }
}

// ---- Favourites ----

void ToggleFavorite(const Ref<LexaroPlayerModel>& player) {
    // Adding a favourite happens at once; only removing one asks first.
    if (!player->IsFavorite()) return Service<ILexaroPlayerService>()->FavoritePlayer(player, true);
    // Captures its own reference to the player, because it runs only after the player has
    // confirmed.
    auto remove = [player] { Service<ILexaroPlayerService>()->FavoritePlayer(player, false); };
    Service<IPopupsService>()->OpenPopup(Make<UnfavouritePopupContent::Config>(remove));
}

namespace {

// Offers to make the opponent in the open match a favourite.
class FavouriteOpponentPopupContent final : public DynamicGamePopupContent {
public:
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        auto opponents = Service<ILexaroGameService>()->OpponentsIds();
        if (opponents.empty()) {
            // Put off with After, so that the popup isn't cancelled while its config is still
            // being processed.
            After(0, [this] { Cancel(); });  // there is nobody to offer
            return;
        }
        // Only the first opponent is offered, even if the match has several.
        _opponent.Set(_players->GetPlayer(opponents.front()));
        _opponentName.Set(_opponent.Value()->DisplayName());
    }
    void Accept() override {
        // There is no opponent if the match had none, and Accept may still come before the delayed
        // Cancel.
        if (_opponent.Value() && !IsBeingClosed()) _players->FavoritePlayer(_opponent, true);
        DynamicGamePopupContent::Accept();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _opponent, _opponentName);
        DynamicGamePopupContent::Fields(binder);
    }

    Observable<Ref<LexaroPlayerModel>> _opponent;
    Observable<Text> _opponentName;
    Service<ILexaroPlayerService> _players;
};

}

void RegisterQuestionPopups() {
    // FavouriteOpponentPopupContent can't be named outside this file, so it has to be registered
    // here.
    REGISTER_PARTS(FavouriteOpponentPopupContent, ForfeitPopupContent, LanguageUnavailablePopupContent,
        UnfavouritePopupContent, WelcomeModePopup);
}

}
