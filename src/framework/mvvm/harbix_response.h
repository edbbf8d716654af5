// A service's answer to a request: the data, and whether the request has succeeded.
//
//   Answer<HarbixResponse<Ref<FriendsResponse>>> done;
//   done(HarbixResponse<Ref<FriendsResponse>>(response));   // with the data or the error from the server
//
// An Answer that is dropped without a call reports an error.
#pragma once
#include "base/answer.h"
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/records/response.h"

namespace Harbix {

enum class HarbixDataState : int32_t { UNINITIALIZED = 0, SUCCESS = 1, SUCCESS_CACHE = 2, ERROR = 3 };
ENUM_NAMES(HarbixDataState, UNINITIALIZED, SUCCESS, SUCCESS_CACHE, ERROR)

template <class T = void>
struct HarbixResponse;

template <>
struct HarbixResponse<void> {
    HarbixDataState State = HarbixDataState::UNINITIALIZED;
    int ErrorCode = 0;  // the platform's error code, which is negative; 0: no error

    HarbixResponse() = default;
    HarbixResponse(HarbixDataState state, int errorCode = 0) : State(state), ErrorCode(errorCode) {}
    explicit HarbixResponse(const Ref<Response>& response);  // null counts as an error

    bool IsSuccess() const {
        return State == HarbixDataState::SUCCESS || State == HarbixDataState::SUCCESS_CACHE;
    }
    bool IsError() const { return State == HarbixDataState::ERROR; }
    bool IsCache() const { return State == HarbixDataState::SUCCESS_CACHE; }
    std::string ToString() const;  // "ERROR (-3)"
};

template <class T>
struct HarbixResponse : HarbixResponse<> {
    T Data{};

    HarbixResponse() = default;
    HarbixResponse(HarbixDataState state, int errorCode = 0) : HarbixResponse<>(state, errorCode) {}
    HarbixResponse(T data, HarbixResponse<> base) : HarbixResponse<>(base), Data(std::move(data)) {}
    explicit HarbixResponse(T data) : HarbixResponse<>(HarbixDataState::SUCCESS), Data(std::move(data)) {
        if constexpr (requires { Data == nullptr; }) {
            if (Data == nullptr) State = HarbixDataState::ERROR;
        }
    }
    template <class R>
        requires std::same_as<decltype(ResponseOf<R>::Data), T>
    explicit HarbixResponse(const Ref<ResponseOf<R>>& response) : HarbixResponse<>(Ref<Response>(response)) {
        if (response) Data = response->Data;
    }

    template <class M>
    HarbixResponse<M> ConvertResponseData(M model) const {
        return {std::move(model), *this};
    }
};

}

template <class T>
struct Base::FailedAnswer<Harbix::HarbixResponse<T>> {
    static Harbix::HarbixResponse<T> Value() { return Harbix::HarbixDataState::ERROR; }
};
