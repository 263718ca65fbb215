// The contractors of the company that the user may see: columns, orders and colours.
#pragma once
#include "platform/kadris/browse.hpp"
#include "platform/tables/kontrahent.hpp"

namespace contractor_list {

inline constexpr auto windowName = "Kontrahent_Brw";

class ContractorList : public Browse {
public:
    // Places in `sorts`. The last is there only with outside accounting, or for a user who left the list in it.
    enum Order {
        byName = 1,
        insideName,
        byNip,
        byCity,
        byPostcode,
        byNumber,
        byDistinguisher,
        byAccount,
        byBarcode,
        byRegon,
        insideStreet,
        insideSearchKey,
        byPesel,
        byRaksAccount
    };
    ContractorList(WINDOWMANAGER&, Handler form);
    void reduce();  // for choosing contacts: without PESEL and Allegro, and coloured only by locks
    std::string searchPicture() const;
    bool asksAboutMiss() const override;
    bool sortedBy(Order order) const { return sortNumber() == order; }
protected:
    bool choose() override { return chosen && asksAboutMiss() ? List::choose() : Browse::choose(); }
};

}
