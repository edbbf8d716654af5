// The server's exercises, as quests. The main one is that which ends first.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct QuestModel;

struct QuestEvent {  // one has come, got on or gone
    Ref<QuestModel> Model{};  // null when there is none any more
};

class IQuestService : public virtual IBaseService {
public:
    virtual bool Busy() const = 0;  // it does not know yet which there are
    // by either id, tasks too; without one, the main quest
    virtual Ref<QuestModel> GetQuest(const Text& id = nullptr) const = 0;
    virtual std::vector<Ref<QuestModel>> GetQuests() const = 0;  // the main one first; no tasks
    bool HasQuest(const Text& id = nullptr, bool includeExpired = false) const;

    // what there is to collect; one that has expired is extended
    virtual void Claim(const Ref<QuestModel>&, Answer<> done) = 0;
    virtual void Navigate(const Ref<QuestModel>&) = 0;  // to its popup; a task leads to where it is done
    virtual void PostViewEvent(const Ref<QuestModel>&) = 0;  // the player has seen it as it is now

    // The popup of a first quest that has run out or is complete, if nothing else is going on. Answers when it is closed.
    virtual void ShowPopup(Answer<> done) = 0;
};

}
