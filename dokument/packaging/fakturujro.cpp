#include "dokument/packaging/generated.hpp"
#include "dokument/retail.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/services/sql.hpp"

namespace {

class PackagingInvoicing final : public WINDOWMANAGER {
public:
    explicit PackagingInvoicing(int32 marks) : WINDOWMANAGER("FakturujRO", "Fakturowanie dokumentów RO"), marks(marks)
    {
        layout(column(Receipt, group(OfReceipt, form(ReceiptMode), Quantities, OfDocuments, Missing), Invoice,
                      group(OfInvoice, form(InvoiceMode)), Buttons));
    }

    bool done = false;
private:
    byte Init() override
    {
        const auto obstacle = tryOne<std::string>("call HX_KontrolaRO({},{})", GLO::ID_UZYTKOWNIKA, marks);
        if (!obstacle) return refuse(FILEERRORMSG());
        return obstacle->empty() ? WINDOWMANAGER::Init() : refuse(*obstacle);
    }

    void Reset() override
    {
        OfReceipt.disabled = !GEN_PZ;
        OfInvoice.disabled = !GEN_FAK;
    }

    byte generate()
    {
        if (!GEN_PZ && !GEN_FAK) return refuse("Proszę zaznaczyć opcję generowania PZ lub Faktury!");
        if (GEN_PZ)
            generateAndOpen(call(HX_PZdlaRO{.company = GLO::ID_FIRMY,
                                            .warehouse = GLO::ID_MAGAZYNU,
                                            .employee = GLO::ID_PRACOWNIKA,
                                            .user = GLO::ID_UZYTKOWNIKA,
                                            .marks = marks,
                                            .day = TODAY(),
                                            .quantity = TRYB_PZ,
                                            .invoicesFollow = GEN_FAK != 0,
                                            .mode = NB}),
                            DocumentFamily::warehouse);
        done = !GEN_FAK
               || generateAndOpen(call(HX_FakturadlaRO{.company = GLO::ID_FIRMY,
                                                       .warehouse = GLO::ID_MAGAZYNU,
                                                       .employee = GLO::ID_PRACOWNIKA,
                                                       .user = GLO::ID_UZYTKOWNIKA,
                                                       .marks = marks,
                                                       .day = TODAY(),
                                                       .quantity = TRYB_PZ,
                                                       .mode = NBF}),
                                  DocumentFamily::commercial);
        return goOn;
    }

    const int32 marks;
    byte GEN_PZ = 1, GEN_FAK = 1, TRYB_PZ = HX_PZdlaRO::ofDocuments;
    Text<6> NB = "Netto", NBF = "Netto";
    Check Receipt{*this, "Generuj &PZ na opakowania referencyjne", GEN_PZ};
    Panel OfReceipt{*this, "PZ"};
    DropList ReceiptMode{*this, "Tryb sumowania", NB, "Netto|Brutto"};
    Label Quantities{*this, "Uwzględniaj ilości przy generacji PZ"};
    Radio OfDocuments{*this, "Ilość z zaznaczonych RO", TRYB_PZ, +HX_PZdlaRO::ofDocuments};
    Radio Missing{*this, "Ilość brakująca (suma z RO - stan aktualny)", TRYB_PZ, +HX_PZdlaRO::missingInStock};
    Check Invoice{*this, "Generuj &fakturę sprzedaży na opakowania referencyjne", GEN_FAK};
    Panel OfInvoice{*this, "Faktura"};
    DropList InvoiceMode{*this, "Tryb sumowania", NBF, "Netto|Brutto"};
    FormButtons Buttons{*this, &PackagingInvoicing::generate, "&Zatwierdź"};
};
}

byte FAKTURUJRO(int32 marks)
{
    GLOBALREQUEST = 0;
    PackagingInvoicing window(marks);
    window.Run();
    return window.done;
}
