// The popups that show what the player is about to share, such as the board or a big word. All of them use
// SharePopupContent, and each screen file binds the fields that it needs.
#include "base/culture.h"
#include "framework/mvvm/view_model.h"
#include "match/hud/screenshot_utils.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "match/summary/api/match_summary_service.h"
#include "match/summary/letter_vm.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/game.h"
#include "social/invites/sharing.h"

namespace Lexaro {

namespace {

// A player in the picture of a match with more than two players.
struct SharedPlayer : ModelBase {
    Ref<LexaroPlayerModel> Player;
    int Score = 0;
    bool IsWinner = false;
};
// Copies a SharedPlayer into the fields that a row of the group shows. A player without a model
// keeps the score and the mark for winning, but gets an empty name.
class SharedPlayerVM final : public ViewModel<SharedPlayer> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _name, _score, _isWinner);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _player.Set(Model()->Player);
        // Other people will see the picture, so it doesn't show the name from the player's address book.
        _name.Set(Model()->Player ? Model()->Player->DisplayProfileName() : Text(""));
        _score.Set(Model()->Score);
        _isWinner.Set(Model()->IsWinner);
    }
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name;
    Observable<int> _score;
    Observable<bool> _isWinner;
};

// Shows the picture and passes it on. ProcessConfig fills the fields from the config, from the
// open match if there is one, and from a turn if the config has one. Accept then renders what is
// on the screen and opens the share panel with it.
class SharePopupContent final : public PopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        // The screen file supplies this node, and Accept renders it into the shared picture.
        PART_FIELDS(f, SharePopupContent, rtScreenshot);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _texture2D, _texture2DRack, _hasRack, _playerModel, _opponentModel,
            _opponentName, _playerScore, _opponentScore, _group, _isGroup, _isPlayerWinner, _isOpponentWinner,
            _wordScore, _isBingo, _celebrationTier, _turnWords, _subject);
        PopupContent::Fields(binder);
    }

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = Config();
        _texture2D.Set(config.Board);
        _texture2DRack.Set(config.Rack);
        // A config may come without a rack, and the screen can't tell this from the texture field
        // alone.
        _hasRack.Set(bool(config.Rack));
        _subject.Set(config.Subject);
        _playerModel.Set(Service<ILexaroProfileService>()->Self());
        if (Service<ILexaroGameService>()->Game()) ShowMatch();
        // ShowTurn reads the locale of the open game, so a config with a turn requires a match,
        // although the popup itself can be shown without one.
        if (config.Turn) ShowTurn(*config.Turn);

        Service<IRewardedInvitesService>()->DismissToasts();
        Service<InviteAnalytics>()->TrackImpression(AnalyticsScreen(), InviteStep::FinishFlow);
    }

    void ShowMatch() {
        Service<ILexaroGameService> match;
        // A group has its own list with scores and winners, so the fields for two players keep
        // their initial values.
        if (match->IsMultiplayer()) return ShowGroup();
        _playerScore.Set(match->Self()->Score);
        // Any result other than WIN or LOSE, such as that of a draw, leaves both marks off.
        const auto result = Service<IMatchSummaryService>()->GetMatchSummaryWinStates();
        _isPlayerWinner.Set(result == MatchSummaryWinStates::WIN);
        _isOpponentWinner.Set(result == MatchSummaryWinStates::LOSE);
        const auto opponent = match->Opponent();
        // The player's own score and the result are already set, so the popup still works when
        // only the opponent's data are missing.
        if (!opponent || !opponent->LexaroPlayerModel) return;
        _opponentModel.Set(opponent->LexaroPlayerModel);
        _opponentName.Set(opponent->LexaroPlayerModel->DisplayProfileName());  // as in SharedPlayerVM
        _opponentScore.Set(opponent->Score);
    }
    void ShowGroup() {
        Service<ILexaroGameService> match;
        _isGroup.Set(true);
        for (auto& player : match->Players()) {
            auto sharedPlayer = Make<SharedPlayer>();
            sharedPlayer->Player = player->LexaroPlayerModel;
            sharedPlayer->Score = player->Score;
            sharedPlayer->IsWinner = player->UserId == match->Game()->GameDetailDto->WinningPlayerId;
            _group.Add(sharedPlayer);
        }
    }
    void ShowTurn(const LexaroTurnData& turn) {
        _wordScore.Set(turn.TurnScore);
        _isBingo.Set(turn.Bingo);
        // Lower tiers are raised to TIER_TWO, and higher ones stay as they are. This relies on the
        // order of the enumerators.
        _celebrationTier.Set(std::max(turn.CelebrationState, CELEBRATION_STATES::TIER_TWO));
        // Capital letters follow the language of the match and not that of the device. In Turkish,
        // for example, the capital of i keeps its dot.
        const auto& culture = Culture::Of(ToIsoString(Service<ILexaroGameService>()->Game()->GameLocale));
        const auto longestWord = turn.CalculateLongestWord(0);
        for (auto& tile : longestWord->Tiles) {
            auto letter = Make<LexaroLetterModel>();
            letter->Letter = culture.ToUpper(tile->Letter());
            letter->Score = tile->Score();
            // Count is read before the letter is added, so the letters get 0, 1, 2 and so on, from
            // left to right.
            letter->Index = _turnWords.Count();
            _turnWords.Add(letter);
        }
        constexpr double secondsUntilWave = 0.4;
        // The letters first appear at rest, and the wave begins after the delay. The loop copies
        // only references, so it changes the models that are on the screen.
        After(secondsUntilWave, [this] {
            for (auto letter : _turnWords) letter->State.Set(LexaroLetterState::WAVE);
        });
    }

    void Accept() override {
        // A second tap while the popup closes would otherwise open a second panel and report the
        // share twice.
        if (IsBeingClosed()) return;
        auto request = Config().Request;
        // Must happen before PopupContent::Accept, while the popup and its node still exist. The
        // request is a copy, so it outlives the popup's config.
        request.Picture = ScreenshotUtils::RenderForSharing(*rtScreenshot);
        Service<InviteAnalytics>()->TrackShare(
            AnalyticsScreen(), InviteStep::FinishFlow, ShareApplication::Share);
        PopupContent::Accept();
        OpenSharePanel(std::move(request));
    }
    void Cancel() override {
        PopupContent::Cancel();
        Service<InviteAnalytics>()->TrackClick(AnalyticsScreen(), InviteStep::FinishFlow, "close");
    }

    SharePopupConfig& Config() const { return ConfigAs<SharePopupConfig>(); }
    // The source is the same for all these popups, so only the entity from the config tells them
    // apart in the reports.
    InviteAnalytics::Screen AnalyticsScreen() const { return {InviteSource::Board, Config().Entity}; }

    Weak<RectTransform> rtScreenshot;
    Observable<Ref<Texture>> _texture2D, _texture2DRack;
    Observable<Ref<LexaroPlayerModel>> _playerModel, _opponentModel;
    Observable<Text> _opponentName;
    Observable<int> _playerScore, _opponentScore, _wordScore;
    Observable<bool> _hasRack, _isPlayerWinner, _isOpponentWinner, _isBingo;
    ObservableList<Ref<SharedPlayer>> _group;
    Observable<bool> _isGroup;
    Observable<CELEBRATION_STATES> _celebrationTier;
    // The letters of the turn's longest word.
    ObservableList<Ref<LexaroLetterModel>> _turnWords{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Ref<Object>> _subject;
};

}

void RegisterSharePopups() {
    REGISTER_PARTS(SharePopupContent, SharedPlayerVM);
}

}
