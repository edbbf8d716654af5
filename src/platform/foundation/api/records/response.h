// The answers of the server.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

template <class T>
struct ResponseOf;

// The base of all answers. IsSuccess and Error are independent of each other, because both are taken over
// from the server as they are. If IsSuccess is missing there, the answer is a success.
struct Response : Record {
    Ref<::Kindrel::Error> Error;
    bool IsSuccess = true;
    Text Trace;
    Text AutoConfigGitHash;

    static Ref<Response> Success() { return Make<Response>(); }
    static Ref<Response> Failure(Ref<::Kindrel::Error> error) { return Fail<Response>(std::move(error)); }

    template <class T>
    static Ref<ResponseOf<T>> Success(decltype(ResponseOf<T>::Data) data);
    template <class T>
    static Ref<ResponseOf<T>> Failure(Ref<::Kindrel::Error> error) {
        return Fail<ResponseOf<T>>(std::move(error));
    }

    // Return an answer of another type that succeeds or fails like this one. The data isn't copied.
    template <class T>
    Ref<ResponseOf<T>> Cast() const {
        return IsSuccess ? Make<ResponseOf<T>>() : Failure<T>(Error);
    }
    Ref<Response> WithoutData() const { return IsSuccess ? Success() : Failure(Error); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    template <class R>
    static Ref<R> Fail(Ref<::Kindrel::Error> error) {
        auto response = Make<R>();
        response->Error = std::move(error);
        response->IsSuccess = false;
        return response;
    }
};

// An answer with data. If the data is a record, `Data` is a Ref to it; otherwise it is the value itself.
template <class T>
struct ResponseOf : Response {
    std::conditional_t<std::derived_from<T, Record>, Ref<T>, T> Data{};
    Text Version;  // the version of the data, if it has one

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class T>
const RecordType ResponseOf<T>::record =
    RecordType::Of<ResponseOf>("ResponseOf", {RECORD_FIELDS(ResponseOf, Data = 101, Version = 102)});

template <class T>
Ref<ResponseOf<T>> Response::Success(decltype(ResponseOf<T>::Data) data) {
    auto response = Make<ResponseOf<T>>();
    if constexpr (requires {
                      { data->Version } -> std::same_as<Text&>;
                  }) {
        if (data) response->Version = data->Version;
    }
    response->Data = std::move(data);
    return response;
}

}

namespace Base {
template <std::derived_from<Kindrel::Response> R>
struct FailedAnswer<Ref<R>> {
    static Ref<R> Value() {
        auto response = Make<R>();
        response->Error = FailedAnswer<Ref<Kindrel::Error>>::Value();
        response->IsSuccess = false;
        return response;
    }
};
}
