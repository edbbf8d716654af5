// The popups about the player's account: conflicts, recovery, bans and invitations to connect it.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/dynamic_game_popup.h"

namespace Lexaro {

struct LexaroPlayerModel;

// The player has signed in with an identity, such as an e-mail address, that belongs to another account. The
// popup asks which of the two accounts to go on with.
struct AccountConflictConfig : PopupConfig {
    Ref<LexaroPlayerModel> currentPlayer, conflictPlayer;
    Answer<bool> onAction;  // true: the player chose conflictPlayer

    AccountConflictConfig(
        Ref<LexaroPlayerModel> current, Ref<LexaroPlayerModel> conflict, Answer<bool> onAction)
        : PopupConfig("AccountConflictPopupContent", "popups/errors.ab"),
          currentPlayer(std::move(current)),
          conflictPlayer(std::move(conflict)),
          onAction(std::move(onAction)) {}
};

// The player is about to leave a guest account. Only the recovery link, which has just been copied to the
// clipboard and saved in a file, leads back to it.
struct GuestLeavesConfig : PopupConfig {
    Text Name;
    Text LinkFile;
    Answer<bool> OnDecided;  // true: the player confirmed it

    GuestLeavesConfig(Text name, Text linkFile, Answer<bool> onDecided)
        : PopupConfig("GuestLeavesPopupContent", "popups/errors.ab"),
          Name(std::move(name)),
          LinkFile(std::move(linkFile)),
          OnDecided(std::move(onDecided)) {}
};

// Shows the account that a recovery link belongs to, and switches to it if the player accepts.
struct AccountRecoveryConfig : PopupConfig {
    Text RecoverySecret;

    explicit AccountRecoveryConfig(Text secret)
        : PopupConfig("AccountRecoveryPopupContent", "popups/errors.ab"), RecoverySecret(std::move(secret)) {}
};

// EXPIRATION_DERIVED means SUSPENSION if the ban has an end, otherwise PERM.
enum class BanType : int32_t { SUSPENSION = 0, PERM = 1, SUSPENSION_NO_DATE = 2, EXPIRATION_DERIVED = 3 };
ENUM_NAMES(BanType, SUSPENSION, PERM, SUSPENSION_NO_DATE, EXPIRATION_DERIVED)

// Tells the player that the account is banned. The accept button quits the game.
struct BanHammerConfig : PopupConfig {
    BanType banType;
    std::optional<DateTime> banExpiration;
    Answer<> onExpiration;  // called when the ban ends or the popup is removed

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

// Invites the player to connect the account to Facebook. The content type selects the reasons given.
struct FacebookConnectConfig : DynamicGamePopupConfig {
    FBUpsellType ContentType;

    explicit FacebookConnectConfig(FBUpsellType type)
        : DynamicGamePopupConfig("FacebookConnectPopupContent", "popups/social.ab"), ContentType(type) {}
};

}
