// Named lists of articles or contractors. A new one takes the rows that are marked.
#include "platform/common/dialogs/dialogs.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_lista_obiektow.hpp"

namespace {

class ListyObiektow final : public WINDOWMANAGER {
public:
    explicit ListyObiektow(int32 listKind)
        : WINDOWMANAGER("Listy_Obiektow", listKind == MarkKind::articles ? "Listy artykułów" : "Listy kontrahentów"), kind(listKind)
    {
        Lists.setFilter(
            sqlText("A.ID_LISTY in (select ID_LISTY from TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW where ID_UZYTKOWNIKA={})", GLO::ID_UZYTKOWNIKA));
        Lists.before = &ListyObiektow::allow;
        Lists.emptyText = "Brak list. \"Dodaj\" tworzy listę z zaznaczonych zapisów.";
        layout(column(Lists, Buttons));
    }
private:
    void fill(Row&) { count = one<int32>("select count(*) from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY={}", MLO.ID_LISTY); }

    byte allow(byte request)
    {
        if (request == insertRecord && ILEZAZNACZONYCH(kind) == 0) return refuse("Zaznacz najpierw zapisy, które mają tworzyć listę!");
        if (request != deleteRecord) return goOn;
        if (tryOne<bool>("select 1 from UPRAWNIENIE where ID_LISTY={}", Lists.id()) != false)
            return refuse("Nie można usunąć listy, od której zależą uprawnienia użytkowników!");
        if (tryOne<bool>("select 1 from TORVAN_LISTY_SZABLONOW_DOKSER where ID_LISTY={}", Lists.id()) != false)
            return refuse("Nie można usunąć listy, według której wystawia się dokumenty seryjne!");
        return goOn;
    }

    void edit()
    {
        byte request = GLOBALREQUEST;
        ref before = MLO.ID_LISTY;
        LISTY_OBIEKTOW_UPD(kind);
        if (GLOBALRESPONSE != completed) return;
        if (request == insertRecord) takeMarked(MLO.ID_LISTY);
        if (request != deleteRecord) return;
        runOrWarn("delete from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY={}", before);
        runOrWarn("delete from TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW where ID_LISTY={}", before);
    }

    void takeMarked(ref list)
    {
        runOrWarn("insert into TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW (ID_UZYTKOWNIKA, ID_LISTY) select ID_UZYTKOWNIKA, {} from UZYTKOWNIK"
                  " where ID_UZYTKOWNIKA in ({}, {})",
                  list, builtInAdministrator, GLO::ID_UZYTKOWNIKA);
        runOrWarn("call WU_ZapiszZaznaczoneObiekty({}, {}, {})", list, GLO::ID_UZYTKOWNIKA, kind);
    }

    int32 kind, count = 0;
    Browse Lists{*this,
                 MLO,
                 {{"Nazwa", MLO.NAZWA_LISTY}, {"Zapisów", count, "@n7"}},
                 {.sorts = {{"nazwa", {MLO.NAZWA_LISTY}}},
                  .range = {{MLO.ID_FIRMY, GLO::ID_FIRMY}, {MLO.UZYCIE, kind}},
                  .row = &ListyObiektow::fill,
                  .form = {forEverybody, &ListyObiektow::edit}}};
    ListButtons Buttons{*this, Lists};
};

}

void LISTY_OBIEKTOW(text kind, text mode, text, ref)
{
    GLOBALREQUEST = mode == "4" || mode == "14" ? selectRecord : 0;
    ListyObiektow{fromValue<int32>(toValue(kind))}.Run();
}

void LISTY_OBIEKTOW_UPD(int32 kind)
{
    editName("Listy_Obiektow_Upd", kind == MarkKind::articles ? "Lista artykułów" : "Lista kontrahentów", MLO, MLO.NAZWA_LISTY);
}
