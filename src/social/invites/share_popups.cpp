// The popups whose picture is shared. Their files differ; each binds what it needs.
#include "framework/mvvm/client_events.h"
#include "match/aids/screenshot_utils.h"
#include "match/core/api/game_service.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "match/summary/api/match_summary_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "platform/network/api/network_events.h"
#include "social/api/records/statistics.h"
#include "social/invites/sharing.h"

namespace Lexaro {

namespace {

class SharePopupContent final : public PopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, SharePopupContent, rtScreenshot);
    }

private:
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _texture2D, _texture2DRack, _hasRack, _playerModel, _opponentModel, _opponentName, _playerScore, _opponentScore,
            _isPlayerWinner, _isOpponentWinner, _wordScore, _isBingo, _celebrationTier, _turnWords, _subject, _isOnline, _canShare);
        PopupContent::Fields(binder);
    }

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = Config();
        _texture2D.Set(config.Board);
        _texture2DRack.Set(config.Rack);
        _hasRack.Set(bool(config.Rack));
        _subject.Set(config.Subject);
        _playerModel.Set(Service<ILexaroProfileService>()->Self());
        if (Service<ILexaroGameService>()->Game()) ShowMatch();
        if (config.Turn) ShowTurn(*config.Turn);

        Service<IRewardedInvitesService>()->DismissToasts();
        Service<InviteAnalytics>()->Impression(Here(), InviteStep::FinishFlow);
        AskForLink();
        _online = DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& event) {
            if (event.IsOnline && !_canShare) AskForLink();
        });
    }

    void ShowMatch() {
        Service<ILexaroGameService> match;
        _playerScore.Set(match->Self()->Score);
        const auto result = Service<IMatchSummaryService>()->GetMatchSummaryWinStates();
        _isPlayerWinner.Set(result == MatchSummaryWinStates::WIN);
        _isOpponentWinner.Set(result == MatchSummaryWinStates::LOSE);
        const auto opponent = match->Opponent();
        if (!opponent || !opponent->LexaroPlayerModel) return;
        _opponentModel.Set(opponent->LexaroPlayerModel);
        _opponentName.Set(opponent->LexaroPlayerModel->DisplayProfileName());  // others see it
        _opponentScore.Set(opponent->Score);
    }
    void ShowTurn(const LexaroTurnData& turn) {
        _wordScore.Set(turn.TurnScore);
        _isBingo.Set(turn.Bingo);
        _celebrationTier.Set(std::max(turn.CelebrationState, CELEBRATION_STATES::TIER_TWO));
        const auto longest = turn.CalculateLongestWord(0);
        for (auto& tile : longest->Tiles) {
            auto letter = Make<StatWordLetter>();
            letter->Letter = tile->Letter();
            letter->Score = tile->Score();
            _turnWords.Add(letter);
        }
    }

    void AskForLink() {
        Service<IRewardedInvitesService>()->GetLink(ShareApplication::Share, [self = Weak(this)](const RewardedInviteData& invite) {
            if (!self) return;
            self->_canShare.Set(invite.HasURL());
            self->_isOnline.Set(invite.HasURL());
        });
    }

    void Accept() override {
        if (!_canShare || IsBeingClosed()) return;
        auto request = Config().Request;
        request.Picture = ScreenshotUtils::Bake(*rtScreenshot);
        Service<InviteAnalytics>()->Share(Here(), InviteStep::FinishFlow, ShareApplication::Share);
        PopupContent::Accept();
        SendShare(std::move(request));
    }
    void Cancel() override {
        PopupContent::Cancel();
        Service<InviteAnalytics>()->Click(Here(), InviteStep::FinishFlow, "close");
    }

    SharePopupConfig& Config() const { return ConfigAs<SharePopupConfig>(); }
    InviteAnalytics::Screen Here() const { return {InviteSource::Board, Config().Entity}; }

    Weak<RectTransform> rtScreenshot;
    Observable<Ref<Texture>> _texture2D, _texture2DRack;
    Observable<Ref<LexaroPlayerModel>> _playerModel, _opponentModel;
    Observable<Text> _opponentName;
    Observable<int> _playerScore, _opponentScore, _wordScore;
    Observable<bool> _hasRack, _isPlayerWinner, _isOpponentWinner, _isBingo;
    Observable<CELEBRATION_STATES> _celebrationTier;
    ObservableList<Ref<StatWordLetter>> _turnWords{true, true};
    Observable<Ref<Object>> _subject;
    Observable<bool> _isOnline{true}, _canShare;
    Connection _online;
};

}

void RegisterSharePopups() { REGISTER_PARTS(SharePopupContent); }

}
