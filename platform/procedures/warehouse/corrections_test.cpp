#include "platform/testing/fixture.hpp"
#include <random>

namespace {
using namespace sample;

class Corrections : public CheckedCompany {
protected:
    ref begin(ref document, ref user = administrator) { return idFrom("HX_DodajKorekteDokMag", document, today(), user, 0); }
    void finish(ref correction, date day = today(), text typed = "")
    {
        db.call("HX_ZatwierdzKorekteDokMag", correction, day, typed, "", 0);
    }
    void reopen(ref correction) { db.call("HX_PoprawKorekteDokMag", correction, administrator); }
    void abandon(ref correction) { db.call("HX_AnulujKorekteDokMag", correction, administrator); }
    void erase(ref correction) { db.call("HX_UsunKorekteDokMag", correction, administrator); }
    void setFirst(ref correction, const std::string& changes) { updatePosition(positions(correction)[0], changes); }
    ref correct(ref document, const std::string& changes)
    {
        ref correction = begin(document);
        setFirst(correction, changes);
        finish(correction);
        return correction;
    }
    std::string history(ref document)
    {
        return show("select KOREKTA, ILOSC2, WARTOSC, WARTOSC_ZAKUPU, POZOSTALO from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {}", document);
    }
    std::string returns(ref correction)
    {
        return show("select ILOSC, ILOSC_ZWRACANA from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR = {} order by 1", positions(correction)[0]);
    }
};

TEST_F(Corrections, ACodedPieceThatCameBackCanBeSoldAgainAndNoOther)
{
    const auto make = [&](ref type, text codes) {
        ref document;
        db.atomic([&] {
            document = open(type);
            db.call("HX_PowiazKodEgzRozch", 1, add(document, {soldOut, decimal(split(codes, ',').size())}), codes);
            approve(document);
        });
        return document;
    };
    const auto found = [&](text code) {
        return !db.query("select * from dbo.HX_FuncPodajDostaweDoRozchodu({}, 0, 'Kod egzemplarzowy', {})", mainWarehouse, code).empty();
    };
    enum Told { byCode, byDelivery, byNobody };
    for (Told told : {byCode, byDelivery, byNobody}) {
        const std::string a = "A" + std::to_string(told), b = "B" + std::to_string(told);
        const ref first = make(type::PZ, a);
        make(type::PZ, b);
        const ref sold = make(type::WZ, a + "," + b), correction = begin(sold), position = positions(correction)[0];
        setQuantity(position, 1);
        if (told == byCode)
            db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = 3 where ID_POZYCJI_DOK_MAG = {} and KOD_EGZEMPLARZA = {}", position, a);
        if (told == byDelivery)
            db.execute("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA = 1 where ID_POZ_ROZCH_KOR = {} and ID_POZ_PRZYCH = {}", position,
                       positions(first)[0]);
        finish(correction);
        EXPECT_TRUE(found(a)) << told;
        if (told != byNobody) {
            EXPECT_REFUSED(make(type::WZ, b), "już wydany");
        }
        make(type::WZ, a);
        EXPECT_FALSE(found(a) || found(b)) << told;
        EXPECT_REFUSED(make(type::WZ, a), "Na magazynie nie ma");
        make(type::PZ, "other" + a);
        EXPECT_REFUSED(make(type::WZ, a), "już wydany");
        EXPECT_REFUSED(make(type::WZ, b), "już wydany");
        make(type::WZ, "other" + a);
    }

    // An issue that is changed itself gives back the piece that it no longer names, whichever was taken last.
    make(type::PZ, "A");
    const ref second = make(type::PZ, "B");
    const ref sold = make(type::WZ, "A,B"), position = positions(sold)[0];
    change(sold);
    db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = 3 where ID_POZYCJI_DOK_MAG = {} and KOD_EGZEMPLARZA = 'A'", position);
    setQuantity(position, 1);
    approve(sold);
    EXPECT_EQ(db.value<ref>("select ID_POZ_DOK_PRZYCH from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH = {} and ILOSC > 0", position),
              positions(second)[0]);
}

TEST_F(Corrections, ReturnGoesBackAtApprovalToWhatWasTakenLast)
{
    ref wz = issue({{cement, 120}, {paint, 2}}), correction = begin(wz);
    setQuantity(positions(correction)[0], 90);
    EXPECT_EQ(levels(cement), "30|0|0");
    EXPECT_SOUND();
    finish(correction);
    EXPECT_EQ(levels(cement), "60|0|0");
    EXPECT_EQ(header(correction, "NUMER, WARTOSC_NETTO, WARTOSC_BRUTTO, FLAGA_STANU"), "WZk 0002/24/MG|-600|-738|0");
    EXPECT_EQ(lines(correction, "ILOSC"), "90; 2");
    EXPECT_EQ(returns(correction), "20|20; 100|10");
    EXPECT_EQ(history(correction), "1|-30|-600|-400|0");
    EXPECT_EQ(show("select WARTOSC_ZAKUPU_NETTO, WARTOSC_ZAKUPU_BRUTTO from WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO"
                   " where ID_DOK_MAGAZYNOWEGO >= {}",
                   wz),
              "1600|1968; -400|-492");
    EXPECT_REFUSED(change(wz), "istnieją korekty");
    EXPECT_REFUSED(remove(wz), "istnieją korekty");

    erase(correction);
    EXPECT_EQ(levels(cement), "30|0|0");
    EXPECT_EQ(taken(wz), "100|12; 20|14; 2|60");
    EXPECT_EQ(number(correct(wz, "ILOSC = 0")), "WZk 0002/24/MG");
    EXPECT_EQ(levels(cement), "150|0|0");
}

TEST_F(Corrections, ReturnGoesToTheChosenDelivery)
{
    ref correction = begin(issue({{cement, 120}}));
    db.execute("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA = 15 where ILOSC = 100 and ID_POZ_ROZCH_KOR = {}", positions(correction)[0]);
    setFirst(correction, "ILOSC = 110");
    EXPECT_REFUSED(finish(correction), "nie zgadzają się");
    setFirst(correction, "ILOSC = 105");
    finish(correction);
    EXPECT_EQ(taken(correction), "85|12; 20|14");
}

TEST_F(Corrections, ReturnedGoodsCannotHaveLeftBeforeTheyCameBack)
{
    db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'DataZakSprzDostawa', 'Blokuj')");
    const date now = today();
    receipt({{soldOut, 10}}, {.day = now - 9});
    correct(issue({{soldOut, 10}}, {.day = now - 8}), "ILOSC = 7");
    const auto free = [&](date day) { return show("select bylo - wydano from dbo.HX_Func_RozchodyDostaw({}, {})", soldOut, day); };
    EXPECT_EQ(free(now - 9) + " " + free(now - 5) + " " + free(now), "10  3");
    EXPECT_REFUSED(issue({{soldOut, 1}}, {.day = now - 5}), "nie ma wystarczającej ilości");
    issue({{soldOut, 3}});
}

