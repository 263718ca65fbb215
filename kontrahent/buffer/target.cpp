#include "kontrahent/buffer/target.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace goods_buffer {
namespace {
using Kind = Target::Kind;

// `procedure` takes the line, the target and the user.
bool forEachLine(text procedure, const Target& target, ref buffer, const TransferOptions& options, const ProgressTexts& progress)
{
    return EXECSQLWIN(fmt::format("call {}(#1#,", procedure) + sqlText("{},{})", target.id, GLO::ID_UZYTKOWNIKA), progress.title,
                      "Artykuł #2#",
                      sqlText("select p.id_pozycji,rtrim(a.nazwa)+' ('+rtrim(a.indeks_katalogowy)+') ' from bufor_pozycja p"
                              " inner join artykul a on (a.id_artykulu=p.id_artykulu and (a.zablokowany=0 or {}=0))"
                              " where p.id_bufora={} and p.do_rozliczenia>0 and p.id_pozycji in (",
                              options.skipBlocked, buffer)
                          + markedSelect(MarkKind::bufferLines) + ") order by p.id_pozycji",
                      progress.action);
}

Outcome outcomeOf(const std::string& lastCall) { return {true, runSql(lastCall) ? "" : FILEERRORMSG()}; }

Outcome ontoOrder(const Target& order, ref buffer, const TransferOptions& options, const ProgressTexts& ontoAnOrder)
{
    if (!runOrWarn("call WU_BuforNaZamowienie_Start({},{})", buffer, GLO::ID_UZYTKOWNIKA)) return {};
    forEachLine("WU_BuforNaZamowienie_Pozycja", order, buffer, options, ontoAnOrder);
    return outcomeOf(sqlText("call WU_BuforNaZamowienie_Koniec({},{},{})", buffer, GLO::ID_UZYTKOWNIKA, options.deleteSettled));
}
}

Target Target::read(byte kindNumber, ref id, ref warehouse)
{
    constexpr byte lastOrderKind = 5;  // 4 and 5 are read like an order, and take nothing
    Target t{Kind(kindNumber), id, warehouse};
    auto take = [&](text sql) {
        for (auto [contractor, day, mode, signature, incoming] : rows<ref, date, std::string, std::string, bool>(sql, id))
            t = {t.kind, id, warehouse, contractor, day, same(mode, "Brutto"), signature, incoming ? Side::in : Side::out};
    };
    if (t.kind == Kind::commercial)
        take(
            "select ID_KONTRAHENTA, DATA_SPRZEDAZY, OBLICZANIE_WG_CEN, '', TYP_DOKUMENTU='z' from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}");
    else if (t.kind == Kind::stocktaking || t.kind == Kind::warehouse)
        take("select d.ID_KONTRAHENTA, d.DATA, '', t.SYGNATURA, d.PRZYCHOD from DOKUMENT_MAGAZYNOWY d"
             " join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU=d.ID_TYPU where d.ID_DOK_MAGAZYNOWEGO={}");
    else if (kindNumber <= lastOrderKind)
        take("select ID_KONTRAHENTA, DATA, OBLICZANIE_WG_CEN, '', TYP<>1 from ZAMOWIENIE where ID_ZAMOWIENIA={}");
    if (t.kind == Kind::stocktaking) t.side = Side::in, t.contractor = 0;
    if (t.kind == Kind::production) t.side = Side::out;
    return t;
}

Outcome transfer(const Target& target, ref buffer, const TransferOptions& options, const ProgressTexts& ontoAnOrder)
{
    constexpr int32 warehouseFamily = 1, commercialFamily = 4;
    const ref user = GLO::ID_UZYTKOWNIKA;
    if (target.isDocument())
        return outcomeOf(call(HX_BuforNaDokument{.company = GLO::ID_FIRMY,
                                                 .warehouse = target.warehouse,
                                                 .contractor = target.contractor,
                                                 .buffer = buffer,
                                                 .document = target.id,
                                                 .family = target.kind == Kind::warehouse ? warehouseFamily : commercialFamily,
                                                 .day = target.day,
                                                 .user = user,
                                                 .deleteSettled = options.deleteSettled == 1,
                                                 .ownPrices = options.ownPrices == 1,
                                                 .defaultUnit = options.defaultUnit == 1,
                                                 .skipBlocked = options.skipBlocked == 1}));
    if (target.kind == Kind::stocktaking)
        return outcomeOf(call(HX_BuforNaRemanent{.company = GLO::ID_FIRMY,
                                                 .warehouse = target.warehouse,
                                                 .buffer = buffer,
                                                 .document = target.id,
                                                 .signature = target.signature,
                                                 .day = target.day,
                                                 .user = user,
                                                 .deleteSettled = options.deleteSettled == 1}));
    if (target.kind == Kind::production)
        return outcomeOf(sqlText("call HX_BuforNaZlecenieProdukcyjne({},{},{},{},{},{},{})", GLO::ID_FIRMY, target.warehouse, buffer,
                                 target.id, user, options.deleteSettled, options.skipBlocked));
    return target.kind == Kind::order ? ontoOrder(target, buffer, options, ontoAnOrder) : Outcome();
}

bool verify(const Target& target, ref buffer, const TransferOptions& options)
{
    const ref user = GLO::ID_UZYTKOWNIKA;
    std::string end;
    if (target.kind == Kind::warehouse) {
        if (!runOrWarn("call HX_BuforNaDokumentWeryfikacja_Start({},{},{})", buffer, target.id, user)
            || !forEachLine("HX_WeryfikacjaBuforNaDokument_Pozycja", target, buffer, options,
                            {"Weryfikacja pozycji bufora kolektora z dokumentem ...", "weryfikację pozycji bufora z dokumentem"}))
            return false;
        end = sqlText("call HX_BuforNaDokumentWeryfikacja_Koniec({},{},{},{})", target.id, buffer, user, options.deleteSettled);
    } else if (target.kind == Kind::order) {
        if (!runOrWarn("call WU_BuforNaZamowienieWeryfikacja_Start({},{},{})", buffer, target.id, user)
            || !forEachLine("WU_WeryfikacjaBuforNaZamowienie_Pozycja", target, buffer, options,
                            {"Weryfikacja pozycji bufora kolektora z zamówieniem ...", "weryfikację pozycji bufora z zamowieniem"}))
            return false;
        end = sqlText("call WU_BuforNaZamowienieWeryfikacja_Koniec({},{},{})", buffer, user, options.deleteSettled);
    } else return false;
    if (!runSql(end)) MSG_INFORMACJA(FILEERRORMSG());
    return true;
}

}
