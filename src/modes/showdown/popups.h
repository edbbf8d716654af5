// The showdown's two screens, and what opens over them.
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

// Whole ones, rounded up.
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
    void Cancel() override;  // not once he has paid
    void OnDestroyed() override;
};

class ShowdownGameplayPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<ShowdownTournamentLobbyController> TournamentLobbyController;
        explicit Config(Ref<ShowdownTournamentLobbyController> controller)
            : PopupConfig("Showdown", SHOWDOWN_BUNDLE), TournamentLobbyController(std::move(controller)) {
            gameTrigger = "";  // nothing is to open over it
        }
    };
    void ProcessConfig() override;
    void Cancel() override;       // asks first
    void OnDestroyed() override;  // who is led away has given up
};

class ShowdownBuybackPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        int CurrentCommodityAmount = 0, Cost = 0, MissingPoints = 0;
        DateTime OfferEnd;
        Action<bool> OnDecided;
        Config() : PopupConfig("ShowdownBuybackPopupContent", SHOWDOWN_POPUPS_BUNDLE) {}
    };
    void ProcessConfig() override;
    void Accept() override { PopupContent::Accept(), ConfigAs<Config>().OnDecided(true); }
    void Cancel() override { PopupContent::Cancel(), ConfigAs<Config>().OnDecided(false); }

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
    Observable<bool> _mayReturn;  // the Showdown waits a little: leaving is his choice
};

class ShowdownPlayerEliminatedPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Action<> Callback;
        int Round;  // from 1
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

// The last round's board, and who has won.
class ShowdownJackpotFinalSequencePopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Action<> Callback;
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
    Routine Announce();
    void GoOn();

    Weak<ViewModel<>> _topPlayersVM;
    Observable<Ref<LexaroPlayerModel>> _playerWinner;
    Observable<Text> _winnerName;
    Observable<bool> _isLoaded, _winnerIsSelf;
};

// However it is closed, the rewards are claimed.
class ShowdownRewardsPlayerEliminatedPopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        ShowdownRewards BasicRewards, BonusRewards;
        int RoundNumber = 0;  // that he has come through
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

    ObservableList<Ref<HarbixRewardModel>> _basicRewards{true, true}, _bonusRewards{true, true};
    Observable<Text> _message;
    Observable<bool> _isJackpot, _hasBonusEnabled;
    Observable<Action<>> _clickGetBonus{{this, &ShowdownRewardsPlayerEliminatedPopup::OnGetBonus}};
};

// What each round brings.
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

    ObservableList<Ref<ShowdownRewardsItemModel>> _rewards{true, true};
};

template <class... Args>
Text ShowdownText(const char* key, const Args&... arguments) {
    return Format(LocalizableString{key}.Localize(), arguments...);
}

}
