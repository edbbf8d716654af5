// Settings of the warnings that a coach can give.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Lexaro {

// Common base that lets one setting hold any of the warning configurations below. A new subclass
// also needs an entry with a free number in the list that defines this record in the .cpp.
struct EducationMoveWarningsConfigValue : Record {
    static const RecordType record;
    // Stays pure, so the base itself can't be created. Through a Ref to the base, this call is
    // what reveals the actual type.
    const RecordType& recordType() const override = 0;
};

struct ComplementaryTileWarning : Record {
    Text Key;
    Text Tile;
    std::vector<Text> Complementaries;
    int FeedbackOrder = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ComplementaryTileRackLeaveEvaluationConfiguration : EducationMoveWarningsConfigValue {
    std::vector<Ref<ComplementaryTileWarning>> Complements;

    // Hides the record inherited from the base. Without this declaration the next method would
    // still compile, but would return the record of the base.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NoConsonantsLeaveEvaluationConfiguration : EducationMoveWarningsConfigValue {
    int MinimumRackLength = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same shape as the consonants configuration but is a type of its own, because the kind of
// warning is told by the type and not by a field.
struct NoVowelsLeaveEvaluationConfiguration : EducationMoveWarningsConfigValue {
    int MinimumRackLength = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SuggestedMovesAsWarningsConfiguration : Record {
    Text Key;
    std::vector<Text> WhenLeaveDoesNotContain;
    int Relevancy = 0;
    int FeedbackOrder = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SuggestedMovesAsWarningsAssessorConfiguration : EducationMoveWarningsConfigValue {
    std::vector<Ref<SuggestedMovesAsWarningsConfiguration>> SuggestedMoveConfiguration;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TooManySameTileRackLeaveEvaluationConfiguration : EducationMoveWarningsConfigValue {
    int MaxAllowed = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationMoveAssessmentRelevancySettings : Record {
    // Unset differs from 0 in both fields, and a plain if on them tests for presence, not for the
    // value. The record allows both, either or neither to be set, so readers must handle each
    // case.
    std::optional<int> Multiplier;
    std::optional<int> FixedValue;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationMoveAssessmentSettings : Record {
    Text Key;
    Ref<EducationMoveAssessmentRelevancySettings> RelevancySettings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EducationMoveWarningsSetting : Record {
    Text Key;
    // Must be filled with one of the concrete subclasses, since the base is abstract. Ask
    // recordType() which one it is.
    Ref<EducationMoveWarningsConfigValue> Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
