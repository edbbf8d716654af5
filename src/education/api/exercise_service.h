// The weekly exercise: seven tasks and seven rewards. Each finished task brings the player to the next
// reward.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

class ExerciseModel;

// Raised when the exercise may have changed.
struct ExerciseEvent : SingletonEvent<ExerciseEvent> {
    Ref<ExerciseModel> Model;
};

class IExerciseService : public virtual IBaseService {
public:
    virtual Ref<ExerciseModel> Exercise() const = 0;  // the same object until the client restarts
    // Called when the player has seen the exercise, which then no longer counts as new.
    virtual void PostSeen() = 0;

    // These functions answer when the player has seen the rewards.

    // Collects the next reward. Once all milestones are reached, collects everything that is left.
    virtual void Collect(Answer<HarbixResponse<>> callback) = 0;
    // Buys the next milestone and collects its reward.
    virtual void BuyProgress(Answer<HarbixResponse<>> callback) = 0;
};

}
