#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"

using namespace sample;

namespace {

class WarehouseFormSlots : public WarehouseForm {
protected:
    void SetUp() override { db.execute("create table TRACE (LINE text)"); }
    void trace(text code, text values = "''")
    {
        slot(code, sqlText("insert into TRACE values ({} || ", code.substr(4)) + std::string(values) + ")");
    }
    void traceAll(std::initializer_list<std::pair<text, text>> events)
    {
        for (auto [event, values] : events)
            for (text action : {"D", "P", "A"}) trace("XGMO" + std::string(action) + std::string(event), values);
    }
    void pickFirst(text button)
    {
        desk.press(button);
        desk.key(Key::Enter);
    }
    std::string traced() { return shown(db.query("select LINE from TRACE order by rowid")); }
};

}

TEST_F(WarehouseFormSlots, RunInOrderWithTheDocumentsValues)
{
    for (text code : {"XGMODO1", "XGMOAO1", "XGMOPO1", "XGMODO2", "XGMOAO2", "XGMODZ1", "XGMOAA1"}) trace(code);
    trace("XGMODDND2", "' ' || $RodzajDokMag || $IdKontrahenta || ($IdObiektu > 0)");
    trace("XGMOAZ1", "' ' || $WartoscNettoPLN");
    trace("XGMODZ2", "' ' || $CzyDodano");
    trace("XGMOAZ2", "' ' || $CzyDodano || $CzyPoprawiono");
    openNew("WZ", customer);
    put({{cement, 2}});
    desk.key(Key::F10);
    EXPECT_EQ(traced(), "DO1; AO1; DDND2 WZ21; DO2; AO2; DZ1; AZ1 40; DZ2 1; AZ2 10");
}

TEST_F(WarehouseFormSlots, SurroundEachChoiceOfANewDocument)
{
    traceAll({{"T2", "''"},
              {"WK1", "''"},
              {"WK2", "' ' || $CzyWybranoKontr"},
              {"WM1", "''"},
              {"WM2", "' ' || $CzyWybranoMagazyn"},
              {"WPR1", "''"},
              {"WPR2", "' ' || $CzyWybranoPracow"},
              {"YC2", "' ' || $CzyKodKreskowyOK"},
              {"RLZ2", "' ' || $CzyZrealizowano"},
              {"A1", "''"},
              {"A2", "' ' || $CzyDodano"}});
    open(FormMode::create);
    desk.pick("Typ dokumentu", "MM - ");
    desk.press("Wybierz: Magazyn docelowy");
    desk.key(Key::Esc);
    desk.pick("Typ dokumentu", "WZ - ");
    desk.type("Kontrahent", "budomex");
    desk.key(Key::Enter);
    desk.scan(cementBarcode);
    desk.key(Key::Ctrl + 'R');
    desk.key(Key::Esc);
    pickFirst("Wybierz: Pracownik");
    abandon();
    EXPECT_EQ(traced(), "DT2; AT2; DWM1; AWM1; DWM2 0; AWM2 0; DT2; AT2; DWK1; AWK1; DWK2 1; AWK2 1; DYC2 1; AYC2 1; DRLZ2 0; ARLZ2 0; "
                        "DWPR1; AWPR1; DWPR2 1; AWPR2 1; DA1; AA1; DA2 1; AA2 1");
}

TEST_F(WarehouseFormSlots, SurroundEachStepOfAChangeAndNoneOfAView)
{
    for (text event : {"O1", "O2", "WK1", "WK2", "WPR1", "WPR2", "RLZ2", "A1", "Z1"}) traceAll({{event, "''"}});
    traceAll({{"Z2", "' ' || $CzyPoprawiono"}});
    const ref issue = clerk.issue({{cement, 1}});
    open(FormMode::view, issue);
    desk.key(Key::Esc);
    openChange(issue);
    desk.key(Key::Esc);
    EXPECT_EQ(traced(), "PO1; AO1; PO2; AO2; PA1; AA1");

    openChange(issue);
    db.execute("delete from TRACE");
    desk.press("Wybierz: Kontrahent");
    desk.key(Key::Esc);
    desk.key(Key::Ctrl + 'R');
    desk.key(Key::Esc);
    pickFirst("Wybierz: Pracownik");
    desk.key(Key::F10);
    EXPECT_EQ(traced(), "PWK1; AWK1; PWK2; AWK2; PRLZ2; ARLZ2; PWPR1; AWPR1; PWPR2; AWPR2; PZ1; AZ1; PZ2 1; AZ2 1");
}

TEST_F(WarehouseFormSlots, RefusedOpeningShowsNothingAndFreesTheDocument)
{
    slot("XGMOPO1", "select 0");
    trace("XGMOAO1");
    openChange(clerk.issue({{cement, 1}}));
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(response, 2);
    EXPECT_EQ(traced(), "");
    EXPECT_EQ(header("FLAGA_STANU, SEMAFOR"), "0|null");
}

TEST_F(WarehouseFormSlots, MayRefuseSavingAndLeavingOrChangeTheHeader)
{
    slot("XGMODZ1", "select $WartoscNettoPLN > 30, $DataDokMag + 1 as DataDokMag, 'x' || $DokMagPole02 as DokMagPole02");
    slot("XGMODA1", "select 0");
    trace("XGMOAZ1");
    openNew("WZ", customer);
    put({{cement, 1}});
    abandon();
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU") + traced(), "1");
    put({{cable, 10}});
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, POLE2, DATA"), "0|x|" + std::to_string(Company::today() + 1));
}

TEST_F(WarehouseFormSlots, LearnOfTheCancelledChange)
{
    trace("XGMOPA2", "' ' || $CzyPoprawiono");
    trace("XGMOAA2", "' ' || $CzyDodano || $CzyPoprawiono || $RodzajZdarzenia");
    openChange(clerk.issue({{cement, 1}}));
    desk.key(Key::Esc);
    EXPECT_EQ(traced(), "PA2 1; AA2 012");
}

TEST_F(WarehouseFormSlots, ForceDeferralForAType)
{
    slot("XGMODT2", "select $RodzajDokMag = 'PZ' as WymuszajDokOdlozony");
    open(FormMode::create);
    desk.pick("Typ dokumentu", "PZ - ");
    EXPECT_EQ(desk.field("Przychód odłożony w czasie") + enabledOf({"Przychód odłożony w czasie"}), "1");
    desk.pick("Typ dokumentu", "MM - ");
    EXPECT_EQ(desk.field("Przychód odłożony w czasie") + enabledOf({"Przychód odłożony w czasie"}), "0Przychód odłożony w czasie");
    abandon();
}

TEST_F(WarehouseFormSlots, LockTheReaderAndRewriteItsCodes)
{
    slot("XGMOAO1", "select 3 as TrybPracyCzytnika, 1 as BlokujZmianeTrybuCzytnika");
    slot("XGMOPYC2", "select substr($Kod_Kreskowy, 2) as Kod_Kreskowy, 7 as KodKreskowyIlosc");
    trace("XGMOAYC2", "' ' || $CzyKodKreskowyOK || $TrybCzytnika");
    openChange(clerk.issue({{cement, 1}}));
    desk.answer("Możliwość zmiany trybu pracy czytnika jest zablokowana!");
    desk.key(Key::F9);
    desk.answer("Możliwość zmiany trybu pracy czytnika jest zablokowana!");
    desk.scan("X" + std::string(cementBarcode));
    EXPECT_EQ(quantities() + traced(), "Cement portlandzki 25 kg | 7,0000\nAYC2 1nadpisanie");
    abandon();
}
