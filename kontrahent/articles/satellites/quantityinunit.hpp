// A quantity of an article that is typed in any of its units and stored in its storage unit.
#pragma once
#include "platform/kadris/window.hpp"

struct ArticleUnit {
    std::string abbreviation;
    decimal factor = 1;
    bool divisible = true;

    static ArticleUnit withId(ref unit);
    static ArticleUnit named(ref article, text abbreviation);
    bool holds(decimal quantity) const;  // it is divisible, or the quantity is whole
    const char* picture() const { return divisible ? "@n16_`4" : "@n12_"; }
};

inline decimal inUnit(decimal stored, decimal factor) { return toPlaces(factor != 0 ? stored / factor : stored, 4); }

class QuantityInUnit : public Component {
public:
    QuantityInUnit(WINDOWMANAGER&, text unitCaption, Decimal<6>& stored, Decimal<6>& factor, Text<10>& unit);
    void close() override;
    // A row without a unit starts with one storage unit.
    void begin(ref article, ref storageUnit);
    bool fitsStorageUnit() const { return storage.holds(stored); }
    std::string storedText() const;  // "2,5 szt"

    Entry Quantity;
    PickEntry Unit;
private:
    void takeQuantity();
    void chooseUnit();
    void recallUnit();
    WINDOWMANAGER& manager;
    Decimal<6>&stored, &factor;
    Text<10>& unit;
    Decimal<4> entered;
    ref article, storageId;
    ArticleUnit storage;
};

// Opens the short list of articles in a mode of its own. true = one was chosen, and stands in ART2.
bool chooseFromArticles(text mode, ref warehouse = 0);
