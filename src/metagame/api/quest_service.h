#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct QuestEvent {};  // one has come, or got on

class IQuestService : public virtual IBaseService {
public:
    virtual void ShowPopup(Answer<> done) { done(); }  // of quests that the last turn has brought on, if there are any
};

}
