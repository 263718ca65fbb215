// Positions without their form: scanned and typed codes, steps by one, the quick issue and the data collector.
#pragma once
#include "dokument/frame/formslots.hpp"
#include "dokument/frame/positionlist.hpp"
#include "dokument/frame/readerparts.hpp"

// Takes the window's scans and the list's Shift+Plus and Shift+Minus, and follows the list's access.
class PositionReader : public Component {
public:
    PositionReader(WINDOWMANAGER&, PositionList&, FormSlots&);
    Node place() override { return row(Barcode, Mode, Collector, stretch(), Quick); }
    void prepare() override;
    void addItems(POPUPCLASS&);
    void searchOnly();  // from now on, and neither collector nor quick issue
    bool onlySearches() const { return searching; }

    bool verifies = false;  // a deferred receipt: scans only lower quantities, and the collector compares
    bool stepsByKey = true;
    Handler beforeAdding;      // of a scanned article, which is in ART; 5 refuses
    Handler beforeCollecting;  // the buffer reads the header as it is stored; 5 refuses
    Button Barcode{owner,
                   "",
                   {this, &PositionReader::askForCode},
                   {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true, .tip = "F11 Kod kreskowy."}};
    ReaderSwitch Mode;
    Button Collector{owner,
                     "Kolektor",
                     {this, &PositionReader::openCollector},
                     {.icon = "kolektor", .key = Key::Ctrl + Key::F11, .skipped = true, .tip = "Ctrl+F11 Kolektor."}};
    QuickCode Quick;
private:
    struct Scan;
    void takeScanned(text code);
    void askForCode();
    Scan resolve(text code);
    bool addsAnew();
    void lookUp(Scan&);
    bool slotsAllow(Scan&);
    void changeScanned(const Scan&);
    void addScanned(const Scan&);
    bool readForQuickChange(ref position) const;
    void stepQuantity(int step);
    void dropSurplusCodes(decimal quantity) const;
    void storeQuantity(decimal quantity);
    void openCollector();
    PositionList& list;
    FormSlots& slots;
    bool searching = false;
};
