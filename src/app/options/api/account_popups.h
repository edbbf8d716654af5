// What the player is asked or told about his account.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/dynamic_game_popup.h"

namespace Lexaro {

struct LexaroPlayerModel;

// An identity that he has signed in with belongs to another account.
struct AccountConflictConfig : PopupConfig {
    Ref<LexaroPlayerModel> currentPlayer, conflictPlayer;
    Answer<bool> onAction;  // true: he goes on with the other one

    AccountConflictConfig(
        Ref<LexaroPlayerModel> current, Ref<LexaroPlayerModel> conflict, Answer<bool> onAction)
        : PopupConfig("AccountConflictPopupContent", "popups/errors.ab"),
          currentPlayer(std::move(current)),
          conflictPlayer(std::move(conflict)),
          onAction(std::move(onAction)) {}
};

// Nothing but a link, which he has in his clipboard, leads back to the account that he is about to leave.
struct GuestLeavesConfig : PopupConfig {
    Text Name;
    Answer<bool> Leaves;

    GuestLeavesConfig(Text name, Answer<bool> leaves)
        : PopupConfig("GuestLeavesPopupContent", "popups/errors.ab"),
          Name(std::move(name)),
          Leaves(std::move(leaves)) {}
};

struct AccountRecoveryConfig : PopupConfig {
    Text RecoverySecret;

    explicit AccountRecoveryConfig(Text secret)
        : PopupConfig("AccountRecoveryPopupContent", "popups/errors.ab"), RecoverySecret(std::move(secret)) {}
};

enum class BanType : int32_t { SUSPENSION = 0, PERM = 1, SUSPENSION_NO_DATE = 2, EXPIRATION_DERIVED = 3 };

struct BanHammerConfig : PopupConfig {
    BanType banType;
    std::optional<DateTime> banExpiration;
    Answer<> onExpiration;  // also when the popup is taken away

    explicit BanHammerConfig(
        BanType type, std::optional<DateTime> expiration = {}, Answer<> onExpiration = nullptr)
        : PopupConfig("BanHammerPopupContent", "popups/banhammer.ab"),
          banType(type),
          banExpiration(expiration),
          onExpiration(std::move(onExpiration)) {}
};

enum class FBUpsellType : int32_t {
    SocialVIPAds = 0,
    FriendsAndFamily = 1,
    AccountSync = 2,
    SocialVIPStack = 3
};
ENUM_NAMES(FBUpsellType, SocialVIPAds, FriendsAndFamily, AccountSync, SocialVIPStack)

// Invites him to link the social network, for one reason or another.
struct FacebookConnectConfig : DynamicGamePopupConfig {
    FBUpsellType ContentType;

    explicit FacebookConnectConfig(FBUpsellType type)
        : DynamicGamePopupConfig("FacebookConnectPopupContent", "popups/social.ab"), ContentType(type) {}
};

}
