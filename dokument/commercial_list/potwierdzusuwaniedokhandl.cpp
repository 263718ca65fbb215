#include "dokument/commercial.hpp"
#include "dokument/frame/deletion.hpp"
#include "dokument/payments.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {

class DeletionOfInvoice final : public WINDOWMANAGER {
public:
    DeletionOfInvoice() : WINDOWMANAGER("PotwierdzUsuwanieDokHandl", "Usuwanie dokumentów handlowych")
    {
        help("han_dok.htm");
        layout(column(row(Question, column(Asked, Named, Linked, Ordered, Money)), row(stretch(), Yes, No)));
        FirstField = &No;
        Money.hidden = money.empty();
    }
    byte withDocuments = 1;
private:
    void Reset() override { Ordered.hidden = orders.empty() || !withDocuments; }
    void agree() { finish(completed); }

    const std::string orders = hangingOn(DOKH).orders;
    std::string money = moneyThatStays(DOKH.ID_DOKUMENTU_HANDLOWEGO);
    Image Question{*this, {.icon = "question", .lines = 3}};
    Label Asked{*this, "Czy usunąć zaznaczony dokument handlowy?"};
    std::string named = subjectOf(DOKH);
    Label Named{*this, "", named, {.bold = true}};
    Check Linked{*this, "usuń powiązane dokumenty magazynowe", withDocuments};
    Label Ordered{*this, "Towar stąd wybrano na zamówieniach: " + orders};
    Label Money{*this, money};
    Button Yes{*this, "&Tak", &DeletionOfInvoice::agree};
    Button No{*this, "&Nie", &DeletionOfInvoice::cancels, {.key = Key::Esc}};
};

}

CommercialDeletion POTWIERDZUSUWANIEDOKHANDL()
{
    DeletionOfInvoice window;
    if (window.Run() != completed) return CommercialDeletion::nothing;
    return window.withDocuments ? CommercialDeletion::withWarehouseDocuments : CommercialDeletion::invoiceOnly;
}
