// The filter of an article's deliveries: its window and its condition.
#include "kontrahent/dictionaries/deliverycriteria.hpp"
#include "platform/common/dialogs/period.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/conditions.hpp"

namespace {

class FiltrDostaw final : public WINDOWMANAGER {
public:
    explicit FiltrDostaw(DeliveryCriteria& kept) : WINDOWMANAGER("FiltrDostaw", "Filtr dostaw"), Frame(*this, kept.listKey, kept, LOC)
    {
        help("kar_tow.htm");
        Frame.Clear.caption = "Czyść";
        Frame.Cancel.caption = "Anuluj";
        FirstField = &Number;
        layout(Frame.around(column(row(group("Dostawa", form(Number, Invoice, Serial, Description, InstanceCode)), Expiry),
                                   row(DocumentFields, PositionFields, stretch())),
                            row()));
    }
private:
    DeliveryCriteria LOC;
    FilterFrame Frame;
    Entry Number{*this, "Numer dok. &mag.", LOC.NUMER, {.width = 30}};
    Entry Invoice{*this, "Numer dok. &handl.", LOC.NRDOKHANDL, {.width = 30}};
    Entry Serial{*this, "Nr &serii", LOC.NUMER_SERII, {.width = 30}};
    Entry Description{*this, "&Opis pozycji", LOC.UWAGI_POZYCJI, {.width = 30}};
    Entry InstanceCode{*this, "Kod &egzemplarza", LOC.KOD_EGZEMPLARZOWY, {.width = 30}};
    Period Expiry{
        Frame, "Termin ważności", "Zakres od", LOC.OKRES_TERMINU, LOC.TERMIN_WAZNOSCI1, LOC.TERMIN_WAZNOSCI2, Period::Days::Fixed};
    FieldsCriterion DocumentFields{*this, LOC.documentRegister, LOC.TAB_USE, LOC.TAB_OPER};
    FieldsCriterion PositionFields{
        *this, LOC.positionRegister, LOC.TAB_USE_POZ, LOC.TAB_OPER_POZ, "Pola dodatkowe pozycji", Key::Ctrl + Key::Shift + 'P'};
};

// The fields' condition is over alias A. Putting another alias into its text would also change a sought value like "S.A.".
std::string withFields(text table, text sameRow, const Texts10& values, const Texts10& operators)
{
    const std::string fields = KLASYFIKATORY_UTWORZSQL(table, values, operators);
    if (fields.empty()) return "";
    return "exists (select 1 from " + std::string(table) + " A where " + std::string(sameRow) + " and " + fields + ")";
}

std::string conditionOf(const DeliveryCriteria& c)
{
    const bool expires = !c.OKRES_TERMINU.blank() && !same(c.OKRES_TERMINU, c.fullRange);
    Conditions all;
    all.begins("dm.numer", c.NUMER)
        .begins("dm.numerdh", c.NRDOKHANDL)
        .between(expires, "p.DATA_WAZNOSCI", c.TERMIN_WAZNOSCI1, c.TERMIN_WAZNOSCI2)
        .begins("p.nr_serii", c.NUMER_SERII)
        .holds("p.opis", c.UWAGI_POZYCJI)
        .among("p.ID_POZ_DOK_MAG", "select e.ID_POZYCJI_DOK_MAG from KOD_EGZEMPLARZA e",
               Conditions().begins("e.KOD_EGZEMPLARZA", c.KOD_EGZEMPLARZOWY))
        .add(withFields(c.positionRegister, "A.ID_POZ_DOK_MAG=p.ID_POZ_DOK_MAG", c.TAB_USE_POZ, c.TAB_OPER_POZ))
        .add(withFields(c.documentRegister, "A.ID_DOK_MAGAZYNOWEGO=dm.ID_DOK_MAGAZYNOWEGO", c.TAB_USE, c.TAB_OPER));
    return all.sql();
}

}

std::string FILTRDOSTAW(DeliveryCriteria& criteria, byte silent)
{
    Period::renewAll(criteria);
    if (silent != 1) FiltrDostaw{criteria}.Run();
    return conditionOf(criteria);
}
