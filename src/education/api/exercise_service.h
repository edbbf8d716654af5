// The week's exercise: seven tasks, each of which brings the player to the next of seven rewards.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

class ExerciseModel;

struct ExerciseEvent : SingletonEvent<ExerciseEvent> {  // it may have changed
    Ref<ExerciseModel> Model;
};

class IExerciseService : public virtual IBaseService {
public:
    virtual Ref<ExerciseModel> Exercise() const = 0;  // always the same one, filled anew
    virtual void PostSeen() = 0;

    // These answer once the player has seen his rewards.
    // the next milestone; at the end, all that is left
    virtual void Collect(Answer<HarbixResponse<>> callback) = 0;
    // one milestone, which is then collected
    virtual void BuyProgress(Answer<HarbixResponse<>> callback) = 0;
};

}