TEST_F(Corrections, CorrectedReceiptIsTheDeliveryAndKeepsItsTurn)
{
    ref goods = article("Klej"), pz = receipt({{goods, 10, 5}});
    receipt({{goods, 10, 7}});
    ref early = issue({{goods, 3}});
    order({{goods, 2}});
    change(early);
    ref correction = begin(pz);
    EXPECT_REFUSED(setFirst(correction, "ILOSC = 4"), "rozdysponowany");
    setFirst(correction, "ILOSC = 8, CENA_NETTO = 6");
    EXPECT_EQ(levels(goods), "17|2|2");
    finish(correction);
    cancel(early);
    EXPECT_EQ(taken(issue({{goods, 4}})), "1|7; 3|6");
    EXPECT_EQ(history(pz), "0|10|50|50|2");
    EXPECT_EQ(history(correction), "1|-2|-2|-2|0; 2|0|0|3|0");
    EXPECT_EQ(history(correct(pz, "CENA_NETTO = 6.5")), "3|0|4|4|0; 2|0|0|3|0");
    EXPECT_REFUSED(reopen(correction), "tylko ostatnią");
    EXPECT_REFUSED(erase(correction), "tylko ostatnią");
}

TEST_F(Corrections, ChangeIsApprovedOrTakenBack)
{
    ref correction = correct(issue({{paint, 10}}), "ILOSC = 6");
    reopen(correction);
    setFirst(correction, "ILOSC = 12");
    EXPECT_EQ(levels(paint), "34|6|0");
    abandon(correction);
    EXPECT_EQ(levels(paint) + "; " + returns(correction), "34|0|0; 10|4");
    reopen(correction);
    setFirst(correction, "ILOSC = 12");
    finish(correction);
    EXPECT_EQ(levels(paint) + "; " + header(correction, "NUMER, WARTOSC_NETTO"), "28|0|0; WZk 0002/24/MG|200");
}

TEST_F(Corrections, DeletingNeedsTheGoods)
{
    ref returned = correct(issue({{paint, 40}}), "ILOSC = 30"), enlarged = correct(receipt({{soldOut, 5}}), "ILOSC = 9");
    issue({{paint, 1}, {soldOut, 6}});
    EXPECT_REFUSED(erase(returned), "nie ma wystarczającej ilości");
    EXPECT_REFUSED(erase(enlarged), "rozdysponowany");
    receipt({{paint, 1}});
    erase(returned);
    EXPECT_EQ(levels(paint), "0|0|0");
}

