// Closed cartons: what they hold, whether the warehouse has it, and their way into a transmission.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"

namespace {
using namespace collector;

struct Goods : Group {
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(ref,      user);
    COLUMN(Text<20>, carton);
    COLUMN(Text<50>, article);  // as the sender names it
    COLUMN(decimal,  quantity);
    COLUMN(bool,     replacing, "optional");  // the first row of a carton in its file: what it held before goes
};

struct Named {
    ref article;
    decimal storageUnits = 1;  // in one of what the sender counts: of a pack's barcode, those of the pack
};
Named articleNamed(Server& db, const Goods& a)
{
    if (a.article.blank()) return {};
    for (const auto& [article, unit] : db.select<ref, ref>(
             "select ID_ARTYKULU, ID_JEDNOSTKI from KOD_KRESKOWY where ID_MAGAZYNU = {} and KOD_KRESKOWY = {}", a.warehouse, a.article))
        return {article, prices::presentUnit(db, article, unit, {}, a.company).factor};
    for (std::string column : {"KOD_KRESKOWY", "INDEKS_KATALOGOWY", "INDEKS_HANDLOWY", "NAZWA"})
        if (const auto found = db.value<ref>("select top 1 ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and " + column + " = {}",
                                             a.warehouse, a.article))
            return {found};
    return {};
}

ref cartonFor(Server& db, const Goods& a)
{
    for (auto [id, warehouse] : db.select<ref, ref>(
             "select ID_KARTONU, ID_MAGAZYNU from TORVAN_KARTON where ID_FIRMY = {} and KOD_KRESKOWY = {}", a.company, a.carton)) {
        if (warehouse != a.warehouse) throw Refusal("Karton " + CLIP(a.carton) + " znajduje się w innym magazynie!");
        if (!a.replacing) return id;
        db.execute("delete from TORVAN_KARTON_TOWAR where ID_KARTONU = {}", id);
        db.execute("update TORVAN_KARTON set DATA_IMPORTU = getdate(), ID_UZYTKOWNIKA_I = {} where ID_KARTONU = {}", a.user, id);
        return id;
    }
    db.execute(
        "insert into TORVAN_KARTON (ID_FIRMY, ID_MAGAZYNU, KOD_KRESKOWY, DATA_IMPORTU, ID_UZYTKOWNIKA_I) values ({}, {}, {}, getdate(), {})",
        a.company, a.warehouse, CLIP(a.carton), a.user);
    return db.lastId();
}

// Answers the carton. A text that names no article stands in the column of the index.
Rows addGoods(Server& db, const Goods& a)
{
    if (a.carton.blank() || a.quantity <= 0) throw Refusal("Towar w kartonie musi mieć kod kartonu i ilość większą od zera!");
    const ref carton = cartonFor(db, a);
    const auto [article, storageUnits] = articleNamed(db, a);
    const decimal quantity = toPlaces(a.quantity * storageUnits, 4);
    const std::string same =
        article ? sqlText("+ID_ARTYKULU = {}", article) : sqlText("ID_ARTYKULU is null and INDEKS_KATALOGOWY = {}", a.article);
    if (db.execute("update TORVAN_KARTON_TOWAR set ILOSC = ILOSC + {} where ID_KARTONU = {} and " + same, quantity, carton))
        return Rows::of(carton);
    if (!article)
        insertRow(db, "TORVAN_KARTON_TOWAR", {{"ID_KARTONU", carton}, {"INDEKS_KATALOGOWY", CLIP(a.article)}, {"ILOSC", quantity}});
    else
        db.execute("insert into TORVAN_KARTON_TOWAR (ID_KARTONU, ID_ARTYKULU, KOD_KRESKOWY, INDEKS_KATALOGOWY, NAZWA_ARTYKULU, ILOSC)"
                   " select {}, ID_ARTYKULU, KOD_KRESKOWY, INDEKS_KATALOGOWY, NAZWA_CALA, {} from ARTYKUL where ID_ARTYKULU = {}",
                   carton, quantity, article);
    return Rows::of(carton);
}

struct OfCarton : Group {
    COLUMN(ref, carton);  // none: the marked ones
    COLUMN(ref, user, "optional");
};

std::string chosen(ref carton, ref user) { return carton ? sqlText("({})", carton) : marked(MarkKind::cartons, user); }

// Named so that whoever reads the file finds the same article, and the same quantity: the barcode of a pack would count packs.
Rows goodsOf(Server& db, const OfCarton& a)
{
    return db.query("select c.KOD_KRESKOWY, coalesce(nullif(t.INDEKS_KATALOGOWY, ''), nullif(" + articles::codeOfOne
                        + ", ''), a.NAZWA, t.NAZWA_ARTYKULU), t.ILOSC from TORVAN_KARTON c"
                          " join TORVAN_KARTON_TOWAR t on t.ID_KARTONU = c.ID_KARTONU left join ARTYKUL a on a.ID_ARTYKULU = t.ID_ARTYKULU"
                          " where c.ID_KARTONU = {} order by 2",
                    a.carton);
}

Rows sum(Server& db, const OfCarton& a)
{
    const std::string cartons = " where ID_KARTONU in " + chosen(a.carton, a.user);
    return db.run("select (select count(*) from TORVAN_KARTON" + cartons + "), round(total(ILOSC), 4) from TORVAN_KARTON_TOWAR" + cartons);
}

struct Loading : Group {
    COLUMN(ref,       carton);
    COLUMN(ref,       company);
    COLUMN(ref,       user);
    COLUMN(date,      day);
    COLUMN(timeOfDay, time);
    COLUMN(int32,     targetKind);
};

// A marked line for each article, in its storage unit. Answers the transmission, 0 when there is nothing to send.
Rows load(Server& db, const Loading& a)
{
    const std::string goods = "from TORVAN_KARTON_TOWAR t join ARTYKUL a on a.ID_ARTYKULU = t.ID_ARTYKULU"
                              " left join JEDNOSTKA j on j.ID_JEDNOSTKI = a.ID_JEDNOSTKI where t.ID_KARTONU in "
                              + chosen(a.carton, a.user);
    if (!anyRow(db, goods)) return Rows::of(0);
    const ref buffer = addTransmission(db, a.company, a.day, a.time, 0, a.user, "kartony");
    db.execute(
        "insert into BUFOR_POZYCJA (ID_BUFORA, ID_ARTYKULU, NAZWA_ARTYKULU, PLU, KOD_KRESKOWY, INDEKS_KATALOGOWY, RODZAJ_ARTYKULU, JEDNOSTKA,"
        " ILOSC, DO_ROZLICZENIA, POZ_OK) select {}, a.ID_ARTYKULU, a.NAZWA, a.PLU, a.KOD_KRESKOWY, a.INDEKS_KATALOGOWY, left(a.RODZAJ, 1), j.SKROT,"
        " round(total(t.ILOSC), 4), round(total(t.ILOSC), 4), 1 "
            + goods + " group by a.ID_ARTYKULU order by min(t.ID_ZAPISU)",
        buffer);
    chooseLines(db, buffer, a.user);
    return Rows::of(buffer);
}

// 0 ready, 1 goods short, 2 a row without an article.
int statusOf(Server& db, ref carton)
{
    return db.value<int>(
        "select max(case when ID is null then 2 else WANTED > FREE + 0.0000005 end) from (select a.ID_ARTYKULU as ID,"
        " total(t.ILOSC) as WANTED, case a.RODZAJ when 'Usługa' then 1e15 else a.STAN - a.ILOSC_EDYTOWANA - a.ZAREZERWOWANO end as FREE"
        " from TORVAN_KARTON_TOWAR t left join ARTYKUL a on a.ID_ARTYKULU = t.ID_ARTYKULU where t.ID_KARTONU = {} group by 1)",
        carton);
}

const Procedure registered[] = {{"WU_Karton_ZapiszTowar", addGoods},
                                {"WU_Karton_PobierzTowar", goodsOf},
                                {"WU_Karton_SumaTowarow", sum},
                                {"WU_Karton_ZaladujBufor", load}};
const ScalarFunction status{"WU_Karton_Func_PobierzStatus", statusOf};
}
