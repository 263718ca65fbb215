// The filter of an article's turnover history: its window and its condition.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/history/history.hpp"
#include "platform/common/dialogs/filterwindow.hpp"
#include "platform/common/dialogs/period.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

namespace history {

Criteria FG1;
const OfUser historyFilter{FG1};

namespace {

class FilterWindow final : public WINDOWMANAGER {
public:
    FilterWindow() : WINDOWMANAGER("FiltrHistorii", "Edycja filtru")
    {
        Node types = row();
        for (std::size_t i = 0; i < Criteria::types; ++i)
            types.parts.push_back(Signatures.emplace_back(
                *this, "", LOC.NSYG[i], Setup{.accepted = [this, i] { return findType(i); }, .tip = signatureTips[i], .width = 5}));
        Contractor.typing = false;
        FirstField = &Number;
        layout(column(tabs(Pages, tab(Headers, column(form(Number), Kind.across(), Types.across(types), Who.across(Contractor), Invoiced)),
                           tab(Positions, column(form(Serial, Expiry, Description, InstanceCode), Fields, stretch()))),
                      row(Clear, stretch(), Ok, Cancel)));
    }
private:
    static constexpr const char* signatureTips[] = {"Sygnatura 1", "Sygnatura 2", "Sygnatura 3", "Sygnatura 4", "Sygnatura 5"};

    void Reset() override
    {
        if (!LOC.DOKUMENTY) LOC.SYG = {}, LOC.NSYG = {};
        for (Entry& signature : Signatures) signature.disabled = !LOC.DOKUMENTY;
        if (!LOC.KONTRAHENT) LOC.IDKONTRAHENTA = 0;
        Contractor.Value.disabled = !LOC.KONTRAHENT;
        contractorName = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", LOC.IDKONTRAHENTA);
    }

    byte Kill() override
    {
        GLO::KONTEKST = "";
        return WINDOWMANAGER::Kill();
    }

    byte findType(std::size_t place)
    {
        Text<20>& signature = LOC.NSYG[place];
        LOC.SYG[place] = one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA in ({}, {})"
                                  " order by length(SYGNATURA) desc",
                                  GLO::ID_FIRMY, signature, cut(signature, 3));
        if (LOC.SYG[place] || signature.blank()) return goOn;
        GLO::KONTEKST = "Rozchody";
        if (!picked(TYP_DOKUMENTU_MAGAZYNOWEGO_BRW, "")) return notifyLevel;
        signature = TYPDMAG.SYGNATURA;
        LOC.SYG[place] = TYPDMAG.ID_TYPU;
        return goOn;
    }

    void pickContractor()
    {
        if (picked(KONTRAHENT1_BRW, LOC.IDKONTRAHENTA)) LOC.IDKONTRAHENTA = KON1.ID_KONTRAHENTA;
    }

    void clear() { LOC = {}; }

    byte confirm()
    {
        if (acceptAll() != goOn) return notifyLevel;
        if (LOC.KONTRAHENT && !LOC.IDKONTRAHENTA) return refuse("Proszę wybrać kontrahenta!", Contractor.Pick);
        if (LOC.DOKUMENTY && std::ranges::all_of(LOC.NSYG, &Text<20>::blank))
            return refuse("Proszę wybrać sygnaturę dokumentu!", Signatures.front());
        FG1 = LOC;
        finish(completed);
        return goOn;
    }

    Criteria LOC = FG1;
    std::string contractorName;

