// Carries one order onto the document being edited. The order comes locked, from the order list or from a picker.
// Its positions to take are marked; each step answers false when the realization ends there.
#include "dokument/order_list/realization/steps.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/zamowienie.hpp"

namespace {

using namespace realization;

constexpr byte newDocument = 1, changedDocument = 2;

bool isRetail(ref contractor)
{
    if (GLO::ID_KONTR_SPRZEDAZY == 0)
        GLO::ID_KONTR_SPRZEDAZY =
            one<ref>("select id_kontrahenta from kontrahent where id_firmy={} and nazwa='Sprzedaż detaliczna'", GLO::ID_FIRMY);
    return contractor != 0 && contractor == GLO::ID_KONTR_SPRZEDAZY;
}

struct Realizing {
    DocumentToFill document;
    date day;
    ref contractor;
    RealizedAs direction;
    RealizationMode mode;
    const OrderToRealize& listed;
    bool takesAll = mode == RealizationMode::allOpen, quiet = mode == RealizationMode::chosenWithoutSlots;
    RealizedOrder realized = {.order = listed.id, .onto = document};
    const ref& order = realized.order;
    ref user = GLO::ID_UZYTKOWNIKA;

    bool run()
    {
        if (settingIs("s", "RealZamSpDet", "Nie") && isRetail(contractor)) {
            MSG_OSTRZEZENIE("Nie można realizować zamówień na kontrahenta \"Sprzedaż detaliczna\"!");
            return release();
        }
        if (listed) return prepareListedOrder() && (!warehouse() || addPositions());
        return pickOrder() && advancesFitCurrency() && choosePositions() && (!warehouse() || addPositions());
    }

    bool warehouse() const { return document.kind == WarehouseOrCommercial::warehouse; }
    std::string ofDocument(text warehouseColumn, text commercialColumn) const
    {
        return one<std::string>(
            warehouse() ? "select " + std::string(warehouseColumn) + " from dokument_magazynowy where id_dok_magazynowego={}"
                        : "select " + std::string(commercialColumn) + " from dokument_handlowy where id_dokumentu_handlowego={}",
            document.id);
    }

    // --- Giving up
    bool release() const
    {
        releaseOrder(order);
        return false;
    }
    bool failed() const
    {
        MSG_OSTRZEZENIE(preparationFailed);
        return release();
    }

    // --- Checks of both roads
    bool slotAllows(char action, byte event) const
    {
        std::string slot = std::string(warehouse() ? "XGMO" : "XGHO") + action + "RLZ1";
        SLOTY_USTAWZMIENNA(slot, "$RodzajZdarzenia", "tinyint", std::to_string(event));
        SLOTY_USTAWZMIENNA(slot, "$RozchodPrzychod", "tinyint", std::to_string(byte(direction)));
        SLOTY_USTAWZMIENNA(slot, "$RealizacjaFVzal", "tinyint", std::to_string(int(takesAll)));
        SLOTY_USTAWZMIENNA(slot, "$IdKontrahenta", "numeric", std::to_string(contractor));
        bool allowed = SLOTY_RUN(slot, order, MarkKind::positionsToRealize, document.id);
        SLOTY_KASUJZMIENNEGNIAZDA(slot);
        return allowed;
    }
    bool slotsAllow(byte event) const
    {
        if (quiet || (event != newDocument && event != changedDocument)) return true;
        return slotAllows(event == newDocument ? 'D' : 'P', event) && slotAllows('A', event);
    }
    bool orderAllows() const
    {
        if (!takesAll && !anyDeliveryWillDo(order)) return release();
        const auto allowed = realization::advanceInvoicesAllow(order, document);
        return allowed ? *allowed || release() : failed();
    }

