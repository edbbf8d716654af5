/*
 * Turns a platform response into a state and an error code; a null response gives ERROR with code
 * 0.
 */
#include "framework/mvvm/harbix_response.h"

namespace Harbix {

HarbixResponse<>::HarbixResponse(const Ref<Response>& response)
    : State(response && response->IsSuccess ? HarbixDataState::SUCCESS : HarbixDataState::ERROR),
      ErrorCode(response && response->Error ? response->Error->ErrorCode : 0) {}

std::string HarbixResponse<>::ToString() const {
    return Concat(EnumName(State), " (", ErrorCode, ')');
}

}
