/*
 * Turns requests to share something into a text, with a picture or with the player's invite link,
 * and shows them in a panel for copying, saving or mailing. The board, big word, summary and score
 * methods first open a popup that holds a ShareRequest; the other methods call OpenSharePanel
 * directly. A request with a picture goes on at once, while one without a picture waits until its
 * link has been added to the parameters. Both ways end in OpenPanelWithInvite, which formats the
 * message and hands it to INativeShareService. The panel collects what the player did and answers
 * the onShared callback when it closes.
 */
#include "social/invites/sharing.h"

#include "base/culture.h"
#include "base/encoding.h"
#include "base/files.h"
#include "engine/device.h"
#include "engine/parts.h"
#include "engine/texture.h"
#include "framework/assets/api/localization_service.h"
#include "framework/assets/api/tokenization_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/profile_service.h"
#include "metagame/score/score_models.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

// Arguments are matched to the pattern by position, so the order of ShareRequest::Parameters must
// fit the localized text.
static Text FormatList(const Text& pattern, const std::vector<Text>& arguments) {
    const std::vector<Value> values(arguments.begin(), arguments.end());
    return Culture::Current().Format(pattern, values);
}

// An invitation must already have its link among the parameters, because the message is formatted
// here for good. The sending is tracked before the panel opens, so it counts whatever the player
// then does in the panel.
static void OpenPanelWithInvite(const ShareRequest& request, const RewardedInviteData& invite) {
    Service<InviteAnalytics>()->TrackSent(invite, request.Context, bool(request.Picture));
    Service<INativeShareService>()->Share({"SOCIAL_GENERIC_INVITE_CONTENT_TITLE"_text.Localize(),
        FormatList(request.Message.Localize(), request.Parameters), request.Picture});
}

// If the link isn't known yet, the player waits behind the loading screen. A link that arrives after the
// player has cancelled or the client has restarted is ignored.
static void AwaitLinkAndOpenPanel(ShareRequest request) {
    // Shared by the link callback and the cancel callback. The optional works as a token:
    // whichever callback comes first takes the request out, and the other one finds nothing to do.
    struct PendingShare : Object {
        std::optional<ShareRequest> request;
    };
    Service<IRewardedInvitesService> invites;
    auto pendingShare = Make<PendingShare>();
    pendingShare->request = std::move(request);
    // The model is remembered so that the callback can tell whether the service still works with
    // the same one when the link arrives.
    auto onLink = [pendingShare, model = invites->Model()](const RewardedInviteData& invite) {
        // Comes before the checks, so the loading screen goes away even when the link is late or
        // unusable.
        Service<ILoadingScreenService>()->StopLoading(pendingShare.Get());
        // Cancelling also runs this callback, with an empty invite, and so uses the request up. A
        // link that arrives afterwards finds std::nullopt and stops at the next check.
        auto request = std::exchange(pendingShare->request, std::nullopt);
        if (!request || model != Service<IRewardedInvitesService>()->Model()) return;
        if (!invite.HasURL()) return NetworkHealthHelper::ShowNetworkTimeoutPopup();
        // The link becomes the last parameter. For ShareLink, the player's name is therefore the
        // first one and the link the second.
        request->Parameters.push_back(invite.Url);
        OpenPanelWithInvite(*request, invite);
    };
    invites->GetLink(pendingShare->request->Application, onLink);
    // GetLink may call onLink before it returns. The request is then already taken, and a loading
    // screen started now would have no later answer to stop it.
    if (pendingShare->request) {
        // The address of pendingShare identifies this wait, and StopLoading must be given the same
        // one.
        Service<ILoadingScreenService>()->StartLoading(
            pendingShare.Get(), [onLink] { onLink({}); }, LoadingScreenType::SERVER);
    }
}

void OpenSharePanel(ShareRequest request) {
    // A picture needs no link, so there is nothing to wait for, and the invite built here is used
    // for tracking alone.
    if (request.Picture) {
        OpenPanelWithInvite(request, {request.Application, "os_share"});
    } else {
        AwaitLinkAndOpenPanel(std::move(request));
    }
}

// ---- What can be shared ----

static void OpenSharePopup(Ref<SharePopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(std::move(config));
}

// The rack may be null, as it is when ShareBigWord falls back to this method.
void ShareService::ShareMyBoard(const Ref<Texture>& board, const Ref<Texture>& rack) {
    auto config = Make<SharePopupConfig>("ShareMyBoardPopupContent", "popups/sharemyboard.ab",
        "share_my_board",
        ShareRequest{RewardedInviteContext::SHARE_LEXARO_IN_PROGRESS, "SOCIAL_SHARE_MY_BOARD_MESSAGE"_text});
    config->Board = board;
    config->Rack = rack;
    OpenSharePopup(config);
}

