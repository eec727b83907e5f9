// What more moves cost in a cup. Whatever its definition leaves open is as in other levels.
#pragma once
#include "backend/TournamentDefinition.h"
#include "match3/rules/Match3Settings.h"

namespace game {

// Answers each question about extra moves from the cup's own terms, or from Match3Settings where
// the terms leave it open. The choice is made anew at each call and for each value by itself, so
// one cup can mix both sources.
class TournamentExtraMoves final : public IExtraMovesInfo {
public:
    explicit TournamentExtraMoves(TournamentDefinition::ExtraMovesDef terms) : m_terms(std::move(terms)) {}

    int GetPaidMovesAmount() const override { return Choose(m_terms.PaidMovesAmount, GetOthers().PaidMovesAmount); }
    const std::vector<int>& GetPaidMovesPricing() const override {
        // For a list, empty means open. The reference leads into this object or the settings, so
        // it must not outlive them.
        return m_terms.PaidMovesPricing.empty() ? GetOthers().GetPaidMovesPricing() : m_terms.PaidMovesPricing;
    }
    int GetAdMovesAmount() const override { return Choose(m_terms.AdMovesAmount, GetOthers().AdMovesAmount); }
    // A near miss has no terms of its own in a cup.
    int GetSoClosePaidMovesAmount() const override { return GetPaidMovesAmount(); }
    const std::vector<int>& GetSoClosePaidMovesPricing() const override { return GetPaidMovesPricing(); }
    int GetSoCloseAdMovesAmount() const override { return GetAdMovesAmount(); }
    int GetAdMovesMaxPerDay() const override { return Choose(m_terms.AdMovesMaxPerDay, GetOthers().AdMovesMaxPerDay); }
    int GetAdMovesMaxPerLevel() const override { return Choose(m_terms.AdMovesMaxPerLevel, GetOthers().AdMovesMaxPerLevel); }

private:
    static const Match3Settings& GetOthers() { return Match3Settings::Instance(); }
    // Only a negative number means open: 0 ads per day stays 0, while -1 takes the usual limit.
    static int Choose(int own, int others) { return own < 0 ? others : own; }

    TournamentDefinition::ExtraMovesDef m_terms;
};

} // namespace game
