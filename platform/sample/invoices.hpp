// Commercial documents of the sample company, made through the real procedures as the form calls them. A refusal is thrown on.
//   InvoiceClerk clerk(db);
//   ref id = clerk.invoice({{cement, 10}, {transport}}, {.paymentForm = "gotówka"});
#pragma once
#include "platform/sample/company.hpp"

namespace sample {
// Numbered "FV 0001/24".
namespace type {
inline constexpr ref FV = 1, FZ = 2, PR = 3, RZ = 4, FW = 5, FUE = 6, FZUE = 7, FVk = 8, FZk = 9, FN = 10, FM = 11, FR = 12, PRk = 13,
                     FMk = 14, FRk = 15;
}
inline constexpr decimal freeAdvance = 500;  // that `regularCustomer` has sent

// What is left out follows from the type: the supplier or the customer, today, its way of summing.
struct Terms {
    ref type = type::FV;
    ref contractor;
    date day;
    std::string paymentForm = "przelew";  // in 14 days; one that settles at once is paid at approval
    std::string mode;                     // Netto or Brutto
    decimal discount = 0;                 // the document's; negative lowers
    std::string currency;                 // then the prices of lines are in it
    decimal rate = 4.3;
    int registration = 0;
    ref firstAdvance;
    ref user = administrator;
};

class InvoiceClerk {
public:
    explicit InvoiceClerk(Server& server) : db(server) {}
    ref worksAs = administrator;  // whose rights hold

    // Approved at once. A line's price is net, on a document summed by gross prices gross.
    ref invoice(const std::vector<Line>&, const Terms& = {});
    ref invoiceOf(const std::vector<ref>& documents, const Terms& = {});
    ref advance(const std::vector<Line>&, decimal paid, Terms = {});
    ref nextAdvance(ref first, decimal paid);
    ref finalInvoice(ref first);
    ref prepayment(decimal amount, const Terms& = {});                       // a free advance; answers its settlement
    void payInAdvance(ref order, decimal amount, ref user = administrator);  // in cash, in the order's currency

    // The same step by step.
    ref open(const Terms& = {});
    ref openInChain(ref first, int registration, ref user = administrator);  // with the positions of the first
    ref add(ref invoice, const Line&);                                       // answers the position
    void change(ref invoice, ref user = administrator);
    void approve(ref invoice, decimal payment = -1);  // a new one or a change; -1: as its payment form says
    void cancel(ref invoice);                         // the same
    void remove(ref invoice, bool keepDocuments = false, ref user = administrator);

    // Corrections are opened here; `change`, `approve`, `cancel` and `remove` serve them too.
    ref correct(ref invoice, ref user = administrator);

    std::vector<ref> documents(ref invoice);
    std::vector<ref> positions(ref invoice);
private:
    ref approved(const std::function<ref()>& enter, decimal payment = -1);
    Server& db;
};
}
