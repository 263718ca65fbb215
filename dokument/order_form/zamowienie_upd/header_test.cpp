#include "dokument/order_form/fixture.hpp"

using namespace sample;
using testing::HasSubstr;

namespace {

class OrderHeader : public OrderForm {
protected:
    void changeContractor(text name)
    {
        desk.type("Kontrahent", name);
        desk.key(Key::Enter);
    }
    void pickInto(text field, text row)
    {
        desk.press("Wybierz: " + std::string(field));
        desk.choose(row);
        desk.key(Key::Enter);
    }
    std::string deliveredTo()
    {
        return shown(db.query(
            "select m.ID_KONTRAHENTA from DOSTAWA join MIEJSCE_DOSTAWY m using (ID_MIEJSCA_DOSTAWY) where ID_ZAMOWIENIA={}", order));
    }
    // Every slot of the form and of its positions notes that it ran.
    void traceSlots(std::initializer_list<text> prefixes, std::initializer_list<text> events)
    {
        db.execute("create table if not exists SLAD (KOD)");
        for (text prefix : prefixes)
            for (text event : events) {
                const std::string code = std::string(prefix) + std::string(event);
                slot(code, "insert into SLAD values ('" + code.substr(3) + "')");
            }
    }
    std::string trace()
    {
        const auto ran = db.value<std::string>("select group_concat(KOD, ' ') from SLAD");
        db.execute("delete from SLAD");
        return ran;
    }
};

}

TEST_F(OrderHeader, AnotherContractorBringsHisPricesAndTakesTheFormerOnesAddressAway)
{
    openNew(regularCustomer);
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    EXPECT_EQ(deliveredTo() + " " + positions("CENA_NETTO, NARZUT"), "4 18|-5");

    open(changeRecord, order);
    changeContractor("Budomex");
    desk.answer("zaproponować ceny zgodnie z jego cennikiem?", "Tak");
    EXPECT_EQ(deliveredTo() + " " + positions("CENA_NETTO"), " 20");
    pickInto("Osoba zamawiająca", "Nowak");
    EXPECT_EQ(desk.field("Osoba zamawiająca"), "Jan Nowak");
    changeContractor("Elewacje");
    desk.answer("zaproponować ceny zgodnie z jego cennikiem?", "Nie");
    EXPECT_EQ(desk.field("Osoba zamawiająca"), "");
    abandon();
    EXPECT_EQ(header("ID_KONTRAHENTA") + " " + deliveredTo() + " " + positions("CENA_NETTO, NARZUT"), "4 4 18|-5");

    open(changeRecord, order);
    desk.key(Key::Ctrl + Key::Shift + 'D');
    desk.key(Key::Delete);
    desk.answer("", "Tak");
    desk.key(Key::Esc);
    desk.key(Key::Esc);
    desk.answer(unsavedQuestion, "Tak");
    EXPECT_EQ(deliveredTo(), "");
}

TEST_F(OrderHeader, TypedPriceAndTermStayWithAnotherContractorWhoseDiscountIsHisOwn)
{
    openNew(regularCustomer);
    chooseArticle("Farba akr");
    desk.type("Cena netto", "77");
    desk.key(Key::F10);
    desk.scan(cementBarcode);
    desk.type("Termin płatności [dni]", "45");
    changeContractor("Budomex");
    desk.answer("zaproponować ceny zgodnie z jego cennikiem?", "Tak");
    desk.key(Key::F10);
    EXPECT_EQ(header("RABAT_NARZUT, DNI_PLATNOSCI") + " " + positions("CENA_NETTO, NARZUT"), "0|45 77|0; 20|0");
}

TEST_F(OrderHeader, RemarksAndDiscountOfAContractorAreOffered)
{
    db.execute("update KONTRAHENT set UWAGI='Rampa ' || ID_KONTRAHENTA, DOMYSLNY_RABAT=-ID_KONTRAHENTA where ID_KONTRAHENTA in (2, 4)");
    set("s", "RealZamSpDet", "Nie");
    open(insertRecord);
    changeContractor("detaliczna");
    desk.answer("Nie można wybrać kontrahenta \"Sprzedaż detaliczna\"");
    desk.key(Key::Esc);
    changeContractor("Budomex");
    desk.answer("Czy przenieść uwagi", "Tak");
    changeContractor("Dom i Ogród");
    desk.answer("jest inny niż na dokumencie!", "Tak");
    desk.answer("Czy przenieść uwagi", "Tak");
    EXPECT_EQ(desk.field("Uwagi") + " " + desk.field("Rabat/Narzut [-/+] dla pozycji"), "Rampa 4 -4,00");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zrezygnować z dodawania zamówienia?", "Tak");
}

