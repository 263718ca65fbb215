#include "platform/procedures/commercial/fixture.hpp"

using namespace sample;

namespace {
struct InvoiceCorrections : InvoicedCompany {
    // Changes every position of a new correction.
    ref corrected(ref invoice, const std::string& changes)
    {
        const ref id = biller.correct(invoice);
        for (ref position : biller.positions(id)) updatePosition(position, changes);
        biller.approve(id);
        return id;
    }
    std::string chain(ref first)
    {
        return show("select round(total(v.NETTO), 2), round(total(v.VAT), 2), round(total(v.NETTO_WAL), 2), round(total(v.VAT_WAL), 2)"
                    " from DOKUMENT_HANDLOWY h join INTER_DOK_VAT v on v.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO"
                    " where h.ID_DOK_ORYGINALNEGO = {}",
                    first);
    }
};
}

TEST_F(InvoiceCorrections, HoldAfterLessBeforeAndRefundCash)
{
    const ref sold = biller.invoice({{cement, 3, 0.07}, {paint, 1, 100}, {transport, 1, 50}}, {.paymentForm = "gotówka"});
    const ref cheaper = corrected(sold, "RABAT = -10"), nothing = corrected(cheaper, "ILOSC = 0");
    EXPECT_EQ(vatTable(sold) + " " + vatTable(cheaper) + " " + payments(cheaper), "23|150.21|34.55 23|-15.03|-3.46 KW|18.49");
    EXPECT_EQ(vatTable(nothing) + " " + of(nothing, "NUMER, POZOSTALO"), "23|-135.18|-31.09 FVk 0002/24|0");
    EXPECT_EQ(stock(paint), 40);
    EXPECT_REFUSED(biller.change(cheaper), "tylko ostatnią");
    EXPECT_REFUSED(biller.remove(sold), "istnieją korekty");
    biller.change(sold);
    biller.approve(sold);
    biller.change(sold);
    EXPECT_REFUSED(biller.change(nothing), "jest właśnie modyfikowany");
    biller.add(sold, {cable});
    EXPECT_REFUSED(biller.approve(sold), "tylko jego dane opisowe");
    biller.cancel(sold);
    EXPECT_REFUSED(db.call("HX_UsunKorekteDokMag", biller.documents(nothing)[0], administrator), "od strony dokumentów handlowych");
}

TEST_F(InvoiceCorrections, ToZeroGiveBackExactlyWhatWasBooked)
{
    const ref sold = biller.invoice({{cement, 7, 1.13}, {cable, 3.3, 0.77}}, {.currency = "EUR", .rate = 4.3217});
    corrected(corrected(corrected(sold, "ILOSC = 2"), "KOD_VAT = '8'"), "ILOSC = 0");
    EXPECT_EQ(chain(sold), "0|0|0|0");

    const ref bought = biller.open({.type = type::FZ});
    biller.add(bought, {soldOut, 3, 33.33});
    db.call("QZ_ObliczVATDokumentuHandlowego", bought, 0, "Netto");
    set(bought, "VAT = 23.02, CZY_MODYFIKOWANO = 1", "INTER_DOKH_VAT");
    biller.approve(bought);
    EXPECT_EQ(vatTable(corrected(bought, "ILOSC = 0")), "23|-99.99|-23.02");
    EXPECT_EQ(stock(soldOut), 0);

    const ref european = biller.invoice({{soldOut, 2, 10}}, {.type = type::FZUE, .currency = "EUR", .rate = 4});
    EXPECT_EQ(of(corrected(european, "ILOSC = 1"), "SYGNATURA, WARTOSC_BRUTTO_WAL, POZOSTALO_WAL"), "FZk|-12.3|0");
}

