// Ordering and fetching full reports.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/credit/credit.hpp"
#include <algorithm>

std::string credit::reportFileName(text externalNumber)
{
    std::string name = CLIP(externalNumber);
    std::ranges::replace_if(
        name, [](unsigned char c) { return c >= 0x80 || (!std::isalnum(c) && c != '-'); }, '_');
    return name + ".html";
}

namespace {
using credit::Subject;

constexpr text orders = "KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA", notOrdered = "Nic nie zostało zamówione.";

struct OfContractor : Group {
    COLUMN(ref, contractor);
};

struct Order : OfContractor {
    COLUMN(Text<50>,  ownNumber);
    COLUMN(Text<255>, comment);
    COLUMN(Text<20>,  format);
    COLUMN(Text<50>,  mode);
    COLUMN(ref,       user);
};

struct Report : Group {
    COLUMN(ref,      company);
    COLUMN(ref,      contractor);
    COLUMN(Text<50>, number);
};

Rows availability(Server& db, const OfContractor& a)
{
    const Subject subject(db, a.contractor, notOrdered);
    const date studied = subject.provider->lastReport(subject.nip);
    return Rows::of(isoDate(studied), studied != 0);
}

Rows order(Server& db, const Order& a)
{
    const Subject subject(db, a.contractor, notOrdered);
    const ref made = insertRow(db, orders,
                               {
                                   {"ID_KONTRAHENTA", a.contractor},
                                   {"DATA_ZAMOWIENIA", TODAY()},
                                   {"CZAS_ZAMOWIENIA", CLOCK()},
                                   {"STATUS", credit::inPreparation},
                                   {"NR_ZAMOWIENIA_WEW", a.ownNumber},
                                   {"TRYB_REALIZACJI", a.mode},
                                   {"ID_UZYTKOWNIKA", a.user},
                               });
    updateRow(db, orders, made, {{"NR_ZAMOWIENIA_ZEW", Text<50>(subject.provider->orderReport(made, subject.nip, a.mode, a.comment))}});
    return Rows::of(made);
}

Rows checkOrders(Server& db, const OfContractor& a)
{
    const Subject subject(db, a.contractor, "Nic nie zostało sprawdzone.");
    for (const auto& [id, number] : db.select<ref, std::string>(
             "select ID, NR_ZAMOWIENIA_ZEW from KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA where ID_KONTRAHENTA = {} and STATUS = {}", a.contractor,
             credit::inPreparation))
        if (subject.provider->reportReady(number)) updateRow(db, orders, id, {{"STATUS", credit::ready}});
    return {};
}

Rows fetch(Server& db, const Report& a)
{
    const Subject subject(db, a.contractor, "Raport nie został pobrany.");
    const auto id = db.value<ref>(
        "select ID from KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA where ID_KONTRAHENTA = {} and NR_ZAMOWIENIA_ZEW = {} and STATUS in ({}, {})",
        a.contractor, a.number, credit::ready, credit::filed);
    if (!id) throw Refusal("Raport " + CLIP(a.number) + " nie jest jeszcze gotowy.");
    updateRow(db, orders, id, {{"RAPORT", Blob{subject.provider->report(a.number)}}});
    return {};
}

const Procedure registered[] = {
    {"HX_Coface_ZamowRaportPre", availability},
    {"HX_Coface_ZamowRaport", order},
    {"HX_Coface_WeryfikujRaporty", checkOrders},
    {"Cof_NQ_pobierzRaport", fetch},
};

bool isFiled(Server& db, ref, ref contractor, std::string number)
{
    return anyRow(db, "from EDOKUMENT where UZYCIE = {} and ID_OBIEKTU = {} and NAZWA_PLIKU = {}", MarkKind::contractors, contractor,
                  credit::reportFileName(number));
}
const ScalarFunction function{"HX_Coface_Func_RaportWEdok", isFiled};

}
