/*
 * Turns records about accounts and achievements into other forms: log text, generated sign-in
 * values, user summaries, and achievements with or without their progress. The functions share no
 * state and can be called in any order. Progress is joined to an achievement by WithProgress and
 * reduced to a small record again by ToDto, while the three reward functions all read through
 * FirstReward.
 */
#include "spare/account_rules.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "spare/records/achievements.h"

namespace Kindrel {

// The password and the token are replaced by a fixed mask, so the text doesn't even reveal their
// length or whether they were set.
Text ToString(const UserCreateRequest& request) {
    constexpr const char* mask = "***";
    return Concat("[UserCreateRequest Name=", request.Name, " DisplayName=", request.DisplayName,
        " AutoGenerateName=", request.AutoGenerateName ? "True" : "False", " Email=", request.Email,
        " Password=", mask, " SsoToken=", mask,
        " SsoType=", request.SsoType ? EnumName(*request.SsoType) : "", " GameCenterAuthRequest=",
        request.GameCenterAuthRequest ? ToString(*request.GameCenterAuthRequest) : Text(""), "]");
}

Text ToString(const GameCenterAuthRequest& request) {
    return Concat("pluginKeyUrl: ", request.PublicKeyUrl, "\nplayerId: ", request.PlayerId,
        "\nbundleIdentifier: ", request.BundleIdentifier, "\nsignature: ", request.Signature,
        "\nsalt: ", request.Salt, "\ntimestamp: ", request.Timestamp);
}

Text GameCenterEmail(const GameCenterAuthRequest& request) {
    // The same player id always gives the same address: 40 hexadecimal digits, followed by the
    // ending.
    return HexUpper(Sha1(AsBytes(request.PlayerId))) + EmailSuffix::GameCenter;
}

// All characters outside ASCII become question marks, both in the password and in the hash.
Text HashPassword(const Text& password) {
    std::string plain, hash;
    // Works on UTF-16 units, so a character that needs two of them, such as an emoji, becomes two
    // question marks.
    for (char16_t unit : ToUtf16(password.View())) plain += unit < 0x80 ? char(unit) : '?';
    // MD5 gives 16 bytes and each becomes one character: 0x41 stays "A", while 0xC3 turns into
    // "?".
    for (uint8_t byte : Md5(AsBytes(plain))) hash += byte < 0x80 ? char(byte) : '?';
    return hash;
}

void PopulateFromUser(UserInfo& info, const UserDto& user, bool includeDisplayName) {
    info.UserId = user.Id;
    info.Name = user.Name;
    info.DisplayName = includeDisplayName ? user.DisplayName : user.Name;
    info.UserPicture = user.UserPicture;
    info.PlayerType = user.PlayerType;
    info.Created = user.Created;
}

Ref<AchievementWithProgress> WithProgress(const Achievement& achievement, int64_t progress,
    AchievementStatus status, std::optional<DateTime> validTo) {
    auto copy = Make<AchievementWithProgress>();
    // Copies only the part that both types share. It must come first, because it would overwrite
    // any shared field set before it.
    static_cast<Achievement&>(*copy) = achievement;
    copy->TimeStamp = 0;
    copy->MetricProgress = progress;
    copy->Status = status;
    copy->ValidTo = validTo;
    return copy;
}

Ref<AchievementProgressDto> ToDto(const AchievementWithProgress& achievement) {
    auto progress = Make<AchievementProgressDto>();
    progress->Id = achievement.Id;
    progress->MetricProgress = achievement.MetricProgress;
    progress->Status = achievement.Status;
    progress->ValidTo = achievement.ValidTo;
    return progress;
}

// The pointer is borrowed from the achievement and must not outlive it.
static const AchievementReward* FirstReward(const AchievementWithProgress& achievement) {
    return achievement.AchievementRewards.empty() ? nullptr : achievement.AchievementRewards[0].Get();
}

std::optional<int> RewardQuantity(const AchievementWithProgress& achievement) {
    auto* reward = FirstReward(achievement);
    // The result is also empty if there is a reward without a quantity.
    return reward ? reward->Quantity : std::nullopt;
}

Text RewardCommodityKey(const AchievementWithProgress& achievement) {
    auto* reward = FirstReward(achievement);
    return reward ? reward->CommodityKey : nullptr;
}

std::optional<AchievementRewardType> RewardType(const AchievementWithProgress& achievement) {
    auto* reward = FirstReward(achievement);
    if (!reward) return std::nullopt;
    // Only this exact key means stars; a reward with any other key counts as a commodity.
    return reward->CommodityKey == "Stars" ? AchievementRewardType::Star : AchievementRewardType::Commodity;
}

}
