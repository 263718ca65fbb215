#include "dokument/corrections.hpp"
#include "dokument/frame/figures.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/values/wholeunits.hpp"

namespace {

constexpr byte accepted = 1, cleared = 2;

struct Return : Group {
    COLUMN(ref,        ID_ZWROTU);
    COLUMN(Text<30>,   NUMER);
    COLUMN(date,       DATA);
    COLUMN(Decimal<6>, ILOSC);
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(bool,       PODZIELNA);
    COLUMN(Decimal<6>, ILOSC_ZWRACANA);
};

class ZwrotDoDostaw final : public WINDOWMANAGER {
public:
    explicit ZwrotDoDostaw(ref position) : WINDOWMANAGER("ZwrotDoDostaw", "Zwroty do dostaw"), position(position)
    {
        Close.abandons = true;
        Deliveries.chosen = &ZwrotDoDostaw::change;
        Deliveries.emptyText = "Pozycja nie pobrała towaru z żadnej dostawy";
        layout(column(Deliveries, row(Change, Clear, stretch(), Accept, Close)));
    }
    byte answer = 0;
private:
    // The quantities are in storage units, whatever unit the delivery came in.
    byte Init() override
    {
        auto found = tryRecords<Return>(
            "select z.ID_ZWROTU, d.NUMER, d.DATA, z.ILOSC, j.SKROT as JEDNOSTKA, j.PODZIELNA, z.ILOSC_ZWRACANA from ZWROT_DO_DOSTAWY z"
            " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG=z.ID_POZ_PRZYCH join ARTYKUL a on a.ID_ARTYKULU=p.ID_ARTYKULU"
            " left join JEDNOSTKA j on j.ID_JEDNOSTKI=a.ID_JEDNOSTKI"
            " left join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO=p.ID_DOK_MAGAZYNOWEGO"
            " where z.ID_POZ_ROZCH_KOR={} order by z.ID_ZWROTU",
            position);
        returns = found;
        return found.failed ? refuse(FILEERRORMSG()) : goOn;
    }

    void change()
    {
        if (!Deliveries.empty()) Deliveries.edit(delivery.ILOSC_ZWRACANA, &ZwrotDoDostaw::store);
    }

    byte store()
    {
        const Return typed = delivery;
        if (typed.ILOSC_ZWRACANA < 0 || typed.ILOSC_ZWRACANA > typed.ILOSC)
            return refuse("Ilość zwracana nie może być ujemna ani większa niż ilość pobrana z dostawy!");
        if (!typed.PODZIELNA && !isWhole(typed.ILOSC_ZWRACANA)) return refuse("Jednostka " + CLIP(typed.JEDNOSTKA) + " jest niepodzielna!");
        if (!runOrWarn("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA={} where ID_ZWROTU={}", typed.ILOSC_ZWRACANA, typed.ID_ZWROTU))
            return notifyLevel;
        returns[std::size_t(Deliveries.selectedRow())] = typed;
        return goOn;
    }

    void accept() { endWith(accepted); }
    void clear() { endWith(cleared); }
    void endWith(byte chosen)
    {
        if (acceptTyped()) return;
        answer = chosen;
        finish(completed);
    }

    ref position;
    std::vector<Return> returns;
    Return delivery;

    MemoryList Deliveries{*this,
                          returns,
                          delivery,
                          {{"Nr dostawy", delivery.NUMER, "", 18},
                           {"Data dostawy", delivery.DATA},
                           {"Ilość", delivery.ILOSC, quantityPicture},
                           {"j.m.", delivery.JEDNOSTKA, "", 6},
                           {"Ilość zwracana", delivery.ILOSC_ZWRACANA, quantityPicture}}};
    Button Change{*this, command::change, &ZwrotDoDostaw::change};
    Button Clear{*this, "&Wyzeruj zwroty", &ZwrotDoDostaw::clear};
    Button Accept{*this, "&Zatwierdź", &ZwrotDoDostaw::accept, {.icon = "zapisz", .key = Key::F10}};
    Button Close{*this, command::close, &ZwrotDoDostaw::cancels};
};

}

byte ZWROTDODOSTAW(ref position)
{
    ZwrotDoDostaw window(position);
    window.Run();
    return window.answer;
}
