#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct LexaroPlayerModel;

// Everybody else.
class ILexaroPlayerService : public virtual IBaseService {
public:
    virtual Ref<LexaroPlayerModel> GetPlayer(int userId) { return (void)userId, nullptr; }  // null until it is known
    virtual void GetPlayers(const std::vector<int>& userIds, Answer<> callback) { (void)userIds, (void)callback; }  // once they are known
};

}
