// The two screens of the showdown, the event's lobby and the tournament, and the popups that open over them.
#pragma once
#include "base/culture.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "modes/showdown/rewards.h"

namespace Lexaro {

struct LexaroPlayerModel;
class ShowdownEventLobbyController;
class ShowdownTopPlayersModel;
class ShowdownTournamentLobbyController;

// In whole seconds, rounded up. 0 if the time has passed.
inline int SecondsUntil(DateTime time) {
    return std::max(0, int(std::ceil((time - ShowdownNow()).TotalSeconds())));
}

class ShowdownEventLobbyPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<ShowdownEventLobbyController> EventLobbyController;
        Action<> OnIntroComplete;
        Config(Ref<ShowdownEventLobbyController> controller, Action<> onIntroComplete)
            : PopupConfig("Showdown_Lobby", SHOWDOWN_BUNDLE),
              EventLobbyController(std::move(controller)),
              OnIntroComplete(std::move(onIntroComplete)) {}
    };
    void ProcessConfig() override;
    void OnIntroComplete() override { ConfigAs<Config>().OnIntroComplete(); }
    void Cancel() override;  // does nothing once the player has paid for the entry
    void OnDestroyed() override;
};

class ShowdownGameplayPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<ShowdownTournamentLobbyController> TournamentLobbyController;
        explicit Config(Ref<ShowdownTournamentLobbyController> controller)
            : PopupConfig("Showdown", SHOWDOWN_BUNDLE), TournamentLobbyController(std::move(controller)) {
            gameTrigger = "";  // the server's rules must open nothing over the tournament
        }
    };
    void ProcessConfig() override;
    void Cancel() override;  // asks the player whether to quit
    // If the screen is removed, for example by a link, the player has quit the tournament.
    void OnDestroyed() override;
};

class ShowdownBuybackPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        int CurrentCommodityAmount = 0, Cost = 0, MissingPoints = 0;
        DateTime OfferEnd;
        Action<bool> OnDecided;  // not called if the popup is removed
        Config() : PopupConfig("ShowdownBuybackPopupContent", SHOWDOWN_POPUPS_BUNDLE) {}
    };
    void ProcessConfig() override;
    void Accept() override {
        PopupContent::Accept();
        ConfigAs<Config>().OnDecided(true);
    }
    void Cancel() override {
        PopupContent::Cancel();
        ConfigAs<Config>().OnDecided(false);
    }

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;

    Observable<int> _currentGems, _gemsCost, _missingPoints, _remainingTimeToBuy;
};

class ShowdownDisconnectionPopup final : public PopupContent {
public:
    enum class ConnectionIssueType : int32_t { NoConnection = 0, ConnectionLost = 1 };
    struct Config : PopupConfig {
        ConnectionIssueType Type;
        Action<> OnClose;
        Config(ConnectionIssueType type, Action<> onClose)
            : PopupConfig("ShowdownDisconnectionPopupContent", SHOWDOWN_POPUPS_BUNDLE),
              Type(type),
              OnClose(std::move(onClose)) {}
        static Ref<Config> NoConnection(Action<> onClose) {
            return Make<Config>(ConnectionIssueType::NoConnection, std::move(onClose));
        }
        static Ref<Config> KickedFromTournament() {
            return Make<Config>(ConnectionIssueType::ConnectionLost, nullptr);
        }
    };
    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override {}

private:
    void Fields(ObservableBinder& binder) override;

    Observable<LocalizableString> _message;
    Observable<bool> _mayReturn;  // the player can wait for the connection, or leave
};

class ShowdownPlayerEliminatedPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Action<> Callback;  // called when the player has closed the popup
        int Round;  // the first one is 1
        Config(Action<> callback, int round)
            : PopupConfig("ShowdownPlayerEliminatedPopupContent", SHOWDOWN_POPUPS_BUNDLE),
              Callback(std::move(callback)),
              Round(round) {}
    };
    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override { ConfigAs<Config>().Callback(); }
    void OnOutroAfterCancelComplete() override { ConfigAs<Config>().Callback(); }

private:
    void Fields(ObservableBinder& binder) override;

    Observable<int> _round{1};
};

// Shows the best players of the last round, and announces the winner.
class ShowdownJackpotFinalSequencePopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Action<> Callback;  // called when the player has seen the winner, or if there is none
        Ref<ShowdownTopPlayersModel> TopPlayers;
        Config(Action<> callback, Ref<ShowdownTopPlayersModel> topPlayers)
            : PopupConfig("ShowdownJackpotFinalRoundSequencePopupContent", SHOWDOWN_POPUPS_BUNDLE),
              Callback(std::move(callback)),
              TopPlayers(std::move(topPlayers)) {}
    };
    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override { Accept(); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    Routine AnnounceWinner();
    void CloseAndContinue();

    Weak<ViewModel<>> _topPlayersVM;
    Observable<Ref<LexaroPlayerModel>> _playerWinner;
    Observable<Text> _winnerName;
    Observable<bool> _isLoaded, _winnerIsSelf;
};

// Shows the rewards that the player has earned in a tournament. Accepting and cancelling both claim them.
class ShowdownRewardsPlayerEliminatedPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        ShowdownRewards BasicRewards, BonusRewards;
        int RoundNumber = 0;  // the number of rounds that the player has completed
        bool IsJackpotRewards = false, IsJackpotWinner = false;
        Action<> OnGetRewards;
        Action<Action<bool>> OnWatchVideo;
        Config() : PopupConfig("ShowdownRewardsPlayerEliminatedPopupContent", SHOWDOWN_POPUPS_BUNDLE) {}
    };
    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override { Accept(); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnGetBonus() {
        ConfigAs<Config>().OnWatchVideo({this, &ShowdownRewardsPlayerEliminatedPopup::OnVideoEnded});
    }
    void OnVideoEnded(bool watched);

    ObservableList<Ref<HarbixRewardModel>> _basicRewards{/*disableSorting=*/true, /*disableEquals=*/true};
    ObservableList<Ref<HarbixRewardModel>> _bonusRewards{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Text> _message;
    Observable<bool> _isJackpot, _hasBonusEnabled;
    Observable<Action<>> _clickGetBonus{{this, &ShowdownRewardsPlayerEliminatedPopup::OnGetBonus}};
};

// Lists the rewards of all rounds.
class ShowdownRewardsPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        std::vector<Ref<ShowdownRewardsItemModel>> Rewards;
        explicit Config(std::vector<Ref<ShowdownRewardsItemModel>> rewards)
            : PopupConfig("ShowdownRewardsPopupContent", SHOWDOWN_POPUPS_BUNDLE),
              Rewards(std::move(rewards)) {}
    };
    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    ObservableList<Ref<ShowdownRewardsItemModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
};

template <class... Args>
Text ShowdownText(const char* key, const Args&... arguments) {
    return Format(LocalizableString{key}.Localize(), arguments...);
}

}
