// The filter of the positions of a document or an order.
#include "dokument/analyses.hpp"
#include "kontrahent/articlecriterion.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dialogs/filterwindow.hpp"
#include "platform/common/dialogs/lookup.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kategoria_artykulu.hpp"
#include "platform/tables/kontrahent.hpp"

namespace {

constexpr byte notReversed = 3;

text registerOf(bool ofOrder) { return ofOrder ? "Pozycja_zamowienia" : "Pozycja_dokumentu_magazynowego"; }

std::string conditionOf(const PositionCriteria& criteria, bool ofOrder)
{
    Conditions all;
    if (criteria.ASORTYMENT < 0) all.add("A.ID_ARTYKULU in (" + selectMarkedThen(MarkKind::articles, criteria.ASORTYMENT) + ")");
    else all.equals("A.ID_ARTYKULU", criteria.ASORTYMENT);
    all.holds("A.OPIS", criteria.UWAGI_POZYCJI);
    all.equals(ofOrder ? "A.VAT" : "A.KOD_VAT", criteria.KOD_VAT);
    if (!ofOrder)
        all.holds("A.NR_SERII", criteria.NR_SERII).when(criteria.DATA_WAZNOSCI > 0, "A.DATA_WAZNOSCI = {}", criteria.DATA_WAZNOSCI);
    all.when(criteria.VAT_ODWROTNY != 0, "A.ODWROTNY = {}", criteria.VAT_ODWROTNY == notReversed ? 0 : int(criteria.VAT_ODWROTNY));

    // Asked position by position: a document has few, the firm's articles and codes are many.
    Conditions article, code;
    article.equals("art.ID_KATEGORII", criteria.KATEGORIA).equals("art.ID_PRODUCENTA", criteria.ID_PRODUCENTA);
    all.when(!article.empty(), "exists (select 1 from ARTYKUL art where art.ID_ARTYKULU = A.ID_ARTYKULU and " + article.sql() + ")");
    code.begins("e.KOD_EGZEMPLARZA", criteria.KOD_EGZEMPLARZOWY);
    const std::string own = ofOrder ? "e.ID_POZYCJI_ZAMOWIENIA = A.ID_POZYCJI_ZAMOWIENIA" : "e.ID_POZYCJI_DOK_MAG = A.ID_POZ_DOK_MAG";
    all.when(!code.empty(), "exists (select 1 from KOD_EGZEMPLARZA e where " + own + " and e.FLAGA_STANU <> KodEgzemplarza::deleted and "
                                + code.sql() + ")");

    const std::string fields = CLIP(KLASYFIKATORY_UTWORZSQL(registerOf(ofOrder), criteria.TAB_USE_POZ, criteria.TAB_OPER));
    return all.when(!fields.empty(), fields).sql();
}

class PositionFilterWindow final : public WINDOWMANAGER {
public:
    PositionFilterWindow(PositionCriteria& kept, bool ofOrder)
        : WINDOWMANAGER("FiltrPozDok", ofOrder ? "Filtr pozycji zamówienia" : "Filtr pozycji dokumentu"), kept(kept), ofOrder(ofOrder)
    {
        help("mag_dok_lis.htm");
        takesScans(&PositionFilterWindow::takeInstanceCode);
        Articles.takeValues();
        Series.hidden = ofOrder;
        Rate.setChoices(
            choicesOf("select '', '' union all select * from (select KOD_VAT + '  (' + replace(printf('%.2f', STAWKA), '.', ',')"
                      " + '%)', KOD_VAT from STAWKA_VAT order by STAWKA desc, KOD_VAT)"));
        layout(column(Articles, form(Description, InstanceCode), group("Producent", row(Producer, NoProducer)),
                      group(Series, row(SerialNumber, Expiry, stretch())), row(group("Stawka VAT", row(Rate, NoRate)), Reversed.across()),
                      row(Fields, Clear, Buttons)));
    }
private:
    byte TakeCompleted() override
    {
        kept = KOPIAP;
        return WINDOWMANAGER::TakeCompleted();
    }
    void pickProducer()
    {
        KONTRAHENT1_BRW(KOPIAP.ID_PRODUCENTA);
        if (GLOBALRESPONSE == completed) KOPIAP.ID_PRODUCENTA = KON1.ID_KONTRAHENTA;
    }
    void takeInstanceCode(text code)
    {
        if (code.empty()) return;
        Update();
        KOPIAP.KOD_EGZEMPLARZOWY = code;
        select(InstanceCode);
        display().beep(150, 16);
    }
    void clear()
    {
        Update();
        kept = KOPIAP = {};
        Articles.takeValues();
    }

    PositionCriteria& kept;
    const bool ofOrder;
    PositionCriteria KOPIAP = kept;
    ref noTreeCategory;
    ArticleCriterion Articles{
        *this, {"Asor&tyment", "wybrany artykuł", "wybraną kategorię", ""}, KOPIAP.ASORTYMENT, KOPIAP.KATEGORIA, noTreeCategory};
    Entry Description{*this, "&Opis pozycji", KOPIAP.UWAGI_POZYCJI, {.width = 50}};
    Entry InstanceCode{*this, "Kod &egzemplarza", KOPIAP.KOD_EGZEMPLARZOWY, {.width = 50}};
    Lookup Producer{*this,
                    "Nazwa producenta",
                    "Wybierz producenta",
                    KOPIAP.ID_PRODUCENTA,
                    {{}, &PositionFilterWindow::pickProducer, "select NAZWA from KONTRAHENT where ID_KONTRAHENTA = {}"}};
    Button NoProducer{*this, "", [this] { KOPIAP.ID_PRODUCENTA = 0; }, {.icon = "czysc", .tip = "Dowolny producent"}};
    Panel Series{*this, "Nr serii/data ważności"};
    Entry SerialNumber{*this, "Nr &serii", KOPIAP.NR_SERII, {.width = 20}};
    DateEntry Expiry{*this, "Data &ważności", KOPIAP.DATA_WAZNOSCI};
    DropList Rate{*this, "", KOPIAP.KOD_VAT, "", {.tip = "Stawka VAT"}};
    Button NoRate{*this, "", [this] { KOPIAP.KOD_VAT.clear(); }, {.icon = "czysc", .skipped = true, .tip = "Dowolna stawka VAT"}};
    Options Reversed{
        *this, "Odwrotne obciążenie", KOPIAP.VAT_ODWROTNY, {{"dowolne", 0}, {"nie", +notReversed}, {"bez limitu", 1}, {"z limitem", 2}}};
    FieldsCriterion Fields{*this, registerOf(ofOrder), KOPIAP.TAB_USE_POZ, KOPIAP.TAB_OPER, "Pola dodatkowe pozycji"};
    Button Clear{*this, "&Czyść ustawienia", &PositionFilterWindow::clear, {.icon = "czysc", .key = Key::Ctrl + 'K', .skipped = true}};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}

std::string FILTRPOZDOK(PositionsOf positions, byte silent)
{
    const bool ofOrder = positions == PositionsOf::orders;
    PositionCriteria& kept = ofOrder ? GLOFPZ : GLOFP;
    GLOBALRESPONSE = completed;
    if (!silent) {
        const KeptBuffers ofCaller(ART, KATART, KON1);
        GLOBALREQUEST = changeRecord;
        PositionFilterWindow{kept, ofOrder}.Run();
    }
    return conditionOf(kept, ofOrder);
}