TEST_F(InvoiceCorrections, CancelledOrDeletedLeaveEverythingAsItWas)
{
    const ref sold = biller.invoice({{cement, 120, 20}, {transport, 1, 50}}, {.paymentForm = "gotówka"});
    const auto deleted = [&] {
        biller.remove(corrected(sold, "CENA_NETTO = 10"));
        return everything();
    };
    const std::string once = deleted();
    EXPECT_TRUE(deleted() == once) << "the numbers of both warehouse documents return";
    const ref first = corrected(sold, "CENA_NETTO = 10");
    const std::string before = everything();
    ref id = biller.correct(sold);
    EXPECT_REFUSED(biller.correct(sold), "nie została jeszcze zatwierdzona");
    EXPECT_REFUSED(biller.approve(id), "nie zmienia");
    EXPECT_REFUSED(biller.change(sold), "jest właśnie modyfikowana");
    EXPECT_REFUSED(biller.add(id, {cable}), "nie można dodawać pozycji");
    EXPECT_REFUSED(db.call("QZ_OdlaczWZdoDokumentuHandlowego", id, biller.documents(id)[0], 2), "tylko dokumenty magazynowe korygowanego");
    updatePosition(biller.positions(id)[0], "ILOSC = 130");
    biller.cancel(id);
    EXPECT_TRUE(everything() == before);

    biller.change(first);
    updatePosition(biller.positions(first)[0], "ILOSC = 5");
    db.call("HX_UstawDatyKorekty", first, administrator, TODAY() + 1, 0);
    biller.cancel(first);
    EXPECT_TRUE(everything() == before);

    biller.change(first);
    updatePosition(biller.positions(first)[0], "ILOSC = 100");
    biller.approve(first);
    EXPECT_EQ(of(first, "WARTOSC_NETTO") + " " + levels(cement), "-1440 50|0|0");
    biller.remove(first);
    EXPECT_EQ(levels(cement) + " " + chain(sold), "30|0|0 2450|563.5|0|0");
    biller.remove(sold);
}

TEST_F(InvoiceCorrections, OfATypeOfTheFirmsOwnAreOfItsOwnTypeOrOfTheUsualOne)
{
    const auto define = [&](text signature, text side) {
        const ref type =
            db.value<ref>("insert into TYP_DOKUMENTU_HANDLOWEGO (ID_FIRMY, SYGNATURA, NAZWA, TYP_DOKUMENTU, SUMOWANIE, AKTYWNY)"
                          " values ({}, {}, {}, {}, 'Netto', 1) returning ID_TYPU",
                          company, signature, signature, side);
        db.execute("insert into FORMAT_NUMERACJI (ID_FIRMY, RODZAJ, ID_TYPU, FORMAT, FLAGA1, TRYB, FLAGA3) values ({}, 4, {}, {}, 1, 1, 1)",
                   company, type, std::string(signature) + " ####/RR");
        return type;
    };
    define("FHk", "ks");
    for (auto [signature, side, correction] :
         {std::tuple{"FH", "s", "FHk"}, {"FD", "s", "FVk"}, {"SKLEP", "s", "FVk"}, {"FK", "z", "FZk"}, {"IMPRT", "z", "FZk"}}) {
        const ref issued = biller.invoice({{cement, 2, 10}}, {.type = define(signature, side)}), id = corrected(issued, "ILOSC = 1");
        EXPECT_EQ(of(id, "SYGNATURA, WARTOSC_NETTO"), std::string(correction) + "|-10") << signature;
        EXPECT_EQ(of(corrected(id, "ILOSC = 0"), "SYGNATURA, WARTOSC_NETTO"), std::string(correction) + "|-10") << signature;
    }
}

