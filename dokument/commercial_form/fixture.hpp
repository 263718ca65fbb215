// What the tests of the form share.
#pragma once
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/testing/shown.hpp"
#include "platform/values/pictures.hpp"
#include <gmock/gmock.h>

class InvoiceForm : public testing::Test, public AtDesk {
protected:
    static constexpr text unsavedQuestion = "Czy chcesz zapisać wprowadzone zmiany?", discount = "Rabat/Narzut [-/+]";

    InvoiceForm()
    {
        db.execute("update ARTYKUL set VAT_SPRZEDAZY='8', VAT_ZAKUPU='8' where ID_ARTYKULU={}", sample::paint);
        set("s", "AutomatArtykHan", "Nie");
    }
    void TearDown() override
    {
        EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
        delete ownDesk.release();  // here, as it may throw
    }

    void open(std::function<void()> procedure)
    {
        response = 0;
        desk.open([=, this] {
            procedure();
            response = GLOBALRESPONSE;
        });
    }
    void openNew(text signature, ref contractor = 0, CommercialPurpose purpose = CommercialPurpose::plain, bool domesticInCurrency = false)
    {
        const NewDocument added{.type = std::string(signature), .contractor = contractor, .domesticInCurrency = domesticInCurrency};
        open([=] { DOKUMENT_HANDLOWY_UPD(FormMode::create, purpose, "", added); });
        findInvoice();
    }
    void openExisting(FormMode request, CommercialPurpose purpose = CommercialPurpose::plain, text kind = "")
    {
        open([=, this] {
            DOKH.read(invoice);
            DOKUMENT_HANDLOWY_UPD(request, purpose, kind);
        });
    }
    void askDispatcher(byte request)
    {
        open([=, this] {
            DOKH.read(invoice);
            GLOBALREQUEST = request;
            DOKUMENT_HANDLOWY_UPD_PRE();
        });
    }
    void findInvoice()
    {
        invoice = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where FLAGA_STANU=EditState::added");
    }

    // Through the article list and the position's form.
    void add(text article, text quantity, std::vector<std::pair<text, text>> fields = {})
    {
        desk.press("1) Pozycje dokumentu");
        desk.key(Key::Insert);
        desk.keys(article);
        desk.key(Key::Enter);
        desk.type("Ilość", quantity);
        for (auto [field, value] : fields) desk.type(field, value);
        desk.key(Key::F10);
    }
    void sell(text quantity)  // on the highlighted position
    {
        desk.press("1) Pozycje dokumentu");
        desk.key(Key::F2);
        desk.type("Ilość", quantity);
        desk.key(Key::F10);
    }
    std::string paid() { return desk.field("Suma skojarzonych płatności") + " + " + desk.field("Wpłata bieżąca"); }
    void payBy(text form) { pickRow("Wybierz: Forma płatności", form); }
    void replaceRefusedCard(text form)  // "" = by nothing
    {
        desk.answer("Czy zmienić formę płatności na inną?", form.empty() ? "Nie" : "Tak");
        if (form.empty()) return;
        desk.choose(form);
        desk.key(Key::Enter);
    }
    void enterWholeSumByCard()  // among the payments in other forms
    {
        desk.key(Key::Ctrl + 'I');
        desk.key(Key::F6);
        desk.choose("karta kredytowa");
        desk.key(Key::Enter);
        desk.key(Key::F10);
        desk.answer("Czy zmienić formę płatności dokumentu handlowego", "Tak");
        desk.key(Key::F10);
    }
    void realize(ref order, text terms = "")  // without any the document keeps its own
    {
        desk.key(Key::Ctrl + 'R');
        desk.choose(db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
        desk.key(Key::Enter);
        desk.key(Key::Plus);
        desk.key(Key::F10);
        if (terms.empty()) return desk.press("Anuluj");
        desk.choose(terms);
        desk.key(Key::Enter);
    }
    void put(sample::Line line)  // behind the form's back
    {
        invoices.add(invoice, line);
        desk.key(Key::F5);
    }
    void pickRow(text button, text row)
    {
        desk.press(button);
        desk.choose(row);
        desk.key(Key::Enter);
    }
    void save()
    {
        desk.key(Key::F10);
        EXPECT_EQ(response, completed) << desk.title() << ": " << desk.question();
    }
    void abandon()
    {
        desk.key(Key::Esc);
        desk.answer(unsavedQuestion, "Nie");
    }

    static std::string daysAgo(int days) { return format(toValue(date(TODAY() - days)), "@d17"); }
    std::string vatRegister(text columns)
    {
        return shown(
            db.query("select " + std::string(columns) + " from INTER_DOK_VAT where ID_DOKUMENTU_HANDLOWEGO={} order by DATA_VAT", invoice));
    }
    std::string header(text columns)
    {
        return shown(db.query("select " + std::string(columns) + " from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}", invoice));
    }
    std::string amounts() { return header("WARTOSC_NETTO, WARTOSC_BRUTTO, POZOSTALO"); }
    std::string vatTable()
    {
        return shown(db.query("select KOD_VAT, NETTO, VAT from INTER_DOKH_VAT where ID_DOKUMENTU_HANDLOWEGO={} order by 1", invoice));
    }
    std::string payments() { return shown(db.query("select sygnatura from dbo.HX_Func_PodajZaplatyRozrachunku({})", invoice)); }
    std::string totals()
    {
        desk.press("1) Pozycje dokumentu");
        return desk.field("Netto") + " + " + desk.field("VAT") + " = " + desk.field("Brutto");
    }

    Company& clerk = desk.company;
    sample::InvoiceClerk invoices{db};
    ref invoice;
    byte response = 0;
};
