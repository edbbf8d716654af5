#include "social/api/records/friends.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/friends.h"
#include "social/api/records/profile.h"

namespace Lexaro {

const RecordType FriendsModuleRequest::record = RecordType::Of<FriendsModuleRequest>("FriendsModuleRequest", nullptr, {
    {1, "Order", &FriendsModuleRequest::Order},
    {2, "Take", &FriendsModuleRequest::Take},
    {3, "Skip", &FriendsModuleRequest::Skip},
    {4, "Locale", &FriendsModuleRequest::Locale},
    {5, "Search", &FriendsModuleRequest::Search},
    {6, "Filter", &FriendsModuleRequest::Filter},
    {7, "Traits", &FriendsModuleRequest::Traits},
    {8, "FromDateTime", &FriendsModuleRequest::FromDateTime},
    {9, "SortOptions", &FriendsModuleRequest::SortOptions},
});

const RecordType FriendsModuleMultiRequest::record = RecordType::Of<FriendsModuleMultiRequest>("FriendsModuleMultiRequest", nullptr, {
    {1, "Requests", &FriendsModuleMultiRequest::Requests},
});

const RecordType FriendsModuleUser::record = RecordType::Of<FriendsModuleUser>("FriendsModuleUser", nullptr, {
    {1, "User", &FriendsModuleUser::User},
    {2, "Source", &FriendsModuleUser::Source},
    {3, "Reason", &FriendsModuleUser::Reason},
    {4, "Rewards", &FriendsModuleUser::Rewards},
    {5, "ReasonSupportInfo", &FriendsModuleUser::ReasonSupportInfo},
    {6, "Expiration", &FriendsModuleUser::Expiration},
});

const RecordType FriendsModuleResponse::record = RecordType::Of<FriendsModuleResponse>("FriendsModuleResponse", &Response::record, {
    {101, "Friends", &FriendsModuleResponse::Friends},
    {102, "Total", &FriendsModuleResponse::Total},
    {103, "Take", &FriendsModuleResponse::Take},
    {104, "Skip", &FriendsModuleResponse::Skip},
    {105, "ShowFriendsInfoCard", &FriendsModuleResponse::ShowFriendsInfoCard},
    {106, "Locale", &FriendsModuleResponse::Locale},
    {107, "SortOrder", &FriendsModuleResponse::SortOrder},
    {108, "Search", &FriendsModuleResponse::Search},
    {109, "Filter", &FriendsModuleResponse::Filter},
    {110, "LastRefresh", &FriendsModuleResponse::LastRefresh},
    {111, "Traits", &FriendsModuleResponse::Traits},
    {112, "ReengagedFriend", &FriendsModuleResponse::ReengagedFriend},
});

const RecordType FriendsModuleMultiResponse::record = RecordType::Of<FriendsModuleMultiResponse>("FriendsModuleMultiResponse", &Response::record, {
    {101, "Responses", &FriendsModuleMultiResponse::Responses},
});

}
