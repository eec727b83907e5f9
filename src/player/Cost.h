// Prices.
#pragma once
#include "player/CurrencyType.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

struct Cost;

class ICostable {
public:
    virtual ~ICostable() = default;
    virtual Cost GetCost() const = 0;
};

// A price as its label shows it.
struct SingleTypeCost {
    CurrencyType type = CurrencyType::Real;
    std::string text;   // may be a term
    int64_t amount = 0; // in millionths
};

// An amount of coins and diamonds, or a product of the store.
struct Cost {
    int32_t Coins = 0;
    int32_t Diamonds = 0;
    std::string IAP; // the product's id, else empty

    bool operator==(const Cost&) const = default;
    Cost GetCost() const { return *this; }
    bool IsFree() const { return Coins == 0 && Diamonds == 0 && IAP.empty(); }

    // Throws when both prices are products of the store: such offers must not be made.
    static void Accumulate(Cost& destination, const Cost& cost);
    // Of anything that has a GetCost.
    template <class T>
    static Cost Sum(const std::vector<T>& costables) {
        Cost sum;
        for (const T& costable : costables) {
            if constexpr (requires { costable->GetCost(); })
                Accumulate(sum, costable->GetCost());
            else
                Accumulate(sum, costable.GetCost());
        }
        return sum;
    }

    // Throws for a price in several currencies: no label can show it.
    SingleTypeCost ToSingleType(bool freeIsVideoAd) const;
};

// A price that is worked out when it is first asked for, and then stays.
class CostUtil : public ICostable {
public:
    using CostDelegate = std::function<Cost()>;

    explicit CostUtil(CostDelegate calculate) : m_costDelegate(std::move(calculate)) {}

    Cost GetCost() const override {
        if (!m_cachedCost)
            m_cachedCost = m_costDelegate();
        return *m_cachedCost;
    }

private:
    CostDelegate m_costDelegate;
    mutable std::optional<Cost> m_cachedCost;
};

// The same for the sum of what several things cost.
template <class T>
class CostUtil2 final : public CostUtil {
public:
    explicit CostUtil2(std::vector<T> costables) :
        CostUtil([costables = std::move(costables)] { return Cost::Sum(costables); }) {}
};

} // namespace game