TEST_F(OrderHeader, RateFollowsItsDayAndAnotherCurrencyConvertsThePrices)
{
    db.execute("update KURS_WALUTY set KURS = case when SYM_WALUTY='USD' then 2 when DATA < {} then 5 else 4 end", dateOf(2024, 6, 10));
    openNew();
    desk.press("zamówienie walutowe");
    desk.scan(cementBarcode);
    const auto priced = [&] {
        return header("SYM_WAL, PRZELICZNIK_WAL, DATA - DATA_KURS_WAL") + " " + positions("CENA_NETTO_WAL, CENA_NETTO");
    };
    EXPECT_EQ(priced(), "EUR|4|1 5|20");
    desk.type("Z dnia", "2024-06-06");
    EXPECT_EQ(priced(), "EUR|5|1 5|25");
    desk.type("Kurs z dnia", "2024-06-12");
    desk.answer("Czy pobrać aktualny przelicznik z tabeli kursów walut?", "Tak");
    EXPECT_EQ(priced(), "EUR|4|-6 5|20");
    desk.key(Key::Alt + 'W');
    desk.choose("USD");
    desk.key(Key::Enter);
    desk.answer("Czy przeliczyć ceny walutowe dla wybranej waluty USD?", "Tak");
    EXPECT_EQ(priced(), "USD|2|-6 10|20");
    db.execute("delete from KURS_WALUTY");
    desk.type("Z dnia", "2024-06-05");
    EXPECT_EQ(priced(), "USD|2|-7 10|20") << "of the new day none is known";
    db.execute("update KONTRAHENT set KONTRAHENTUE=1 where ID_KONTRAHENTA={}", customer);
    desk.key(Key::F10);
    desk.answer("niezerową stawkę VAT!", "Nie");
    desk.press("zamówienie walutowe");
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, DOK_WAL, WARTOSC_NETTO, WARTOSC_NETTO_WAL"), "0|0|20|0");
}

TEST_F(OrderHeader, HeaderMustBeSeenAndItsRequiredFieldsFilled)
{
    db.execute("insert or replace into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
               " values ('Zamowienie', 2, 'Budowa', 1, 1)");
    set("s", "WerDanZam", "ostrzegaj");
    openNew();
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.answer("Proszę sprawdzić dane nagłówkowe zamówienia!");
    desk.type("Forma płatności", "PRZ");
    EXPECT_EQ(desk.field("Forma płatności") + desk.field("Termin płatności [dni]"), "przelew14");
    pickInto("Forma płatności", "pobranie");
    desk.pick("Preferowany dokument", "paragon");
    desk.key(Key::F10);
    desk.answer("Budowa");
    desk.fill("Budowa", "Osiedle");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, FORMA_PLATNOSCI, DNI_PLATNOSCI, FAKTURA_DO_ZAMOWIENIA, POLE2"), "0|pobranie|7|2|Osiedle");

    slot("XGZOPO1", "select $ZamPole02 || ' II' as ZamPole02");
    open(changeRecord, order);
    desk.key(Key::F10);
    EXPECT_EQ(header("POLE2"), "Osiedle II");
}

TEST_F(OrderHeader, PresentPricesAreTakenAtOpeningAndGivenBackByACancel)
{
    const ref id = clerk.order({{cement, 10, 15}, {paint, 2, 90}});
    open(changeRecord, id, {.atPresentPrices = true});
    desk.answer("na aktualne z cennika?", "Nie");
    EXPECT_EQ(header("FLAGA_STANU"), "0");
    open(changeRecord, id, {.atPresentPrices = true});
    desk.answer("na aktualne z cennika?", "Tak");
    EXPECT_EQ(totals(), "400,00 + 92,00 = 492,00");
    abandon();
    EXPECT_EQ(header("WARTOSC_NETTO") + " " + positions("CENA_NETTO, ZAREZERWOWANO"), "330 15|10; 90|2");
}

