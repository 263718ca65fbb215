#include "dokument/order_generator/generator.hpp"
#include "platform/common/dictionaries/documenttypes.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_genzam_listazm.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <algorithm>

namespace {
constexpr byte receipts = 1;

std::vector<ref> offeredTypes(byte kind, bool standard)
{
    const std::string condition = kind == receipts ? "RODZAJ='Przychód'"
                                  : standard       ? "SYGNATURA in ('WZ', 'WZk')"
                                                   : "(RODZAJ in ('Rozchód', 'MW') or SYGNATURA='WZk')";
    std::vector<ref> types;
    for (auto [id] :
         rows<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and " + condition + " order by 1", GLO::ID_FIRMY))
        if (may("DDokMag", GLO::ID_MAGAZYNU, id)) types.push_back(id);
    return types;
}

void showAsCancel(Button& button)
{
    button.caption = command::cancel.caption;
    button.icon = command::cancel.icon;
}

class TypeChoice final : public WINDOWMANAGER {
public:
    TypeChoice(byte kind, int32 size, std::string& chosen)
        : WINDOWMANAGER("Wybor_typu_dokumentu_magazynowego", "Typy dokumentów magazynowych"), kind(kind), size(size), chosen(chosen)
    {
        help("kar_typdok_mag.htm");
        registeredAs("TypDokMag");
        Types.onKey(Key::F5, &TypeChoice::listOffered);
        Types.before = &TypeChoice::admit;
        Types.chosen = Buttons.Select.accepted = &TypeChoice::take;
        showAsCancel(Buttons.Close);
        Marked.ofCaller = true;
        Marked.addItems(Types.Popup);
        listOffered();
        for (ref id : order_generator::idsIn(chosen))
            if (std::ranges::count(offered, id)) ZAZNACZSQL(MarkKind::generatorTypes, id);
        layout(column(row(Heading, stretch(), Marked), Types, Buttons));
    }
private:
    void listOffered()
    {
        offered = offeredTypes(kind, false);
        Types.setFilter("A.ID_TYPU in " + order_generator::listOf(offered), "offered");
        Types.reload();
    }

    byte admit(byte request)
    {
        const bool may = request == insertRecord ? mayOrWarned("DTypDokMag", "Brak uprawnień na dodawanie typów dokumentów magazynowych!")
                         : request == deleteRecord ? mayOrWarned("UTypDokMag", "Brak uprawnień na usuwanie typów dokumentów magazynowych!")
                                                   : mayOrWarned("Konfig", "Brak uprawnień na poprawianie typów dokumentów magazynowych!");
        return may ? goOn : notifyLevel;
    }

    void edit()
    {
        TYP_DOKUMENTU_MAGAZYNOWEGO_UPD();
        listOffered();
    }

    byte take()
    {
        std::vector<ref> ids = Marked.ids();
        std::erase_if(ids, [this](ref id) { return !std::ranges::count(offered, id); });
        std::ranges::sort(ids);
        const std::string list = order_generator::listOf(ids);
        if (std::ssize(list) > size) return refuse("Wybrano zbyt wiele typów dokumentów. Proszę odznaczyć niektóre z nich!");
        chosen = list;
        finish(completed);
        return goOn;
    }

    byte kind;
    int32 size;
    std::vector<ref> offered;
    std::string& chosen;
    const MarkSet before{MarkKind::generatorTypes};
    Label Heading{*this, "Wybierz typy dokumentów magazynowych do analizy rozchodów", {.bold = true}};
    Browse Types{*this,
                 TYPDMAG,
                 {{"", TYPDMAG.ID_TYPU, Column::iconOnly},
                  {"Sygnatura", TYPDMAG.SYGNATURA},
                  {"Nazwa typu", TYPDMAG.NAZWA},
                  {"Rodzaj", TYPDMAG.RODZAJ},
                  {"Wycena wg cen", TYPDMAG.WYCENA}},
                 {.sorts = {{"nazwa", {TYPDMAG.NAZWA}, Locator::Step}},
                  .range = {{TYPDMAG.ID_FIRMY, GLO::ID_FIRMY}},
                  .form = {askedByWindow, &TypeChoice::edit}}};
    Marks Marked{*this, Types, MarkKind::generatorTypes, "typów"};
    ListButtons Buttons{*this, Types};
};

class Variables final : public WINDOWMANAGER {
public:
    Variables() : WINDOWMANAGER("GenZam_ListaZmiennych", "Lista zmiennych")
    {
        help("GenZam_ListaZmiennych");
        Names.VIEWMANAGER::key = MLZ.ZMIENNA;
        Names.Control::lines = 15;
        showAsCancel(Buttons.Close);
        layout(column(Heading, Names, Buttons));
    }
private:
    Label Heading{*this, "Lista zmiennych generatora zamówień", {.bold = true}};
    Browse Names{*this,
                 MLZ,
                 {{"Nazwa zmiennej", MLZ.ZMIENNA, "", 18}, {"Opis", MLZ.OPIS, "", 60}},
                 {.sorts = {{"nazwa", {MLZ.ZMIENNA}, Locator::Step}}}};
    ListButtons Buttons{*this, Names};
};
}

void Wybor_typu_dokumentu_magazynowego(byte kind, int32 size, std::string& chosen, bool standard)
{
    if (standard) {
        chosen = order_generator::listOf(offeredTypes(kind, true));
        return;
    }
    GLOBALREQUEST = selectRecord;
    TypeChoice(kind, size, chosen).Run();
}

void GenZam_ListaZmiennych() { Variables{}.Run(); }