    // `condition` is on the position p and its article a.
    bool mark(const std::string& condition) const
    {
        return runOrWarn("insert into zaznaczone (uzycie,id,id2,id_sesji) select {},p.id_pozycji_zamowienia,p.id_pozycji_zamowienia,{} "
                         "from pozycja_zamowienia p inner join artykul a on (a.id_artykulu=p.id_artykulu) where p.id_zamowienia={} and "
                             + condition,
                         MarkKind::positionsToRealize, user, order);
    }
    bool markAllOpen() const
    {
        ODZNACZALLSQL(MarkKind::positionsToRealize);
        return mark("p.ZAMOWIONO-p.ZREALIZOWANO>0 and a.zablokowany=0");
    }

    // --- Started from the order list: all that can be is taken, without a window
    bool prepareListedOrder()
    {
        if (!slotsAllow(newDocument)) return release();
        offerPresentVat(order);
        const auto remarks = remarksToCopy(order);
        if (!remarks) return release();
        realized.remarks = *remarks;
        if (!orderAllows()) return false;
        if (takesAll) return markAllOpen() ? direction != RealizedAs::issue || enoughInStock(false) : release();
        bool prepared = runOrWarn("call WU_AutoRezerwacja({},{},3,{})", order, POBIERZPARAMKONF("s", "FIFO_LIFO"), user);
        bool services = warehouse()
                        && one<bool>("select 1 from typ_dokumentu_magazynowego where id_typu={} and sygnatura={}", listed.type,
                                     direction == RealizedAs::issue ? "SU" : "ZU");
        std::string ofKind = !warehouse() ? "" : services ? " and substring(a.rodzaj,1,1)='U'" : " and substring(a.rodzaj,1,1)<>'U'";
        if (!prepared || !mark("p.DO_REALIZACJI>0" + ofKind)) return release();
        return direction != RealizedAs::issue || enoughInStock(services);
    }
    bool enoughInStock(bool services)
    {
        int32 marked = ILEZAZNACZONYCH(MarkKind::positionsToRealize);
        if (marked > 0) {
            std::string shortage = shortageOf(marked, services);
            realized.showsRest = !shortage.empty() && confirmed(shortage + "|Czy pokazać niezrealizowane pozycje?");
            return true;
        }
        MSG_OSTRZEZENIE(services ? "Na dokument SU można realizować tylko zamówienia zawierające usługi!"
                                 : "Nie można zrealizować zamówienia ponieważ brakuje towaru na magazynie!");
        return release();
    }
    std::string shortageOf(int32 marked, bool services) const
    {
        auto open = [this](const std::string& condition) {
            return one<int32>("select count(*) from pozycja_zamowienia_v where id_zamowienia={} and ZAMOWIONO-ZREALIZOWANO>0" + condition,
                              order);
        };
        std::string ofKind = !warehouse() ? "" : services ? " and RODZAJ_ARTYKULU='U'" : " and RODZAJ_ARTYKULU<>'U'";
        if (open(ofKind) != marked || open(" and zablokowany>0") > 0)
            return services
                       ? "Nie wszystkie pozycje zamówienia zostaną zrealizowane!|Pominięte całkowicie zostaną pozycje zablokowane do obrotu."
                       : "Nie wszystkie pozycje zamówienia zostaną zrealizowane!|"
                         "Pominięte całkowicie zostaną pozycje zablokowane do obrotu lub dla których brakuje towaru na magazynie.";
        if (!services && open(" and DO_REZERWACJI>DO_REALIZACJI and DO_REALIZACJI>0 and ilosc_dostepna=0" + ofKind) > 0)
            return "UWAGA!|Niektóre pozycje zamówienia zostaną zrealizowane częściowo z powodu braku towaru na stanie magazynu!";
        return "";
    }

