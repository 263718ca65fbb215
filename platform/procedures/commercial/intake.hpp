// New positions of an open invoice, with the VAT, currency prices and discount that its form would propose.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace invoices {
class Intake {
public:
    Intake(Server&, ref invoice, ref user);
    const Invoice& invoice() const { return h; }
    // The position in the base currency, for the warehouse document that takes it. A currency price that it has stands.
    using Pricing = std::function<warehouse::NewPosition(const warehouse::Document&)>;
    ref add(ref article, const Pricing&);
    // The agreed rate stands, unless the document has one of its own for the article: an export, a reverse charge.
    std::string vatCodeInsteadOf(text agreed, ref article) const;
private:
    Artykul admitted(ref article) const;
    void exchange(warehouse::NewPosition&, decimal vat) const;
    Server& db;
    const Invoice h;
    const DokumentHandlowy header;
    const bool buyerPaysVat;
};
}
