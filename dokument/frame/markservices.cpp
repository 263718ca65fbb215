// Marks that become positions, a list of articles, or other marks.
#include "dokument/frame.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_lista_obiektow.hpp"

namespace {

void initialiseAdditionalFields(ref commercialDocument)
{
    for (auto [document] :
         rows<ref>("select id_dok_magazynowego from dokument_magazynowy where id_dokumentu_handlowego={}", commercialDocument)) {
        Texts10 values;
        KLASYFIKATORY_INITUSE("Dokument_magazynowy", "id_dok_magazynowego", document, values, 1);
        KLASYFIKATORY_ZAPISZ("Dokument_magazynowy", "id_dok_magazynowego", document, values);
    }
}

// From "from" on: the document's marked positions as p.
std::string markedPositions(DocumentFamily source, ref document, int32 marks)
{
    return sqlText("from zaznaczone z inner join pozycja_dokumentu_magazynowego p on (z.id_sesji={} and z.uzycie={} "
                   "and z.id=p.id_poz_dok_mag) where ",
                   GLO::ID_UZYTKOWNIKA, marks)
           + sqlText(source == DocumentFamily::warehouse ? "p.id_dok_magazynowego={}" : "p.id_dok_handlowego={}", document);
}

// The articles of `positions` become a new list, which is left in MLO. False = failed, FILEERRORMSG tells why.
bool createArticleList(const std::string& positions)
{
    ref user = GLO::ID_UZYTKOWNIKA;
    const MarkSet elements(MarkKind::articles);
    return inTransaction([&] {
        ref list = one<ref>("select max(id_listy) from TORVAN_LISTA_OBIEKTOW") + 1;
        return !EXECSQL("insert into zaznaczone(uzycie,id_sesji,id) select distinct {},{},p.id_artykulu " + positions, MarkKind::articles,
                        user)
               && !EXECSQL("insert into TORVAN_LISTA_OBIEKTOW(id_listy,nazwa_listy,uzycie,id_firmy) values ({},{},{},{})", list,
                           "nazwa(" + std::to_string(list) + ")", MarkKind::articles, GLO::ID_FIRMY)
               && !EXECSQL(
                   "insert into TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW(ID_UZYTKOWNIKA, id_listy) select ID_UZYTKOWNIKA,{} from uzytkownik "
                   "where id_uzytkownika in ({},{})",
                   list, builtInAdministrator, user)
               && !EXECSQL("call WU_ZapiszZaznaczoneObiekty({},{},{})", list, user, MarkKind::articles) && !MLO.read(list);
    });
}

}

void DodajZaznaczoneArtykulyNaDokument(DocumentFamily kind, date day, ref document, ref contractor, text prices, bool returned)
{
    if (document <= 0) return;
    ref user = GLO::ID_UZYTKOWNIKA;
    ref buffer =
        tryOne<ref>("call HX_DodajNaglowekBufora({},{},{},{},{},{})", GLO::ID_FIRMY, TODAY(), CLOCK(), kind, GLO::ID_PRACOWNIKA, user)
            .value_or(ref());
    if (buffer <= 0) return MSG_OSTRZEZENIE("Błąd grupowego wprowadzenia pozycji asortymentowych!|" + FILEERRORMSG());
    if (!runOrWarn("call HX_ArtykulyNaPozycjeBufora({},{},{},{})", buffer, prices, MarkKind::articles, user)) return;

    bool added = EXECSQLWIN(call(HX_BuforNaDokument{.company = GLO::ID_FIRMY,
                                                    .warehouse = GLO::ID_MAGAZYNU,
                                                    .contractor = contractor,
                                                    .buffer = buffer,
                                                    .document = document,
                                                    .family = int32(kind),
                                                    .day = day,
                                                    .user = user,
                                                    .deleteSettled = true,
                                                    .defaultUnit = true,
                                                    .returned = returned}));
    if (added && kind == DocumentFamily::commercial) initialiseAdditionalFields(document);
    EXECSQL("delete from bufor where id_bufora={}", buffer);
    ODZNACZALLSQL(MarkKind::articles);
}

void UTWORZLISTEARTYKULOWZPOZDOK(DocumentFamily source, ref document, int32 marks)
{
    if (!confirmed("Czy utworzyć listę artykułów dla zaznaczonych pozycji?")) return;
    std::string positions = markedPositions(source, document, marks);
    if (one<int32>("select count(*) " + positions) == 0) return MSG_OSTRZEZENIE("Proszę zaznaczyć co najmniej jedną pozycję dokumentu!");
    if (!createArticleList(positions)) return MSG_OSTRZEZENIE(FILEERRORMSG());

    ref list = MLO.ID_LISTY;
    GLOBALREQUEST = 2;
    LISTY_OBIEKTOW_UPD(MarkKind::articles);
    if (GLOBALRESPONSE != 1) runOrWarn("delete TORVAN_LISTA_OBIEKTOW where id_listy={}", list);
}

void ZaznaczDokumentyOryginalu(int32 marks, WarehouseOrCommercial which, ref document)
{
    ODZNACZALLSQL(marks);
    if (which == WarehouseOrCommercial::commercial)
        runOrWarn("insert into zaznaczone (uzycie,id_sesji,id) select {},{},id_dokumentu_handlowego from ("
                  "select id_dokumentu_handlowego from dokument_handlowy where id_dok_oryginalnego={} union "
                  "select id_dokumentu_handlowego from dokument_magazynowy where id_dokumentu_handlowego is not null and "
                  "id_dok_oryginalnego in (select id_dok_oryginalnego from dokument_magazynowy where id_dokumentu_handlowego={}))",
                  marks, GLO::ID_UZYTKOWNIKA, document, document);
    else
        runOrWarn("insert into zaznaczone (uzycie,id_sesji,id) select distinct {},{},id_dok_magazynowego from dokument_magazynowy "
                  "where id_dok_oryginalnego={}",
                  marks, GLO::ID_UZYTKOWNIKA, document);
}
