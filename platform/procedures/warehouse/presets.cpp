#include "platform/procedures/warehouse/presets.hpp"
#include "platform/procedures/common/rows.hpp"

namespace warehouse::presets {
namespace {
constexpr text positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

decimal massOf(const Declaration& given, decimal quantity)
{
    return given.weightUnit.blank() ? 0 : netMassInKilograms(given.weight, given.weightUnit, quantity);
}

void declare(Server& db, ref position, const Declaration& given, decimal quantity)
{
    updateRow(db, positions, position,
              {{"I_PODLEGA_DEKLARACJI", true},
               {"I_KOD_KRAJU_POCH", given.I_KOD_KRAJU_POCH},
               {"I_KOD_KRAJU_PRZEZ_WYS", given.I_KOD_KRAJU_PRZEZ_WYS},
               {"I_KOD_DOSTAWY", given.I_KOD_DOSTAWY},
               {"I_KOD_TRANSPORTU", given.I_KOD_TRANSPORTU},
               {"I_KOD_TRANSAKCJI", given.I_KOD_TRANSAKCJI},
               {"I_MASA_NETTO", massOf(given, quantity)}});
}

void explainExcise(Server& db, ref position, const Document& d)
{
    constexpr int ofWarehousePositions = 14;
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS = coalesce((select OPIS from OPIS_DOK_POZ_FIN where RODZAJ = {}"
               " and ID_TYPU in (0, {}) and DOMYSLNY = 1 order by ID_TYPU desc, ID_OPISU desc limit 1), '')"
               " where ID_POZ_DOK_MAG = {} and OPIS = ''",
               ofWarehousePositions, d.ID_TYPU, position);
}

void takeFromDelivery(Server& db, ref position, const Document& d, const NewPosition& p)
{
    const std::string columns = columnsOfDelivery(db, d.ID_FIRMY);
    if (columns.empty()) return;
    copyColumns(db, std::string(positions), "ID_POZ_DOK_MAG", p.delivery, position, columns);
    if (!CLIP(p.description).empty()) updateRow(db, positions, position, {{"OPIS", Text<500>(p.description)}});
    if (!CLIP(p.series).empty()) updateRow(db, positions, position, {{"NR_SERII", p.series}, {"DATA_WAZNOSCI", p.expiry}});
}

void proposeSalePrices(Server& db, ref position, const NewPosition& p)
{
    const auto priceOf = [&](text function) {
        return db.select<decimal, decimal>("select * from dbo." + std::string(function) + "({}, {})", p.article, p.factor).at(0);
    };
    const auto [net, gross] = priceOf("HX_Func_PobierzCeneDomSprz");
    const auto [wasteNet, wasteGross] = priceOf("HX_Func_PobierzCeneKGO");
    updateRow(db, positions, position, {{"CN_SPRZ_PZ", net}, {"CB_SPRZ_PZ", gross}, {"CENA_N_KGO", wasteNet}, {"CENA_B_KGO", wasteGross}});
}
}

Declaration declarationOf(Server& db, ref article, ref contractor)
{
    return readOne<Declaration>(db, "from ARTYKUL a left join KONTRAHENT k on k.ID_KONTRAHENTA = {} where a.ID_ARTYKULU = {}", contractor,
                                article)
        .value_or(Declaration{});
}

decimal netMassInKilograms(decimal weight, text weightUnit, decimal storageQuantity)
{
    const decimal kilograms = same(weightUnit, "g")     ? weight / 1000
                              : same(weightUnit, "dkg") ? weight / 100
                              : same(weightUnit, "t")   ? weight * 1000
                                                        : weight;
    return toPlaces(toPlaces(kilograms, 3) * storageQuantity, 3);
}

// The setting has a digit each for the description, the serial number with its date, and the additional fields.
std::string columnsOfDelivery(Server& db, ref company)
{
    const std::string wanted = companySetting(db, company, "PrzenosZDostawy");
    const std::string named[] = {"OPIS", "NR_SERII, DATA_WAZNOSCI", additionalFieldColumns};
    std::string columns;
    for (std::size_t digit = 0; digit < std::min(wanted.size(), std::size(named)); ++digit)
        if (wanted[digit] == '1') columns += (columns.empty() ? "" : ", ") + named[digit];
    return columns;
}

// Its documents, to stand after "in".
static const std::string underUnionInvoice =
    "(select d.ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = d.ID_DOKUMENTU_HANDLOWEGO"
    " join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU = h.ID_TYPU and t.SYGNATURA in ('FUE', 'FZUE') where d.ID_DOK_MAGAZYNOWEGO = {})";

void declareUnderInvoice(Server& db, ref document)
{
    for (const auto& [position, article, contractor, quantity] : db.select<ref, ref, ref, decimal>(
             "select p.ID_POZ_DOK_MAG, p.ID_ARTYKULU, d.ID_KONTRAHENTA, p.ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
             " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where p.I_PODLEGA_DEKLARACJI = 0"
             " and p.ID_DOK_MAGAZYNOWEGO in "
                 + underUnionInvoice,
             document)) {
        const Declaration given = declarationOf(db, article, contractor);
        for (const auto& [column, code] :
             std::initializer_list<std::pair<std::string, text>>{{"I_KOD_CN", given.I_KOD_CN},
                                                                 {"I_KOD_KRAJU_POCH", given.I_KOD_KRAJU_POCH},
                                                                 {"I_KOD_KRAJU_PRZEZ_WYS", given.I_KOD_KRAJU_PRZEZ_WYS},
                                                                 {"I_KOD_DOSTAWY", given.I_KOD_DOSTAWY},
                                                                 {"I_KOD_TRANSPORTU", given.I_KOD_TRANSPORTU},
                                                                 {"I_KOD_TRANSAKCJI", given.I_KOD_TRANSAKCJI}})
            db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + column + " = {} where ID_POZ_DOK_MAG = {} and " + column + " = ''",
                       code, position);
        updateRow(db, positions, position, {{"I_PODLEGA_DEKLARACJI", true}});
        if (const decimal mass = massOf(given, quantity); mass > 0) updateRow(db, positions, position, {{"I_MASA_NETTO", mass}});
    }
}

void declareNoLonger(Server& db, ref document)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set I_PODLEGA_DEKLARACJI = 0 where ID_DOK_MAGAZYNOWEGO in " + underUnionInvoice,
               document);
}

void describe(Server& db, ref position, const Entry& e, const Document& d, const NewPosition& p)
{
    const bool issue = CLIP(p.direction).empty() ? d.ROZCHOD == 1 : same(p.direction, "R");
    if (issue && p.delivery) takeFromDelivery(db, position, d, p);
    if (e.declared || e.excise) {
        const Declaration given = declarationOf(db, p.article, d.ID_KONTRAHENTA);
        updateRow(db, positions, position, {{"I_KOD_CN", given.I_KOD_CN}});
        if (e.declared) declare(db, position, given, p.quantity);
    }
    if (e.excise) explainExcise(db, position, d);
    if (!issue && d.RODZAJ_DOKUMENTU == "PZ") proposeSalePrices(db, position, p);
}
}
