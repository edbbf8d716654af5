// Quests are the server's challenges of the type EXERCISE. The quest that ends first is the main quest.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct QuestModel;

// Raised for each quest when any of them has changed. If there are no quests left, it is raised once.
struct QuestEvent {
    Ref<QuestModel> Model{};  // null if there are no quests left
};

class IQuestService : public virtual IBaseService {
public:
    virtual bool Busy() const = 0;  // the quests haven't been loaded yet
    // Finds a quest or a task by its Id or its ChallengeId. Without an id, returns the main quest.
    virtual Ref<QuestModel> GetQuest(const Text& id = nullptr) const = 0;
    virtual std::vector<Ref<QuestModel>> GetQuests() const = 0;  // the main quest comes first; without tasks
    bool HasQuest(const Text& id = nullptr, bool includeExpired = false) const;

    // Collects everything that the player can collect. If the quest has expired, it is extended instead.
    virtual void Claim(const Ref<QuestModel>&, Answer<> done) = 0;
    // Opens the popup of a quest. For a task, opens the place where the player can do it.
    virtual void Navigate(const Ref<QuestModel>&) = 0;
    virtual void PostViewEvent(const Ref<QuestModel>&) = 0;  // the player has seen the current progress

    // New players have a first quest. If it has expired or is complete, this opens its popup, unless
    // something else is going on. Answers when the popup is closed, or at once if there is no popup.
    virtual void ShowPopup(Answer<> done) = 0;
};

}
