#include "spare/account_rules.h"

#include "base/strings.h"

namespace Kindrel {

Text ToString(const UserCreateRequest& request) {
    constexpr const char* mask = "***";
    return Concat("[UserCreateRequest Name=", request.Name, " DisplayName=", request.DisplayName, " AutoGenerateName=",
                  request.AutoGenerateName ? "True" : "False", " Email=", request.Email, " Password=", mask, " SsoToken=", mask, " SsoType=",
                  request.SsoType ? EnumName(*request.SsoType) : "", " GameCenterAuthRequest=",
                  request.GameCenterAuthRequest ? request.GameCenterAuthRequest->PlayerId : Text(""), "]");
}

void PopulateFromUser(UserInfo& info, const UserDto& user, bool includeDisplayName) {
    info.UserId = user.Id;
    info.Name = user.Name;
    info.DisplayName = includeDisplayName ? user.DisplayName : user.Name;
    info.UserPicture = user.UserPicture;
    info.PlayerType = user.PlayerType;
    info.Created = user.Created;
}

Ref<AchievementWithProgress> WithProgress(const Achievement& achievement, int64_t progress, AchievementStatus status, std::optional<DateTime> validTo) {
    auto copy = Make<AchievementWithProgress>();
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

}
