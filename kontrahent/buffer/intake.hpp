// Lines come into the buffer, and are made fit to leave it.
#pragma once
#include "kontrahent/buffer/target.hpp"
#include "platform/common/devices/collectorfile.hpp"
#include "platform/tables/bufor_pozycja.hpp"
#include <optional>

namespace goods_buffer {

class Intake {
public:
    Intake(const Target&, ref employee);

    ref readCollector();        // a transmission for each of its documents; answers the last, 0 = none
    ref addByHand(ref buffer);  // one unit of an article that the user picks; answers the line
    // Looks at the marked lines, or at all, and asks what to do about unknown codes. Answers how many faults are left.
    int check(ref buffer, bool quietWhenSound);
    // These three are about the line in BUFP.
    bool associate();
    bool createArticle();
    void removeArticle();

    byte typedPrices = 0;     // those of the collector stay
    byte codeQuantities = 0;  // the default quantity of a barcode multiplies
    const std::string warehouseSymbol;
private:
    enum class Resolved { yes, no, skipped, stop };
    Resolved resolve();
    std::optional<BuforPozycja> lineOf(const SCANER_DATA&, ref article, ref buffer, date day);
    struct Article {  // what a line does not keep of it
        decimal usualQuantity = 1;
        std::string vatCode;
    };
    std::optional<Article> takeArticle(BuforPozycja&, ref article) const;
    void lookUpPrice(BuforPozycja&, date day);
    bool admits(BuforPozycja&);
    void tellWarnings();
    bool fillFromArticle(ref article);
    ref store(const std::vector<SCANER_DATA>& document);

    const Target& target;
    const ref employee;
    const bool lastPriceFirst;
    std::vector<std::string> warnings;  // lines are made in a transaction, where nothing may be shown
};

// The form of the line in BUFP, whose article stands in ART.
void BuforPozycja_Upd();
// A condition on the transmissions. `buildOnly`: from the criteria last accepted, without the window.
std::string FiltrBufora(byte buildOnly);

}