TEST_F(InvoiceCorrections, MendedToTheFormerQuantityBearTheCostOfTheGoodsThatTheyTakeNow)
{
    const ref goods = article("Kołek");
    receipt({{goods, 10, 10}});
    const ref sold = biller.invoice({{goods, 10, 30}}), id = corrected(sold, "ILOSC = 2");
    biller.invoice({{goods, 8, 30}});  // at 10 each
    receipt({{goods, 8, 20}});
    biller.change(id);
    updatePosition(biller.positions(id)[0], "ILOSC = 10");
    set(id, "UWAGI = 'Nic nie wróciło'");
    biller.approve(id);
    const auto gained = [&] {  // as the totals of turnovers count it
        return show("select total(WARTOSC_ZAKUPU), total(ZYSK) from HISTORIA_MAGAZYNU where ID_ARTYKULU = {}"
                    " and (RODZAJ = 'R' or KOREKTA = HistoriaMagazynu::ofIssuedPrice)",
                    goods);
    };
    EXPECT_EQ(gained(), "260|280");
    biller.remove(id);
    EXPECT_EQ(gained(), "260|280");
}

TEST_F(InvoiceCorrections, OfADocumentFromOutsideAreRegisteredAndMoveNoGoods)
{
    const ref outside = biller.invoice({{paint, 2, 100}}, {.registration = 1}), id = corrected(outside, "ILOSC = 1");
    EXPECT_EQ(chain(outside) + " " + levels(paint), "-100|-23|0|0 40|0|0");
    biller.remove(id);
}

TEST_F(InvoiceCorrections, OfAWrongTaxNumberChangeNothingAndSaySo)
{
    for (ref issued : {biller.invoice({{paint, 1, 100}}), biller.advance({{paint, 1, 123}}, 123)}) {
        const ref id = biller.correct(issued);
        EXPECT_REFUSED(biller.approve(id), "proszę napisać w uwagach, co zmienia");
        set(id, "UWAGI = 'NIP nabywcy'");
        biller.approve(id);
        EXPECT_EQ(totals(id) + " " + of(issued, "WARTOSC_BRUTTO"), "0|0|0 123");
    }
}

TEST_F(InvoiceCorrections, OfAnAdvanceRefundEveryRateAlikeAndTheFinalInvoiceTaxesItAgain)
{
    taxAt(transport, "8");
    const ref first = biller.advance({{paint, 1, 123}, {transport, 1, 108}}, 177, {.paymentForm = "gotówka"}),
              refund = biller.correct(first);
    EXPECT_REFUSED(biller.approve(refund), "nie zmienia kwoty");
    EXPECT_REFUSED(db.call("HX_ZmniejszZaliczke", refund, administrator, 178), "tylko zmniejszyć");
    db.call("HX_ZmniejszZaliczke", refund, administrator, 88.5);
    EXPECT_REFUSED(biller.finalInvoice(first), "nie została jeszcze zatwierdzona");
    biller.approve(refund);
    EXPECT_EQ(vatTable(refund) + " " + payments(refund) + " " + levels(paint), "23|-50|-11.5; 8|-25|-2 KW|88.5 40|0|0");

    const ref second = biller.nextAdvance(first, 12.3);
    EXPECT_REFUSED(biller.remove(refund), "Po tej korekcie");
    const ref last = biller.finalInvoice(first);
    EXPECT_EQ(vatTable(last), "23|40|9.2; 8|75|6");
    EXPECT_REFUSED(biller.correct(second), "skorygować fakturę końcową");
    const ref returned = corrected(last, "ILOSC = 0");
    EXPECT_EQ(vatTable(returned) + " " + levels(paint), "23|-100|-23; 8|-100|-8 40|0|0");
    for (ref id : {returned, last, second, refund, first}) biller.remove(id);
}

