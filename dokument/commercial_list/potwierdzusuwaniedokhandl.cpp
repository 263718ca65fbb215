#include "dokument/commercial.hpp"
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
        layout(column(row(Question, column(Asked, Named, Linked, Money)), row(stretch(), Yes, No)));
        FirstField = &No;
        Money.hidden = money.empty();
    }
    byte withDocuments = 1;
private:
    void agree() { finish(completed); }

    std::string money = moneyThatStays(DOKH.ID_DOKUMENTU_HANDLOWEGO);
    Image Question{*this, {.icon = "question", .lines = 3}};
    Label Asked{*this, "Czy usunąć zaznaczony dokument handlowy?"};
    std::string named = subjectOf(DOKH);
    Label Named{*this, "", named, {.bold = true}};
    Check Linked{*this, "usuń powiązane dokumenty magazynowe", withDocuments};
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
