// Makes quests out of the player's challenges, and tells the player about them with toasts, popups and
// reminders.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "metagame/challenges/challenges_service.h"
#include "modes/api/lobby_event.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class LexaroToastModel;

inline constexpr const char* QUEST_BADGE_CATEGORY = "quest";

// These functions set the pictures of a quest or a task. The server sends the name of a style, and an
// archive with that name contains the pictures.
namespace QuestStyle {
void SetPictures(QuestModel& quest, bool includeReward);
}
namespace QuestSubStyle {
void SetPictures(QuestModel& task);
}

// Goes where a quest, a task or an exercise can be done. Two arguments tell analytics what has led the player
// there: `funnel` is for a new game, and `source` for the offer that some links open.
void FollowTaskLink(const Text& link, const Text& funnel, const Text& source);

struct QuestsOfPlayer {
    using QuestsById = OrderedMap<Text, Ref<QuestModel>>;

    std::vector<Ref<QuestModel>> _quests;  // the quest that ends first comes first
    // All quests and tasks, by Id. A model is kept as long as its challenge exists.
    QuestsById _questsById;
    OrderedMap<Text, int> _seenProgressById;  // by Id: the progress that the player has last seen
    std::vector<Ref<QuestModel>> _unreportedTasks;  // the player hasn't been told about these yet
    // The expired quests that the server has been asked to extend: their Ids, and when they expired.
    std::set<std::pair<Text, DateTime>> _requestedExtensions;
    Answer<> _onPopupClosed;  // for the caller of ShowPopup
    int _pipCount = 0;
};

class QuestService final : public BaseService,
                           OfPlayer<QuestsOfPlayer>,
                           public IQuestService,
                           public IHomeLobbyPipCounter,
                           ILobbyEvent,
                           public Tracked {
public:
    bool Busy() const override { return !_challenges->IsLoaded(); }
    Ref<QuestModel> GetQuest(const Text& id = nullptr) const override;
    std::vector<Ref<QuestModel>> GetQuests() const override { return _quests; }
    int GetLobbyPipCount() const override;  // how many quests and daily chests can be collected

    void Claim(const Ref<QuestModel>& quest, Answer<> done) override;
    void Navigate(const Ref<QuestModel>& quest) override;
    void PostViewEvent(const Ref<QuestModel>& quest) override;
    void ShowPopup(Answer<> done) override;

private:
    // The main quest's tile in the events lobby.
    EventFeatureModel GetEventFeatureModel() const override {
        return {LobbyEventId::Quest, QUEST_BADGE_CATEGORY};
    }
    FeatureLocks FeatureLock() const override { return FeatureLocks::QUEST_TOASTS; }
    bool IsConfigEnabled() const override { return true; }
    bool IsLocked() const override;
    bool ExistsModel() const override { return !_quests.empty() && !_quests[0]->HasExpired(); }
    Ref<EventConfigModel> GetEventConfigModel() override;
    Ref<EventInfoModel> GetEventInfoModel() const override;
    Text GetDescriptionText() const override { return _quests.empty() ? "" : _quests[0]->DisplayDescription; }
    bool GetIsNew() const override;
    int NumberOfPendingRewards() const override { return !_quests.empty() && _quests[0]->RewardState(); }
    void OnActiveClicked(EventsLobbyContainerId) override { Navigate(GetQuest()); }

    void Init() override;
    void HydrateData();
    // Makes or updates the quest of a challenge, and tells the player about new progress. `previousQuests`
    // are the models until now. `parent` is the quest to which a task belongs, or null for a quest.
    Ref<QuestModel> HydrateQuest(
        const ChallengeModel& challenge, const QuestsById& previousQuests, const QuestModel* parent);
    void ReportNewProgress(const Ref<QuestModel>& quest, int previousProgress);
    void RequestExtensions();
    void RaiseQuestEvents();
    Ref<LexaroToastModel> MakeProgressToast(const Ref<QuestModel>& quest, LocalizableString title,
        const Ref<QuestMilestoneModel>& milestone = nullptr) const;
    void QueueProgressToast(const Ref<QuestModel>& quest, LocalizableString title,
        const Ref<QuestMilestoneModel>& milestone = nullptr);
    void QueueTasksToast();
    void ScheduleReminders();
    bool MayOpenPopup() const;

    Service<ChallengesService> _challenges;
};

}
