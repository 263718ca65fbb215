// What the tests of the windows around an invoice share.
#pragma once
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

class AroundInvoice : public testing::Test, public AtDesk {
protected:
    void TearDown() override
    {
        EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
        delete ownDesk.release();  // here, as it may throw
    }

    // On a thread of its own, with the buffers as the form of `invoice` leaves them.
    void open(std::function<void()> procedure, byte request = 0)
    {
        response = 0;
        desk.open([=, this] {
            DOKH.read(invoice);
            TYPDH.read(DOKH.ID_TYPU);
            GLOBALREQUEST = request;
            procedure();
            response = GLOBALRESPONSE;
            header = DOKH;
        });
    }
    void begin(const std::vector<sample::Line>& lines, const sample::Terms& terms = {})
    {
        invoice = invoices.open(terms);
        for (const sample::Line& line : lines) invoices.add(invoice, line);
    }
    void look(text name)
    {
        EXPECT_EQ(desk.flaws(), "") << name;
        desk.picture(name);
    }
    std::string ofInvoice(text columns, text table, text rest = "")
    {
        return shown(db.query("select " + std::string(columns) + " from " + std::string(table) + " where ID_DOKUMENTU_HANDLOWEGO={} "
                                  + std::string(rest),
                              invoice));
    }
    // Kind and amount of what paid it.
    std::string money()
    {
        return shown(db.query("select substr(f.NUMER,1,2), i.KWOTA from ROZRACHUNEK r join INTER_FIN_ROZRACH i using (ID_ROZRACHUNKU)"
                              " join DOKUMENT_FINANSOWY f using (ID_DOKUMENTU_FINANSOWEGO) where r.TYP_DOK='h' and r.ID_DOKUMENTU={}"
                              " order by i.ID_POWIAZANIA",
                              invoice));
    }
    decimal leftToPay() { return db.value<decimal>("select POZOSTALO from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}", invoice); }

    sample::InvoiceClerk invoices{db};
    ref invoice;
    byte response = 0;
    DokumentHandlowy header;  // DOKH as the window left it
};
