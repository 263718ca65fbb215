#include "host/core/windows/windows.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include <fmt/format.h>

namespace {
enum Family : byte { commercial = 1, warehouse = 2, order = 3 };  // as ASYSTENTGRUPA counts them

struct Relation {
    Family from, to;
    text name;
    text ids;  // "#" stands for the document
};
constexpr Relation relations[] = {
    {warehouse, order, "zamówienie",
     "select z.ID_ZAMOWIENIA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join POZYCJA_ZAMOWIENIA z on z.ID_POZYCJI_ZAMOWIENIA=p.ID_POZ_ZAM"
     " where p.ID_DOK_MAGAZYNOWEGO=#"},
    {warehouse, commercial, "dokument handlowy", "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO=#"},
    {warehouse, commercial, "faktura za opakowania", "select ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO=#"},
    {warehouse, warehouse, "przesunięcie", "select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO=#"},
    {warehouse, warehouse, "opakowania",
     "select ID_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO=#"
     " union select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_RO=#"},
    {warehouse, warehouse, "korekta",
     "select k.ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d join DOKUMENT_MAGAZYNOWY k on k.ID_DOK_ORYGINALNEGO=d.ID_DOK_ORYGINALNEGO"
     " where d.ID_DOK_MAGAZYNOWEGO=# and k.ID_DOK_MAGAZYNOWEGO<>#"},
    {warehouse, warehouse, "dostawa towaru",
     "select s.ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
     " join TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_ROZCH=p.ID_OST_KOREKTY"
     " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG=t.ID_POZ_DOK_PRZYCH where p.ID_DOK_MAGAZYNOWEGO=#"},
    {warehouse, warehouse, "rozchód z dostawy",
     "select s.ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
     " join TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_PRZYCH=p.ID_OST_KOREKTY"
     " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG=t.ID_POZ_DOK_ROZCH where p.ID_DOK_MAGAZYNOWEGO=#"},
    {commercial, warehouse, "dokument magazynowy",  // not those that only bear the positions of a document that moves no goods
     "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO=# and"
     " TRYBREJESTRACJI in (Registration::ordinary, Registration::deferred)"},
    {commercial, order, "zamówienie",
     "select z.ID_ZAMOWIENIA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
     " join POZYCJA_ZAMOWIENIA z on z.ID_POZYCJI_ZAMOWIENIA=coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL) where p.ID_DOK_HANDLOWEGO=#"},
    {commercial, commercial, "korekta",
     "select k.ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY d join DOKUMENT_HANDLOWY k on k.ID_DOK_ORYGINALNEGO=d.ID_DOK_ORYGINALNEGO"
     " where d.ID_DOKUMENTU_HANDLOWEGO=# and k.ID_DOKUMENTU_HANDLOWEGO<>#"},
    {commercial, commercial, "zaliczki",
     "select z.ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY d join DOKUMENT_HANDLOWY z on z.ID_FZAL_ORG=d.ID_FZAL_ORG"
     " where d.ID_DOKUMENTU_HANDLOWEGO=# and d.ID_FZAL_ORG>0 and z.ID_DOK_ORYGINALNEGO<>d.ID_DOK_ORYGINALNEGO"},
    {commercial, commercial, "faktura do paragonu",
     "select i.ID_DOK_HANDLOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
     " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO i on i.ID_POZ_OBROTOWEJ=p.ID_POZ_DOK_MAG where p.ID_DOK_HANDLOWEGO=#"},
    {commercial, commercial, "paragon",
     "select r.ID_DOK_HANDLOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
     " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r on r.ID_POZ_DOK_MAG=p.ID_POZ_OBROTOWEJ where p.ID_DOK_HANDLOWEGO=#"},
    {order, commercial, "dokument handlowy",
     "select p.ID_DOK_HANDLOWEGO from POZYCJA_ZAMOWIENIA z join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_ZAM=z.ID_POZYCJI_ZAMOWIENIA"
     " where z.ID_ZAMOWIENIA=#"},
    {order, commercial, "faktura zaliczkowa",
     "select p.ID_DOK_HANDLOWEGO from POZYCJA_ZAMOWIENIA z join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_ZAM_ZAL=z.ID_POZYCJI_ZAMOWIENIA"
     " where z.ID_ZAMOWIENIA=# and p.ID_POZ_ZAM is null"},
    {order, warehouse, "realizacja",
     "select p.ID_DOK_MAGAZYNOWEGO from POZYCJA_ZAMOWIENIA z join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_ZAM=z.ID_POZYCJI_ZAMOWIENIA"
     " where z.ID_ZAMOWIENIA=#"},
};

struct Link {
    Family family{};
    ref id;
    std::string relation, number, contractor;
    date day;
};

void addLinks(std::vector<Link>& links, const Relation& relation, ref document)
{
    const std::string ids = " in (" + replaced(relation.ids, "#", literalOf(toValue(document))) + ") order by 4, 1", name(relation.name);
    if (relation.to == warehouse) {
        for (const auto& found : records<DokumentMagazynowy>("select ID_DOK_MAGAZYNOWEGO, NUMER, KONTRAHENT, DATA, ID_MAGAZYNU, ID_TYPU,"
                                                             " ID_UZYTKOWNIKA from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO"
                                                             + ids))
            if (maySee(found)) links.push_back({warehouse, found.ID_DOK_MAGAZYNOWEGO, name, found.NUMER, found.KONTRAHENT, found.DATA});
        return;
    }
    if (relation.to == commercial) {
        for (const auto& found :
             records<DokumentHandlowy>("select ID_DOKUMENTU_HANDLOWEGO, NUMER, KONTRAHENT, DATA_WYSTAWIENIA, ID_UZYTKOWNIKA"
                                       " from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO"
                                       + ids))
            if (maySee(found))
                links.push_back({commercial, found.ID_DOKUMENTU_HANDLOWEGO, name, found.NUMER, found.KONTRAHENT, found.DATA_WYSTAWIENIA});
        return;
    }
    const std::string access = documentAccess("OZam");
    for (auto [id, number, contractor, day] :
         rows<ref, std::string, std::string, date>("select ID_ZAMOWIENIA, NUMER, KONTRAHENT, DATA from ZAMOWIENIE A where "
                                                   + (access.empty() ? "" : access + " and ") + "ID_ZAMOWIENIA" + ids))
        links.push_back({order, id, name, number, contractor, day});
}

class LinkedDocumentsWindow final : public WINDOWMANAGER {
public:
    explicit LinkedDocumentsWindow(const LinkedDocuments& asked) : WINDOWMANAGER("Dokumenty_Powiazane", asked.TYTUL)
    {
        for (const Relation& relation : relations)
            if (relation.from == asked.RODZAJ) addLinks(links, relation, numberOf(toValue(asked.ID)));
        Links.emptyText = "Brak dokumentów powiązanych";
        Links.chosen = &LinkedDocumentsWindow::view;
        layout(column(Links, row(View, stretch(), Close)));
    }
private:
    void Reset() override { View.disabled = links.empty(); }

    void view();

    std::vector<Link> links;
    Link link;
    MemoryList Links{*this,
                     links,
                     link,
                     {{"Powiązanie", link.relation, "", 22},
                      {"Numer", link.number, "", 20},
                      {"Data", link.day},
                      {"Kontrahent / magazyn", link.contractor, "", 34}}};
    Button View{*this, command::view, &LinkedDocumentsWindow::view};
    Button Close{*this, command::close, &LinkedDocumentsWindow::closes};
};

void LinkedDocumentsWindow::view()
{
    if (links.empty()) return;
    constexpr int viewing = 0;
    const auto kind = link.family == order       ? HostsDocument::order
                      : link.family == warehouse ? HostsDocument::warehouse
                                                 : HostsDocument::commercial;
    GLO::KONTEKST = fmt::format("{},{},{}", viewing, int(kind), std::int64_t(link.id));
    ::post(Event::OpenDocument, GLO::WATEKAPP);
    GLO::KONTEKST = "";
}
}

void showLinkedDocuments() { LinkedDocumentsWindow(GLO::ASYSTENTGRUPA).Run(); }