    // --- Started from the document: the user picks the order, then its positions
    bool pickOrder()
    {
        realized = Zamowienie_Select(direction, mode, document, contractor);
        if (!realized) return false;
        offerPresentVat(order);
        return orderAllows() && (slotsAllow(byte(numberOf(ofDocument("flaga_stanu", "flaga_stanu")))) || release());
    }
    bool advancesFitCurrency() const
    {
        if (warehouse() || DOKH.DOK_WAL != 1) return true;
        if (tryOne<int32>("select count(*) from inter_fin_rozrach i inner join dokument_finansowy df on (df.id_dokumentu_finansowego = "
                          "i.id_dokumentu_finansowego) where i.id_zamowienia={} and df.sym_wal<>{}",
                          order, DOKH.SYM_WAL)
            == 0)
            return true;
        MSG_OSTRZEZENIE("Na fakturę walutową nie można zrealizować zamówienia z podczepionymi zaliczkami w innej walucie niż waluta "
                        "faktury!");
        return release();
    }
    // How the order is to be counted anew, for WU_ZmienNettoBruttoZamowienia; 0 = it agrees with the document. Nothing = given up.
    std::optional<int> newCalculation() const
    {
        std::string own = CLIP(ZAM.OBLICZANIE_WG_CEN);
        if (own == CLIP(ofDocument("BRUTTO_NETTO", "OBLICZANIE_WG_CEN"))) return 0;
        bool toNet = own == "Brutto";
        if (confirmed("Sposób obliczania cen na zamówieniu (" + own
                      + ") jest inny niż na dokumencie! Kontynuować realizację "
                        "i przeliczyć zamówienie od "
                      + (toNet ? "netto" : "brutto") + " ?"))
            return toNet ? 1 : 2;
        return std::nullopt;
    }
    bool choosePositions() const
    {
        if (takesAll) return markAllOpen() || release();
        if (ZAM.read(order) != 0) return failed();
        const std::optional<int> calculation = newCalculation();
        if (!calculation) return release();
        GLOBALREQUEST = 2;
        return (WYBOR_POZ_ZAM_DO_REALIZACJI(ChoiceOfPositions::toRealize, document) != 0
                && (*calculation == 0 || runOrWarn("call WU_ZmienNettoBruttoZamowienia({},{},{})", order, user, *calculation)))
               || release();
    }

    bool addPositions()
    {
        byte code = 0;
        Text<255> leftOut;
        BoundVariable result{"RetCode", code}, words{"info_msg", leftOut};
        if (!runOrWarn("&RetCode = call WU_DodajPozycjeZamowieniaNaDok({},{},{},{},{},{},&info_msg[OUT])", order, document.id, day,
                       direction, document.kind, user))
            return release();
        if (leftOut.blank()) return true;
        MSG_OSTRZEZENIE(leftOut);
        realized.showsRest = true;
        return true;
    }
};

}

RealizedOrder REALIZACJAZAMOWIEN(ref document, date day, WarehouseOrCommercial kind, ref contractor, RealizedAs direction,
                                 RealizationMode mode, const OrderToRealize& listed)
{
    auto positions = std::make_shared<const MarkSet>(MarkKind::positionsToRealize);
    Realizing realizing{{document, kind}, day, contractor, direction, mode, listed};
    if (!realizing.run()) return {};
    if (kind == WarehouseOrCommercial::commercial) realizing.realized.positions = std::move(positions);
    return realizing.realized;
}

bool addRealizedPositions(RealizedOrder& realized)
{
    Text<500> leftOut;
    const BoundVariable words{"info_msg", leftOut};
    if (!runOrWarn(call(QZ_RealizacjaZamowien{.document = DOKH.ID_DOKUMENTU_HANDLOWEGO,
                                              .order = realized.order,
                                              .side = DOKH.TYP_DOKUMENTU,
                                              .day = DOKH.DATA_WYSTAWIENIA,
                                              .contractor = DOKH.ID_KONTRAHENTA,
                                              .basis = DOKH.OBLICZANIE_WG_CEN,
                                              .company = GLO::ID_FIRMY,
                                              .warehouse = GLO::ID_MAGAZYNU,
                                              .user = GLO::ID_UZYTKOWNIKA}))) {
        releaseOrder(realized.order);
        realized = {};
        return false;
    }
    realized.positions.reset();
    if (leftOut.blank()) return true;
    MSG_OSTRZEZENIE(leftOut);
    realized.showsRest = true;
    return true;
}
