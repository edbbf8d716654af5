#include "spare/records/push_opt_in.h"

#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

const RecordType PushOptInMazeRecord::record = RecordType::Of<PushOptInMazeRecord>("PushOptInMazeRecord", nullptr, {
    {1, "UsedForPushOptIn", &PushOptInMazeRecord::UsedForPushOptIn},
    {2, "NumberOfExploredTiles", &PushOptInMazeRecord::NumberOfExploredTiles},
});

const RecordType PushOptInCacheModel::record = RecordType::Of<PushOptInCacheModel>("PushOptInCacheModel", nullptr, {
    {1, "MazeRecordDictionary", &PushOptInCacheModel::MazeRecordDictionary},
    {2, "PopupShownDictionary", &PushOptInCacheModel::PopupShownDictionary},
    {3, "FirstTimeTriggeredDictionary", &PushOptInCacheModel::FirstTimeTriggeredDictionary},
    {4, "IsPopupDisabled", &PushOptInCacheModel::IsPopupDisabled},
    {5, "IsFlowInProgress", &PushOptInCacheModel::IsFlowInProgress},
    {6, "NumberOfCompletedTournaments", &PushOptInCacheModel::NumberOfCompletedTournaments},
    {7, "NumberOfCompletedTreeClimb", &PushOptInCacheModel::NumberOfCompletedTreeClimb},
    {8, "LastPlayedTreeClimbId", &PushOptInCacheModel::LastPlayedTreeClimbId},
    {9, "LastPopupShownDateTime", &PushOptInCacheModel::LastPopupShownDateTime},
    {10, "PlayedDudTowers", &PushOptInCacheModel::PlayedDudTowers},
    {11, "DictionaryForPlayedTreeClimbSeasons", &PushOptInCacheModel::DictionaryForPlayedTreeClimbSeasons},
});

}