    Sheet Pages{*this};
    Tab Headers{*this, "&1) Nagłówki dokumentów"}, Positions{*this, "&2) Pozycje"};
    Entry Number{*this, "&Numer dok. mag.", LOC.NUMER, {.width = 30}};
    Options Kind{*this, "&Rodzaj dokumentów", LOC.RODZAJ, "Przychody i rozchody|Przychody|Rozchody"};
    Options Types{*this, "&Dokumenty", LOC.DOKUMENTY, "Wszystkie|O wybranych sygnaturach"};
    std::deque<Entry> Signatures;
    Options Who{*this, "&Kontrahent", LOC.KONTRAHENT, "Wszyscy|Wybrany kontrahent"};
    PickEntry Contractor{*this, "", contractorName, &FilterWindow::pickContractor, {.tip = "Nazwa kontrahenta", .width = 32}};
    Check Invoiced{*this, "Pokazuj dokumenty &fakturowane", LOC.DOK_FAKTUROWANE};
    Entry Serial{*this, "Nr &serii", LOC.NR_SERII, {.width = 30}};
    DateEntry Expiry{*this, "Data &ważności", LOC.DATA_WAZNOSCI};
    Entry Description{*this, "&Opis", LOC.OPIS, {.width = 30}};
    Entry InstanceCode{*this, "Kod &egzemplarza", LOC.KOD_EGZEMPLARZOWY, {.width = 30}};
    FieldsCriterion Fields{
        *this, positionRegister, LOC.TAB_USE_POZ, LOC.TAB_OPER_POZ, "Pola dodatkowe pozycji", Key::Ctrl + Key::Shift + 'P'};
    Button Clear{*this, "Czyść ustawienia", &FilterWindow::clear, {.icon = "czysc", .key = Key::Ctrl + 'K'}};
    Button Ok{*this, "&Zatwierdź", &FilterWindow::confirm, {.icon = "zapisz", .key = Key::F10}};
    Button Cancel{*this, command::cancel, &FilterWindow::cancels};
};

std::string conditionOf(const Criteria& c)
{
    std::string types;
    for (ref type : c.SYG)
        if (type) types += sqlText(types.empty() ? "{}" : ",{}", type);
    const std::string fields = KLASYFIKATORY_UTWORZSQL(positionRegister, c.TAB_USE_POZ, c.TAB_OPER_POZ);
    return Conditions()
        .when(c.DOKUMENTY && !types.empty(), " A.id_typu in (" + types + ")")
        .begins("A.numer", c.NUMER)
        .oneOf(c.RODZAJ, {"A.rodzaj='P'", "A.rodzaj='R'"})
        .add(movementsOf(c.KONTRAHENT ? c.IDKONTRAHENTA : ref()))
        .when(c.DOK_FAKTUROWANE, "A.id_dok_handlowego is not null")
        .equals("B.NR_SERII", c.NR_SERII)
        .when(c.DATA_WAZNOSCI != 0, "B.DATA_WAZNOSCI={}", c.DATA_WAZNOSCI)
        .equals("B.OPIS", c.OPIS)
        .among("B.id_poz_dok_mag", "select id_pozycji_dok_mag from kod_egzemplarza",
               Conditions().equals("kod_egzemplarza", c.KOD_EGZEMPLARZOWY))
        .when(!fields.empty(),
              "exists (select 1 from pozycja_dokumentu_magazynowego A where A.ID_DOK_MAGAZYNOWEGO=B.ID_DOK_MAGAZYNOWEGO and " + fields
                  + ")")
        .sql();
}

}

std::string FiltrHistorii(byte silent)
{
    GLOBALREQUEST = GLOBALRESPONSE = 0;
    Period::renewAll(FG1);
    if (silent != 1) FilterWindow{}.Run();
    return conditionOf(FG1);
}

SeenNames seenNames()
{
    const bool names = may("OKontr") && may("ArtykNazwyKontr", ART.ID_MAGAZYNU);
    return {names && may("OKontrD"), names && may("OKontrO")};
}

std::string movementsOf(ref contractor)
{
    if (!contractor) return "";
    const SeenNames seen = seenNames();
    return Conditions()
        .equals("A.id_kontrahenta", contractor)
        .when(!seen.suppliers, "A.rodzaj<>'P'")
        .when(!seen.customers, "A.rodzaj<>'R'")
        .sql();
}

std::string overMovements(const std::string& condition)
{
    if (condition.find("B.") == std::string::npos) return condition;
    return "exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO B where B.ID_POZ_DOK_MAG=A.ID_POZYCJI and (" + condition + "))";
}

}
