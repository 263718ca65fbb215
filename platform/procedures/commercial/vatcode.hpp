// The VAT code that a commercial document gives its positions, for its form and for the procedures alike.
#pragma once
#include "platform/values/fields.hpp"

namespace invoices {
struct VatTerms {
    bool sale, inCurrency, domesticCurrency, triangular, reverseCharge;  // reverse: the document bears it and its buyer pays VAT
    text signature;
    date issued;
};
struct ArticleVat {
    std::string sale, purchase;
    bool packaging, taxedAbroad, reverseCharge;
};

// Nothing: the document demands none of its own, and the article's stands.
inline std::string demandedVatCode(const VatTerms& h, const ArticleVat& a)
{
    if (h.sale) {
        if (a.reverseCharge && h.reverseCharge) return "--";
        return h.inCurrency && !h.domesticCurrency && !a.taxedAbroad ? "0" : "";
    }
    if (h.inCurrency && !same(h.signature, "FZUE")) return a.sale;
    if (h.inCurrency && h.triangular) return "0";
    if (same(h.signature, "FR") && !a.packaging) return h.issued >= dateOf(2011, 1, 1) ? "7" : "6";
    return "";
}
}