TEST_F(OrderHeader, CancelRetakesOnlyTheGoodsThatAreStillFree)
{
    open(changeRecord, clerk.order({{cement, 140}, {paint, 2}}));
    desk.key(Key::Delete);
    desk.answer("usunąć pozycję", "Tak");
    clerk.order({{cement, 100}});
    abandon();
    desk.answer("odzyskało tylko część rezerwacji");
    EXPECT_EQ(positions("ZAMOWIONO, ZAREZERWOWANO"), "140|50; 2|2");
    EXPECT_EQ(clerk.available(cement), 0);
}

TEST_F(OrderHeader, ReservationTurnsAutomaticOnlyWhenAgreed)
{
    openNew();
    add("Farba akr", "50");
    desk.pick("Rezerwacja", "automatyczna");
    desk.answer("Czy chcesz zmienić tryb rezerwacji na automatyczny?", "Nie");
    EXPECT_EQ(desk.field("Rezerwacja") + " " + positions("ZAREZERWOWANO"), "ręczna 0");
    desk.pick("Rezerwacja", "automatyczna");
    desk.answer("Czy chcesz zmienić tryb rezerwacji na automatyczny?", "Tak");
    add("Cement", "1");
    desk.pick("Pokaż", "niezarezerwowane");
    EXPECT_EQ(listed({"Do rezerwacji", "Zarezerwowano"}), "50,0000 | 40,0000\n");
    desk.key(Key::Ctrl + Key::Shift + 'M');
    EXPECT_EQ(desk.rows("", {"Ilość"}), "50,0000\n");
    desk.key(Key::Esc);
    abandon();
    EXPECT_EQ(clerk.available(paint), 40);
}

TEST_F(OrderHeader, OrderResumedInAnotherWarehouseTakesNoPositions)
{
    openNew();
    desk.scan(cementBarcode);
    desk.restart([] {});
    GLO::ID_MAGAZYNU = secondWarehouse;
    open(changeRecord, order);
    desk.answer("Edytujesz zamówienie niezatwierdzone pochodzące z magazynu Magazyn główny");
    EXPECT_FALSE(desk.enabled("Dodaj") || desk.enabled("Kolektor"));
    desk.key(Key::F10);
    EXPECT_THAT(header("FLAGA_STANU, ID_MAGAZYNU, NUMER"), testing::MatchesRegex("0\\|1\\|ZO .*/MG"));
}

TEST_F(OrderHeader, EverySlotRunsInItsPlace)
{
    traceSlots({"XGZOD", "XGZOP", "XGZOA"}, {"O1", "O2", "T2",  "WK1", "WK2", "DND2", "ZFP2", "WPR1", "WPR2", "USZ2", "Z1", "Z2",
                                             "A1", "A2", "YD1", "YD2", "YP1", "YP2",  "YU1",  "YU2",  "YA1",  "YA2",  "YC2"});
    traceSlots({"XGZPD", "XGZPP", "XGZPA"}, {"O1", "O2", "ILZ2", "Z1", "Z2", "A1", "A2"});
    open(insertRecord);
    EXPECT_EQ(trace(), "ODO1 OAO1 ODO2 OAO2");
    changeContractor("Budomex");
    findOrder();
    EXPECT_EQ(trace(), "ODWK1 OAWK1 ODWK2 OAWK2 ODDND2");
    add("Cement", "2");
    EXPECT_EQ(trace(), "ODYD1 ODYA1 OAYD1 OAYA1 PDO1 PAO1 PDO2 PAO2 PDILZ2 PAILZ2 PDZ1 PAZ1 PDZ2 PAZ2 ODYD2 ODYA2 OAYD2 OAYA2");
    pickInto("Forma płatności", "pobranie");
    desk.press("Wybierz: Pracownik");
    desk.key(Key::Enter);
    desk.pick("Status", "potwierdzone");
    desk.key(Key::F10);
    EXPECT_EQ(trace(), "ODZFP2 OAZFP2 ODWPR1 OAWPR1 ODWPR2 OAWPR2 ODUSZ2 OAUSZ2 ODZ1 OAZ1 ODZ2 OAZ2");

    open(changeRecord, order);
    desk.scan(screwsBarcode);
    EXPECT_EQ(trace(), "OPO1 OAO1 OPO2 OAO2 OPYD1 OPYA1 OAYD1 OAYA1 OPYC2 OAYC2 OPYD2 OPYA2 OAYD2 OAYA2");
    desk.key(Key::F2);
    desk.type("Cena netto", "1");
    abandon();
    EXPECT_EQ(trace(), "OPYP1 OPYA1 OAYP1 OAYA1 PPO1 PAO1 PPO2 PAO2 PPA1 PAA1 PPA2 PAA2 OPYP2 OPYA2 OAYP2 OAYA2");
    desk.key(Key::Delete);
    desk.answer("usunąć pozycję", "Tak");
    abandon();
    EXPECT_EQ(trace(), "OPYU1 OPYA1 OAYU1 OAYA1 OPYU2 OPYA2 OAYU2 OAYA2 OPA1 OAA1 OPA2 OAA2");

    open(viewRecord, order);
    desk.key(Key::Esc);
    EXPECT_EQ(trace(), "");
}

