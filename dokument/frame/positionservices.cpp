// Small services for the forms in which positions are entered.
#include "dokument/frame.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/kadris/window.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/answers.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"

namespace {

void beepNotFound() { display().beep(48, 16); }

std::string givenOr(text given, text standard)
{
    std::string clipped = CLIP(given);
    return clipped.empty() ? std::string(standard) : clipped;
}

}

bool POLA_DODATKOWE_POZ_MAG(ref id, byte mode, text table, text)
{
    return editFieldsOfRow(givenOr(table, "Pozycja_dokumentu_magazynowego"), id, mode);
}

static auto findDelivery(DocumentFamily family, text codeKind, text code)
{
    return tryRows<ref, ref>("select id_artykulu, id_pozycji from dbo.HX_FuncPodajDostaweDoRozchodu({},{},{},{})", GLO::ID_MAGAZYNU, family,
                             codeKind, CLIP(code));
}

std::optional<Chosen> ODBIERZKODEGZSERII(DocumentFamily family, text codeKind, text code)
{
    if (CLIP(code).empty()) {
        MSG_OSTRZEZENIE("Szukany " + CLIP(codeKind) + " nie może być pusty!");
        return {};
    }
    const auto found = findDelivery(family, codeKind, code);
    if (found.failed) {
        MSG_OSTRZEZENIE(FILEERRORMSG());
        return {};
    }
    if (found.empty() || std::get<0>(found[0]) == 0) {
        beepNotFound();
        MSG_OSTRZEZENIE("Nie znaleziono dostawy o podanym kodzie (" + CLIP(codeKind) + ")!");
        return {};
    }
    const auto [article, delivery] = found[0];
    if (ART.read(article) != 0) {
        beepNotFound();
        return {};
    }
    // An index names the article, whichever delivery it is issued from.
    if (contains(codeKind, "Indeks")) return Chosen{.article = article, .quantity = Quantity::inUsualUnits(1)};
    if (!same(codeKind, "Kod egzemplarzowy"))
        return Chosen{.article = article, .quantity = Quantity::inUsualUnits(1), .delivery = delivery};
    return Chosen{.article = article, .quantity = Quantity::inStorageUnits(1), .delivery = delivery, .instanceCode = CLIP(code)};
}

bool isBarcodeForIndex(DocumentFamily family, text codeKind, text code)
{
    return contains(codeKind, "Indeks") && isBarcode(GLO::ID_MAGAZYNU, code) && findDelivery(family, codeKind, code).empty();
}

// A box that is closed leaves response 2: the approval that has asked is given up.
static PricesFollowing withSalePrices(text question)
{
    const auto answer = answered(question);
    if (!answer) GLOBALRESPONSE = cancelled;
    return answer == true ? PricesFollowing::purchaseAndSale : PricesFollowing::purchase;
}

PricesFollowing USTALPRZELICZANIECEN()
{
    using enum PricesFollowing;
    GLOBALRESPONSE = completed;
    if (settingIs("s", "PrzeliczajCeny", "Tylko zakupu")) return purchase;
    if (!settingIs("s", "PrzeliczajCeny", "Zakupu i sprzedaży") && !settingIs("s", "PrzeliczajCeny", "Pytaj")) return none;
    return withSalePrices("Czy przeliczać ceny sprzedaży według istniejącej marży?");
}

PricesFollowing pricesAfterTransfer()
{
    using enum PricesFollowing;
    GLOBALRESPONSE = completed;
    PricesFollowing update = settingIs("s", "AktualizujCenyMM", "Tylko zakupu") ? purchase : none;
    if (settingIs("s", "AktualizujCenyMM", "Zakupu i sprzedaży"))
        update = withSalePrices("Czy aktualizować ceny sprzedaży w magazynie docelowym?");
    if (GLOBALRESPONSE == completed && update != none && settingIs("s", "PowrMPDoDostPierw") && settingIs("s", "ModCenDlaMMPowrot", "Nie"))
        MSG_INFORMACJA("Dla dokumentu MP powrotnego do dostawy pierwotnej ceny zakupu/sprzedaży nie zostaną zaktualizowane.");
    return update;
}

void chooseSalePrices(text call)
{
    const auto kept = tryOne<int32>(call);
    if (!kept) return MSG_OSTRZEZENIE(FILEERRORMSG());
    if (*kept > 0)
        MSG_INFORMACJA(
            "Domyślna cena sprzedaży, która jest wyliczana albo ma wyłączone \"Aktualizuj przy dostawie\", pozostanie bez zmian. Liczba pozycji: "
            + std::to_string(*kept) + ".");
}