// Without a turn, or when the turn has no longest word, the plain board is shared instead.
void ShareService::ShareBigWord(const Ref<Texture>& board, const Ref<LexaroTurnData>& turn) {
    const auto word = turn ? turn->CalculateLongestWord(0) : nullptr;
    if (!word) return ShareMyBoard(board, nullptr);
    // Upper case depends on the language of the match, not on that of the client. In Turkish, for
    // example, "i" becomes "İ" rather than "I".
    const auto& culture = Culture::Of(ToIsoString(Service<ILexaroGameService>()->Game()->GameLocale));
    std::string letters;
    for (auto& tile : word->Tiles) letters += tile->Letter().Str();
    // The first parameter is the score of the whole turn, not of the word alone. A turn of 42
    // points whose longest word is "house" gives "42" and "HOUSE".
    auto config = Make<SharePopupConfig>("ShareBigWordPopupContent", "popups/shareopportunities.ab",
        "share_bigword_summary",
        ShareRequest{RewardedInviteContext::SHARE_BIG_WORDS, "SHARE_BIG_WORD"_text,
            {Concat(turn->TurnScore), culture.ToUpper(letters)}});
    config->Board = board;
    config->Turn = turn;
    OpenSharePopup(config);
}

// Compares the player with the best of the others. With 310 points against 280 and 295, the
// parameters are "310" and "295", in this order for duels and other matches alike.
void ShareService::ShareSummary(const Ref<Texture>& board, bool isDuel) {
    using enum RewardedInviteContext;
    Service<ILexaroGameService> match;
    // Starting at 0 means that a match without other players, or with only negative scores among
    // them, shows 0.
    int bestOfOthers = 0;
    for (auto& player : match->Players()) {
        if (!player->IsSelf) bestOfOthers = std::max(bestOfOthers, player->Score);
    }
    std::vector<Text> scores{Concat(match->Self()->Score), Concat(bestOfOthers)};
    const auto context = isDuel ? SHARE_DUELS_RESULT : SHARE_LEXARO_RESULT;
    auto message = isDuel ? "SHARE_DUELS_SCORE"_text : "SHARE_LEXARO_SCORE"_text;
    ShareRequest request{context, std::move(message), std::move(scores)};
    auto config = Make<SharePopupConfig>("ShareSummaryPopupContent", "popups/shareopportunities.ab",
        "share_duels_summary", std::move(request));
    config->Board = board;
    OpenSharePopup(config);
}

// The score model travels as the popup's Subject, since there is no board or turn to show. The
// message takes no parameters of its own.
void ShareService::ShareScore(const Ref<ScoreMeterModel>& score) {
    auto config = Make<SharePopupConfig>("ShareScorePopupContent", "popups/shareopportunities.ab",
        "share_score_summary",
        ShareRequest{RewardedInviteContext::SHARE_LEXARO_SCORE, "SHARE_LEXARO_PROFILE"_text});
    config->Subject = score;
    OpenSharePopup(config);
}

// The finished picture already exists, so no popup is needed before the panel. The album must not
// be null: OpenSharePanel would treat the request as an invitation and add a link after the name.
void ShareService::ShareCompletedCollection(const Ref<Texture>& album, const Text& name) {
    Service<InviteAnalytics>()->TrackShare({InviteSource::Collections, "share_collection_completed"},
        InviteStep::FinishFlow, ShareApplication::Share);
    OpenSharePanel({.Context = RewardedInviteContext::SHARE_COMPLETED_COLLECTION,
        .Message = "SOCIAL_SHARE_COMPLETED_COLLECTION"_text,
        .Parameters = {name},
        .Picture = album});
}

// There is no picture, so this request waits for the link, which becomes the only parameter of the
// message.
void ShareService::ShareProfile() {
    Service<InviteAnalytics>()->TrackShare(
        {InviteSource::Profile, "share_my_profile"}, InviteStep::FinishFlow, ShareApplication::Share);
    OpenSharePanel({RewardedInviteContext::SHARE_USER_PROFILE, "SHARE_USER_PROFILE"_text});
}

// The application decides the wording here and is also passed to GetLink, so it must stay in the
// request.
void ShareService::ShareLink(ShareApplication application) {
    const char* message = application == ShareApplication::WhatsApp
        ? "SOCIAL_INVITE_CONTENT_MESSAGE"
        : "SOCIAL_REWARDED_INVITE_CONTENT_MESSAGE";
    OpenSharePanel({.Context = RewardedInviteContext::NONE,
        .Message = {message, {}},
        .Parameters = {Service<ILexaroProfileService>()->Self()->DisplayName()},
        .Application = application});
}

// ---- The share panel ----

namespace {

// Carries the content to the panel, and the callback that the panel answers in OnClose.
struct SharePanelConfig final : PopupConfig {
    ShareContent Content;
    Answer<bool> OnShared;

