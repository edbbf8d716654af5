// Sends a picture with a few words, or an invitation with the player's link, to whomever he chooses.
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
    // without one it is an invitation: the link comes after its parameters
    Ref<Texture> Picture{};
    ShareApplication Application = ShareApplication::Share;
};
void SendShare(ShareRequest request);

class NativeShareService final : public BaseService, public INativeShareService {
public:
    bool InviteSupported() const override { return true; }
    void GenericInvite() override;
    void Share(ShareContent content, Answer<bool> shared) override;
    void SendEmail(
        const Text& subject, const Text& message, const Text& address, Function<void()> failed) override;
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

// A popup whose picture is what is shared: what it shows, and the words that go with it.
struct SharePopupConfig : PopupConfig {
    const char* Entity;  // for analytics
    ShareRequest Request;
    Ref<Texture> Board{}, Rack{};
    Ref<LexaroTurnData> Turn{};  // a big word's
    Ref<Object> Subject{};       // or what its file binds

    SharePopupConfig(const char* asset, const char* archive, const char* entity, ShareRequest request)
        : PopupConfig(asset, archive), Entity(entity), Request(std::move(request)) {}
};

void RegisterSharePanel();
void RegisterSharePopups();

}
