#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

struct TournamentModel : ModelBase {
    Text Id;
};

class ITournamentService : public virtual IBaseService {
public:
    virtual Ref<TournamentModel> GetOrCreateTournament(const Text& /*id*/) { return nullptr; }
};

}
