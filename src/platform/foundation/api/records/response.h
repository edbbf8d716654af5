#pragma once
#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

template <class T>
struct ResponseOf;

// Every answer of the server. Flag and error are two things: an answer holds whatever the server sent, and one without a
// flag is a success.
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

    // The same success or failure for somebody who expects other data. None of this one's is carried over.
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

// An answer with data: a record (then `Data` is a reference to it), a list, a plain value.
template <class T>
struct ResponseOf : Response {
    std::conditional_t<std::derived_from<T, Record>, Ref<T>, T> Data{};
    Text Version;  // of data that has one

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