TEST_F(Corrections, CreditLimitFollowsTheCorrectedValue)
{
    const ref buyer = contractor("Dekarz");
    db.execute("update KONTRAHENT set BLOKOWANIE = 4, LIMIT_KUPIECKI = 2000 where ID_KONTRAHENTA = {}", buyer);
    auto left = [&] { return show("select dbo.HX_Func_PodajLimitKontrDoWykorz({}, 0, 1, 0, {}, 1)", buyer, today()); };
    const ref wz = issue({{paint, 10}}, {.contractor = buyer});
    correct(document(type::RW, {{paint, 2}}, {.contractor = buyer}), "ILOSC = 1");
    EXPECT_EQ(left(), "770");
    correct(wz, "ILOSC = 4");
    EXPECT_EQ(left(), "1508");
    correct(wz, "ILOSC = 15");
    EXPECT_EQ(left(), "155");
}

TEST_F(Corrections, AreInvoicedAsTheirFirstDocumentWouldBe)
{
    auto check = [&] { return shown(db.call("HX_CzyWystawicFaktureZWieleDM", company, administrator, 1)); };
    mark(1, correct(document(type::SU, {{transport, 3}}), "ILOSC = 2"));
    EXPECT_EQ(check(), "SU|2|0");
    const ref issued = issue({{paint, 5}}), returned = correct(issued, "ILOSC = 3");
    for (ref marked : {issued, returned}) mark(1, marked);
    EXPECT_EQ(check(), "WZ|2|0");
    mark(1, correct(document(type::RW, {{paint, 2}}, {.contractor = customer}), "ILOSC = 1"));
    EXPECT_REFUSED(check(), "nie podlega fakturowaniu");
}

TEST_F(Corrections, PackagingIsDueOnceForWhatTheCustomerKept)
{
    const ref wz = issue({{bricks, 2000}}), correction = correct(wz, "ILOSC = 800");
    auto due = [&](ref document) {
        return show("select id_dok_mag, ilosc_wiaz from dbo.HX_Func_PodajOpakowania(1, 1, {}, {}, 0)", std::int64_t(document),
                    administrator);
    };
    mark(1, wz);
    mark(1, correction);
    for (ref asked : {wz, correction, ref()}) EXPECT_EQ(due(asked), sqlText("{}|2", wz));
}

TEST_F(Corrections, Refusals)
{
    EXPECT_REFUSED(begin(transfer({{paint, 1}})), "tylko dokumentów WZ,PZ");
    EXPECT_REFUSED(begin(db.value<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO > 0")),
                   "od strony dokumentów handlowych");
    ref wz = issue({{paint, 5}});
    change(wz);
    EXPECT_REFUSED(begin(wz), "właśnie modyfikowany");
    cancel(wz);
    ref correction = begin(wz, storeman);
    EXPECT_REFUSED(begin(wz), "nie została jeszcze zatwierdzona");
    EXPECT_REFUSED(erase(correction), "innego użytkownika");
    EXPECT_REFUSED(finish(correction), "nie zmienia");
    setFirst(correction, "ILOSC = 1");
    EXPECT_REFUSED(finish(correction, today() - 1), "wcześniejsza");
    db.execute("update FORMAT_NUMERACJI set TRYB = 2");
    EXPECT_REFUSED(finish(correction, today(), "<auto>"), "nie może być pusty");
    finish(correction, today(), "K/1");
    EXPECT_EQ(number(correction), "K/1");
}

TEST_F(Corrections, AnyOrderOfStepsLeavesTheBooksSound)
{
    std::mt19937 dice(7);
    const ref goods = article("Klej");
    const std::vector<ref> documents{receipt({{goods, 20, 5}}), receipt({{goods, 20, 6}}), issue({{goods, 15}, {pallet, 3}}),
                                     issue({{goods, 10}}), document(type::RW, {{goods, 4}})};
    int done = 0;
    for (int step = 0; step < 400; ++step) {
        ref first = documents[dice() % documents.size()];
        ref last = db.value<ref>("select ID_OST_KOREKTY from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", first);
        bool open = header(last, "FLAGA_STANU") != "0";
        unsigned choice = dice() % 6;
        try {
            if (!open) choice < 3 ? void(begin(first)) : choice < 4 ? reopen(last) : erase(last);
            else if (choice < 3) setFirst(last, sqlText("ILOSC = {}, CENA_NETTO = {}", int(dice() % 6 * 5), int(5 + dice() % 3)));
            else choice < 5 ? finish(last) : abandon(last);
            ++done;
        } catch (const Refusal&) {
            continue;
        }
        if (step % 5 == 0) {
            ASSERT_THAT(inconsistencies(db), testing::IsEmpty()) << "after step " << step;
        }
    }
    EXPECT_GT(done, 200);
}
}
