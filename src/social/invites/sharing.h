// Shares a picture with a short text, or an invitation with the player's link.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "social/api/native_share_service.h"
#include "social/api/share_service.h"
#include "social/invites/invite_analytics.h"

namespace Lexaro {

struct ShareRequest {
    RewardedInviteContext Context{};
    LocalizableString Message;
    std::vector<Text> Parameters{};
    // Without a picture, the request is an invitation. Its link is added to the parameters.
    Ref<Texture> Picture{};
    ShareApplication Application = ShareApplication::Share;
};
// Opens the share panel, in which the player chooses how to send the request.
void OpenSharePanel(ShareRequest request);

// Opens the share panel, or the user's mail program.
class NativeShareService final : public BaseService, public INativeShareService {
public:
    bool InviteSupported() const override { return true; }
    void GenericInvite() override;
    void Share(ShareContent content, Answer<bool> onShared) override;
    void SendEmail(
        const Text& subject, const Text& message, const Text& address, Function<void()> onFailed) override;
};

class ShareService final : public BaseService, public IShareService {
public:
    bool IsAvailable() const override { return true; }
    void ShareMyBoard(const Ref<Texture>& board, const Ref<Texture>& rack) override;
    void ShareBigWord(const Ref<Texture>& board, const Ref<LexaroTurnData>& turn) override;
    void ShareSummary(const Ref<Texture>& board, bool isDuel) override;
    void ShareScore(const Ref<ScoreMeterModel>& score) override;
    void ShareCompletedCollection(const Ref<Texture>& album, const Text& name) override;
    void ShareProfile() override;
    void ShareLink(ShareApplication application) override;
};

// Opens a popup that shows what will be shared. When the player accepts, a picture of it is added to the
// request, and the request is sent.
struct SharePopupConfig : PopupConfig {
    const char* Entity;  // for analytics
    ShareRequest Request;
    Ref<Texture> Board{}, Rack{};
    Ref<LexaroTurnData> Turn{};  // the turn with the big word
    Ref<Object> Subject{};       // the model for the screen file, if no match is shared

    SharePopupConfig(const char* asset, const char* archive, const char* entity, ShareRequest request)
        : PopupConfig(asset, archive), Entity(entity), Request(std::move(request)) {}
};

void RegisterSharePanel();
void RegisterSharePopups();

}