TEST_F(InvoiceCorrections, OfAPurchaseRepeatItsCostsAndOweTheirPayersTheDifference)
{
    const ref bought = biller.open({.type = type::FZ});
    biller.add(bought, {soldOut, 1, 100});
    db.execute(
        "insert into KOSZT_DOK_HANDL (ID_DOKUMENTU_HANDLOWEGO, ILOSC, KOD_VAT, WARTOSC_NETTO, WARTOSC_BRUTTO, ID_PLATNIKA, ROZRACH_NB)"
        " values ({}, 1, '23', 10, 12.3, null, 0), ({}, 1, '23', 20, 24.6, {}, 1)",
        bought, bought, customer);
    biller.approve(bought);
    const auto owed = [&](ref id) {
        return show("select KIERUNEK_ZAPLATY * DO_ZAPLATY from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {} order by ID_POZYCJI",
                    id);
    };
    EXPECT_EQ(owed(corrected(bought, "CENA_NETTO = 90")), "12.3");

    const ref id = biller.correct(bought);
    EXPECT_REFUSED(biller.approve(id), "nie zmienia");
    set(id, "WARTOSC_NETTO = WARTOSC_NETTO / 2, WARTOSC_BRUTTO = WARTOSC_BRUTTO / 2", "KOSZT_DOK_HANDL");
    biller.approve(id);
    EXPECT_EQ(vatTable(id) + " " + owed(id), "23|-15|-3.45 6.15; 12.3");

    const ref last = biller.correct(bought);
    set(last, "ILOSC = 0", "KOSZT_DOK_HANDL");
    updatePosition(biller.positions(last)[0], "ILOSC = 0");
    biller.approve(last);
    EXPECT_EQ(chain(bought), "0|0|0|0");
}

TEST_F(InvoiceCorrections, AreTaxedAtTheRateOfEachCorrectedIssueAndOnTheirOwnDays)
{
    const ref sold = biller.open({.currency = "EUR", .rate = 4});
    biller.add(sold, {paint, 2, 100});
    biller.add(sold, {transport, 2, 10});
    db.call("HX_KopiaDataVAT_DokMag", sold, biller.documents(sold)[0], TODAY() - 9, TODAY() - 10, 5, "EUR");
    biller.approve(sold);
    const ref id = biller.correct(sold);
    for (ref position : biller.positions(id)) updatePosition(position, "ILOSC = 1");
    db.call("HX_KopiaDataVAT_DokMag", id, biller.documents(id)[1], TODAY() - 1, TODAY() - 2, 4, "EUR");
    biller.approve(id);
    const auto entries = [&] { return of(id, sqlText("DATA_VAT - {}, NETTO_WAL, NETTO, VAT", TODAY()), "INTER_DOK_VAT"); };
    EXPECT_EQ(entries(), "-1|-10|-40|-9.2; 0|-100|-500|-115");

    biller.change(id);
    db.call("HX_UstawDatyKorekty", id, administrator, TODAY() + 3, 0);
    set(id, "TERMIN_PLAT = DATA_WYSTAWIENIA");
    biller.approve(id);
    EXPECT_EQ(entries(), "-1|-10|-40|-9.2; 3|-100|-500|-115");
}

TEST_F(InvoiceCorrections, ReturnsOneByOneEndAtTheIssueAndDeletedGiveItsCodesBack)
{
    const ref sold = biller.invoice({{cement, 3, 0.07}});
    db.execute("insert into KOD_EGZEMPLARZA (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) values ({}, 'A'), ({}, 'B')", biller.positions(sold)[0],
               biller.positions(sold)[0]);
    const ref first = biller.correct(sold);
    updatePosition(biller.positions(first)[0], "ILOSC = 2");
    db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = 3 where KOD_EGZEMPLARZA = 'A' and ID_POZYCJI_DOK_MAG = {}",
               biller.positions(first)[0]);
    biller.approve(first);
    const ref second = corrected(sold, "ILOSC = 1"), third = corrected(sold, "ILOSC = 0");
    EXPECT_EQ(
        show("select round(total(WARTOSC_BRUTTO), 2) from DOKUMENT_MAGAZYNOWY where ID_DOK_ORYGINALNEGO = {}", biller.documents(sold)[0]),
        "0");
    for (ref id : {third, second, first}) biller.remove(id);
    EXPECT_EQ(show("select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = {} order by 1", biller.positions(sold)[0]),
              "A; B");
}