TEST_F(OrderHeader, VetoOfTheOpeningUnlocksAndThatOfTheCancelKeepsTheWindow)
{
    const ref id = clerk.order({{cement, 1}});
    slot("XGZOPO1", "select 0");
    open(changeRecord, id);
    EXPECT_EQ(header("FLAGA_STANU, SEMAFOR"), "0|null");
    db.execute("update GNIAZDO set KOD='XGZOPA1' where KOD='XGZOPO1'");
    open(changeRecord, id);
    desk.key(Key::Esc);
    EXPECT_THAT(desk.title(), HasSubstr("Edycja zamówienia"));
    desk.key(Key::F10);
}

TEST_F(OrderHeader, CompanysOperationTableAndFilterWorkOnThePositions)
{
    db.execute(
        "insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC) values ('POZ_ZAM', 'RABAT', 'Rabat', {}, {})",
        Key::Ctrl + Key::Alt + 'R',
        "update POZYCJA_ZAMOWIENIA set NARZUT=-50, OPIS='okazja' where ID_POZYCJI_ZAMOWIENIA=$IdObiektu and ID_ZAMOWIENIA=$IdObiektu2");
    db.execute("insert into TABELA_DODATKOWA (TABELA, NAZWA, FORMAT) values ('Pozycja_zamowienia', 'Atesty', '80 left~Atest~@s50@')");
    slot("XGZOPrzedRABAT", "select ID_ARTYKULU <> 1 from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA=$IdObiektu");
    open(changeRecord, clerk.order({{cement, 1}, {paint, 1}}));
    for (text name : {"Cement", "Farba"}) {
        desk.choose(name);
        desk.key(Key::Ctrl + Key::Alt + 'R');
    }
    EXPECT_EQ(totals(), "70,00 + 16,10 = 86,10");
    desk.key(Key::Ctrl + 'T');
    desk.key(Key::Insert);
    desk.fill("Atest", "PZH 1");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    EXPECT_EQ(shown(db.query("select ID_NADRZEDNEGO, P1 from TABELA_DODATKOWA_WIERSZ")),
              shown(db.query("select max(ID_POZYCJI_ZAMOWIENIA), 'PZH 1' from POZYCJA_ZAMOWIENIA")));
    desk.key(Key::F8);
    desk.fill("Opis pozycji", "okazja");
    desk.key(Key::F10);
    EXPECT_EQ(listed({"LP", "Wartość netto"}) + totals(), "1 | 50,00\n70,00 + 16,10 = 86,10");
    desk.key(Key::Ctrl + Key::F8);
    abandon();
    EXPECT_EQ(positions("NARZUT"), "0; 0");
}

