// The prize boxes as the designers write them: "gacha.json" of the content bundle "Economy".
//
// Opening a box goes through its slots in their order. Each slot gives one thing at most: it chooses one of its options by
// weight, among those that have something for this player, and the option chooses the thing.
#pragma once
#include "framework/SettingsEnum.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "player/DanceType.h"
#include "rewards/gacha/GachaPlayer.h"
#include "rewards/gacha/GachaPool.h"

namespace game {

struct GachaSlot {
    static void Describe(engine::Describer<GachaSlot>& type);

    struct Options {
        static void Describe(engine::Describer<Options>& type);
        virtual ~Options() = default;
        // What it has for the player, given what the box gave him before.
        virtual GachaOffline::InventoryPool ItemPool(const GachaOffline::Player& player, const Transaction& transaction,
                                                     bool noCatalogueDuplicates) const = 0;

        bool allowDuplicateOfDifferentSubType = false; // after a reward of this kind another one of a different sort may come
        bool allowDuplicateOfSameSubType = false;      // and one of the same sort
        float weight = 1;
    };

    struct CurrencyOptions final : Options {
        static void Describe(engine::Describer<CurrencyOptions>& type);
        GachaOffline::InventoryPool ItemPool(const GachaOffline::Player&, const Transaction&, bool) const override;

        SettingsEnum<CurrencyType> type;
        engine::AnimationCurve value = engine::AnimationCurve::FromTo(0, 1, 1, 100);
    };

    struct BoosterOptions final : Options {
        struct BoosterOption {
            static void Describe(engine::Describer<BoosterOption>& type);

            SettingsEnum<OffBoardBoosterType> type;
            float weight = 1;
            engine::AnimationCurve value = engine::AnimationCurve::FromTo(0, 1, 1, 10);
        };
        static void Describe(engine::Describer<BoosterOptions>& type);
        GachaOffline::InventoryPool ItemPool(const GachaOffline::Player&, const Transaction&, bool) const override;

        std::vector<BoosterOption> boosterOptions;
    };

    struct AccessoryOptions final : Options {
        struct AccessoryOption {
            static void Describe(engine::Describer<AccessoryOption>& type);

            SettingsEnum<GachaAccessoryType> type;
            float weight = 1;
        };
        static void Describe(engine::Describer<AccessoryOptions>& type);
        GachaOffline::InventoryPool ItemPool(const GachaOffline::Player&, const Transaction&, bool) const override;

        SettingsEnum<CatalogueItem::Tier> tier;
        std::vector<AccessoryOption> accessoryOptions;
        std::vector<std::string> tags;       // an item needs all of them
        bool shouldUseAccessoryType = false; // summaries speak of accessories, whatever they are
    };

    struct OutfitOptions final : Options {
        static void Describe(engine::Describer<OutfitOptions>& type);
        GachaOffline::InventoryPool ItemPool(const GachaOffline::Player&, const Transaction&, bool) const override;

        SettingsEnum<DanceType> type;
        SettingsEnum<CatalogueItem::Tier> tier;
        std::vector<std::string> tags;
    };

    // Currencies, boosters, accessories, outfits, each kind in the order of the file.
    std::vector<const Options*> GetOptions() const;
    // Adds one line to the transaction, or none if the slot may give nothing. False when it has nothing for this player.
    bool PickItems(const GachaOffline::Player& player, Transaction& transaction, bool noCatalogueDuplicates) const;

    std::string m_slotName;
    float m_nothingWeight = 0;
    std::vector<CurrencyOptions> m_currencyOptions;
    std::vector<BoosterOptions> m_boosterOptions;
    std::vector<AccessoryOptions> m_accessoryOptions;
    std::vector<OutfitOptions> m_outfitOptions;
};

struct GachaBox {
    static void Describe(engine::Describer<GachaBox>& type);

    // What this box gives the player. None when it has nothing for him. Throws for a box that is written wrongly.
    std::optional<Transaction> OpenBox(const GachaOffline::Player& player, TransactionEnvironment environment) const;

    // What the player owns is not drawn in the modes "Never", which is also that of an empty text, and "Avoid"; a box of the
    // latter that has nothing else for him opens as one of "DontCare". There it comes and turns into currency.
    static bool NoCatalogueDuplicates(std::string_view mode);

    std::string name;
    std::string duplicatemode;
    std::vector<GachaSlot> slots;

private:
    std::optional<Transaction> OpenBox(const GachaOffline::Player& player, TransactionEnvironment environment,
                                       bool noCatalogueDuplicates) const;
    void SetAccessoryType();
};

struct GachaBoxes {
    static void Describe(engine::Describer<GachaBoxes>& type);

    // The first one of that name, or none.
    const GachaBox* Find(std::string_view name) const;

    std::vector<GachaBox> gachaBoxes;
};

} // namespace game
