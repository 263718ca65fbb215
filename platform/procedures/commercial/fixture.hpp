// For tests of commercial documents: their clerk, and short ways to look at them.
#pragma once
#include "platform/procedures/commercial/calls.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"

class InvoicedCompany : public CheckedCompany {
protected:
    std::string of(ref invoice, const std::string& columns, const std::string& table = "DOKUMENT_HANDLOWY_V")
    {
        return show("select " + columns + " from " + table + " where ID_DOKUMENTU_HANDLOWEGO = {}", invoice);
    }
    std::string totals(ref invoice) { return of(invoice, "WARTOSC_NETTO, WARTOSC_BRUTTO, POZOSTALO"); }
    std::string vatTable(ref invoice) { return of(invoice, "KOD_VAT, NETTO, VAT", "INTER_DOKH_VAT"); }
    // "KP|100; KW|-20"
    std::string payments(ref invoice)
    {
        return show("select left(p.NR_DOK, 2), p.KWOTA from ROZRACHUNEK r join ROZLICZENIE p on p.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU"
                    " where r.TYP_DOK = 'h' and r.ID_DOKUMENTU = {} order by p.ID_ROZLICZENIA",
                    invoice);
    }
    void set(ref invoice, const std::string& changes, const std::string& table = "DOKUMENT_HANDLOWY")
    {
        db.execute("update " + table + " set " + changes + " where ID_DOKUMENTU_HANDLOWEGO = {}", invoice);
    }
    void taxAt(ref article, text code)
    {
        db.execute("update ARTYKUL set VAT_SPRZEDAZY = {}, VAT_ZAKUPU = {} where ID_ARTYKULU = {}", code, code, article);
    }
    // All that a cancelled edit must leave as it was.
    std::string everything()
    {
        std::string all;
        for (std::string table : {"DOKUMENT_HANDLOWY", "DOKUMENT_MAGAZYNOWY", "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ARTYKUL", "NUMERACJA",
                                  "ROZRACHUNEK", "INTER_FIN_ROZRACH", "KOSZT_DOK_HANDL", "INTER_KOSZT_POZ", "INTER_DOKH_VAT"})
            all += show("select * from " + table + " order by 1, 2") + "\n";
        return all
               + show("select ID_DOKUMENTU_HANDLOWEGO, DATA_VAT, KOD_VAT, NETTO, VAT, MODYFIKOWANY from INTER_DOK_VAT order by 1, 2, 3");
    }

    sample::InvoiceClerk biller{db};
};