TEST_F(OrderHeader, RatingIsShownOnlyForAContractorWhoHasOne)
{
    db.execute("insert into OCENA_WIARYGODNOSCI (ID_KONTRAHENTA, POZIOM, OPIS) values ({}, 2, 'Ryzyko wysokie')", customer);
    open(insertRecord);
    changeContractor("Budomex");
    EXPECT_EQ(desk.control("Ryzyko wysokie").icon, "p_doreal");
    changeContractor("Elewacje");
    EXPECT_FALSE(desk.has("Ryzyko wysokie"));
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zrezygnować z dodawania zamówienia?", "Tak");
}

TEST_F(OrderHeader, SlotsKnowTheOrderAndItsPosition)
{
    db.execute("create table SLAD (KOD)");
    const auto tells = [&](text code, const std::string& variables) {
        slot(code, "insert into SLAD values (" + replaced(variables, " ", " || ' ' || ") + ")");
    };
    const auto told = [&] {
        const auto all = db.value<std::string>("select group_concat(KOD, char(10)) from SLAD");
        db.execute("delete from SLAD");
        return all;
    };
    const std::string ofPosition =
        "$RodzajZam $Brutto_Netto $PrzelicznikJednostki $PrzelicznikWaluty $KodVat $Rabat1 $Zamowiono $DoRezerwacji $IleJednMag"
        " $CenaNettoPLN $CenaBruttoPLN $CenaNettoWal $CenaBruttoWal $Jednostka $WartoscNettoPLN $WartoscBruttoPLN $SymbolWal"
        " $RodzajZdarzenia $TrybRejestracji $IdDostawyRezerwacji $DataZamowienia $TerminRealizacji $ZamPole01 $ZamPole10 $IdArtykulu"
        " $BlokujZmianeRabatuNaForm";
    tells("XGZPDZ1", ofPosition);
    tells("XGZPPZ1", ofPosition);
    tells("XGZOAYD1", "$RodzajZdarzeniaPozycji $UzytoCzytnikaKodow $TrybCzytnikaKodow");
    tells("XGZODYC2", "$RodzajZam $Brutto_Netto $SymbolWal $IdArtykulu $TrybRejestracji $DataZamowienia $RodzajZdarzenia"
                      " $CzyKodKreskowyOK $Kod_Kreskowy $KodKreskowyIlosc $TrybCzytnika");
    tells("XGZODZ1", "$RodzajZamowienia $Brutto_Netto $RodzajZdarzenia $TrybRejestracji $WartoscNettoPLN $WartoscBruttoPLN"
                     " $WartoscNettoWal $WartoscBruttoWal $IdKontrahenta $DataZamowienia $StatusZamowienia $WyborIdKontrahenta $IdMagazynu"
                     " $IdPracownika $ZNumerZamKlienta $ZamPole01 $ZamPole10 $OdswiezListePozycji $PoPowieleniu $IdRachunku"
                     " $OsobaZamawiajaca $TerminRealizacji $FormaPlatnosci $WyborFormaPlatnosciKontrahenta $TerminPlatnosci");
    db.execute("update KURS_WALUTY set KURS=4 where SYM_WALUTY='EUR'");
    const std::string today = std::to_string(int32(Company::today()));

    openNew();
    desk.press("zamówienie walutowe");
    add("Cement", "10");
    EXPECT_EQ(told(), "1 0 1\n1 Netto 1 4 23 0 10 0 10 20 24.6 5 6.15 szt 50 61.5 EUR 1 0 0 " + today + " " + today + "   1 0");
    desk.key(Key::F2);
    desk.type("Ilość zamówiono", "12");
    desk.key(Key::F10);
    EXPECT_EQ(told(), "1 Netto 1 4 23 0 12 0 12 20 24.6 5 6.15 szt 60 73.8 EUR 2 0 0 " + today + " " + today + "   1 0");
    desk.scan(screwsBarcode);
    EXPECT_EQ(told(), "1 1 1\n1 Netto EUR 2 0 " + today + " 1 1 5901234000024 1 dodawanie");
    desk.type("Nr zam. klienta", "K/7");
    desk.key(Key::F10);
    EXPECT_EQ(told(), "1 Netto 1 0 240.2 295.45 60.05 73.86 2 " + today + " N 2 1 1 K/7   0 0 1  " + today + " przelew przelew 14");
}
