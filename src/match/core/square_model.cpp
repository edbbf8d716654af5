/*
 * Holds the state of a board square and raises a change when its view has to draw again. The glows
 * share one small on/off type, and the methods around it decide when a change is worth raising.
 * Special animations go out through a signal instead, with their delay and callback.
 */
#include "match/core/square_model.h"

#include "match/core/api/game_modes.h"

namespace Lexaro {

namespace {

SquareTemplate TemplateFor(SquareModifier modifier, GameMode mode) {
    switch (modifier) {
        // Plain squares and ordinary premiums look different from mode to mode, but golden tiles
        // and generators don't.
        case SquareModifier::DEFAULT: return GameModeExtensions::DefaultSquare(mode);
        case SquareModifier::GOLDEN_TILE: return SquareTemplate::GoldenTile;
        case SquareModifier::GENERATOR: return SquareTemplate::Generator;
        default: return GameModeExtensions::PremiumSquare(mode);
    }
}

}

void SquareModel::Glow::Show(std::vector<int> squares) {
    State = GlowStates::ON;
    Squares = std::move(squares);
}

bool SquareModel::Glow::Hide() {
    // A glow that was never on stays INIT, so OFF always means that it has been on. The squares
    // stay in the list after hiding.
    if (State != GlowStates::ON) return false;
    State = GlowStates::OFF;
    return true;
}

SquareModel::SquareModel(int index, SquareModifier modifier, GameMode mode, SquareTemplate forcedTemplate)
    : Index(index),
      Modifier(modifier),
      Template(forcedTemplate == SquareTemplate::Invalid ? TemplateFor(modifier, mode) : forcedTemplate) {}

void SquareModel::SetOccupied(bool occupied) {
    if (Modifier != SquareModifier::DEFAULT) Set(IsOccupied, occupied);
}

void SquareModel::CalculateOutline(std::vector<int> squares) {
    Outline.Show(std::move(squares));
    RaiseChange();
}

void SquareModel::CalculateHighlight(std::vector<int> squares) {
    Highlight.Show(std::move(squares));
    RaiseChange();
}

void SquareModel::CalculateWordRadar(std::vector<int> squares) {
    // A second call while the radar is on only hides it, and the new squares are dropped.
    if (!WordRadar.Hide()) WordRadar.Show(std::move(squares));
    RaiseChange();
}

void SquareModel::ResetHighlight() {
    if (Highlight.Hide()) RaiseChange();
}

void SquareModel::ShowEducationFeedbackHighlight(std::vector<int> squares, Color color) {
    EducationFeedback.Show(std::move(squares));
    EducationFeedbackColor = color;
    RaiseChange();
}

void SquareModel::HideEducationFeedbackHighlight() {
    if (EducationFeedback.Hide()) RaiseChange();
}

void SquareModel::ResetStamp(bool resetOccupied, bool resetWordRadar) {
    // Assigned directly, not through Set, so that the whole reset raises one change at the end.
    // Highlight isn't touched here; ResetHighlight does that.
    if (resetOccupied) IsTileHovering = IsOccupied = false;
    if (resetWordRadar) WordRadar.Hide();
    Outline.Hide();
    EducationFeedback.Hide();
    RaiseChange();
}

void SquareModel::SetSpecialAnimation(SquareAnimationType type, float delay, Action<int> callback) {
    OnSpecialAnimation.Raise({type, delay, -1, std::move(callback)});
}

void SquareModel::Fly(int fromIndex, float delay, SquareModifier modifier, Action<int> callback) {
    // Modifier and template change before the signal, so its listeners already read the new values
    // while the animation is still to come. No separate change is raised.
    Modifier = modifier;
    Template = SquareTemplate::Premium;
    OnSpecialAnimation.Raise({SquareAnimationType::FLY, delay, fromIndex, std::move(callback)});
}

}