    SharePanelConfig(ShareContent content, Answer<bool> onShared)
        : PopupConfig("SharePanelPopupContent", "popups/share.ab"),
          Content(std::move(content)),
          OnShared(std::move(onShared)) {}
};

// The panel stays open after each action, because the player may want to copy the picture and save it, too.
class SharePanelPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _picture, _hasPicture, _message, _done, _savePicture, _sendEmail);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _picture.Set(Content().Picture);
        _hasPicture.Set(bool(Content().Picture));
        _message.Set(Content().Message);
    }
    // The picture and the message are copied together. If CopyPicture returns false, the player
    // sees the same result text as after copying the message alone.
    void Accept() override {  // the button "Copy"
        bool isPictureCopied = false;
        if (Content().Picture) {
            isPictureCopied = System::CopyPicture(Content().Message, Content().Picture->EncodePng());
        } else {
            System::CopyText(Content().Message);
        }
        _wasShared = true;
        ShowResult(isPictureCopied ? "SHARE_COPIED_WITH_PICTURE" : "SHARE_COPIED");
    }
    // The content must have a picture here; _hasPicture tells the screen whether it does.
    void SavePicture() {
        const DateTime now = Clock::Instance()->DeviceTime().ToLocalTime();
        // The time is written with dots, as in "14.07.09", because Windows doesn't allow colons in
        // file names.
        const auto file =
            Device::PicturesFolder() / Concat("Lexaro ", now.Format("yyyy-MM-dd HH.mm.ss"), ".png");
        const bool isSaved = WriteFile(file, Content().Picture->EncodePng(), Readers::AsUsual);
        // A failed attempt leaves the flag as it is, so an earlier successful copy still counts as
        // sharing.
        if (isSaved) _wasShared = true;
        ShowResult(isSaved ? "SHARE_SAVED" : "SHARE_NOT_SAVED", Device::PathToShow(file));
    }
    void SendEmail() {
        // Set before the call, because the failure callback may run at once and must have the last
        // word.
        _wasMailed = true;
        // The address is empty, so the recipient is left to be filled in by the player. The
        // callback holds the panel weakly, since the panel may be closed before a failure is
        // known.
        Service<INativeShareService>()->SendEmail(
            Content().Subject, Content().Message, "", [self = Weak(this)] {
                if (!self) return;
                // Mail has its own flag so that a failure takes back only the mail. If the player
                // copied the text before, OnClose still answers true.
                self->_wasMailed = false;
                self->_done.Set("SHARE_NO_MAIL"_text.Localize());
            });
    }
    void OnClose() override {
        PopupContent::OnClose();
        ConfigAs<SharePanelConfig>().OnShared(_wasShared || _wasMailed);
    }

    const ShareContent& Content() const { return ConfigAs<SharePanelConfig>().Content; }
    void ShowResult(const char* textKey, const Text& parameter = "") {
        _done.Set(FormatList(LocalizableString{textKey}.Localize(), {parameter}));
    }

    Observable<Ref<Texture>> _picture;
    Observable<bool> _hasPicture;
    Observable<Text> _message;
    Observable<Text> _done;  // tells the player the result of the last action
    Observable<Action<>> _savePicture{{this, &SharePanelPopupContent::SavePicture}};
    Observable<Action<>> _sendEmail{{this, &SharePanelPopupContent::SendEmail}};
    bool _wasShared = false, _wasMailed = false;
};

}

// The texts are tokenized once, before the panel gets them, so what is shown, copied and mailed is
// the same.
void NativeShareService::Share(ShareContent content, Answer<bool> onShared) {
    for (auto* text : {&content.Subject, &content.Message}) {
        *text = Service<ITokenizationService>()->Tokenize(*text);
    }
    Service<IPopupsService>()->OpenPopup(
        Make<SharePanelConfig>(std::move(content), std::move(onShared)), true);
}

// Like ShareProfile, this passes no parameters, so the link is the first one that the message can
// use.
void NativeShareService::GenericInvite() {
    OpenSharePanel({RewardedInviteContext::NONE, "SOCIAL_GENERIC_INVITE_CONTENT_CUSTOMIZED_MESSAGE"_text});
}

// Subject and message are escaped because they are parts of a query. A plain "&" in the message
// would end the body there; escaped, it is "%26".
void NativeShareService::SendEmail(
    const Text& subject, const Text& message, const Text& address, Function<void()> onFailed) {
    System::OpenUrl(Concat("mailto:", address, "?subject=", UrlEscape(subject), "&body=", UrlEscape(message)),
        std::move(onFailed));
}

void RegisterSharePanel() {
    REGISTER_PARTS(SharePanelPopupContent);
}

}
