#include "platform/common/printouts/accounting.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/openedits.hpp"
#include "platform/kadris/listed.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <utility>

namespace {
constexpr text columnTitles = "Rejestr;Typ;Numer;Data wystawienia;Data sprzedaży;Termin płatności;Forma płatności;Kontrahent;NIP;"
                              "Stawka VAT;Netto;VAT;Brutto;Waluta;Netto wal.;VAT wal.\r\n";

struct RegisterLine : Group {
    COLUMN(ref,         ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(std::string, TYP_DOKUMENTU);
    COLUMN(std::string, SYGNATURA);
    COLUMN(std::string, NUMER);
    COLUMN(date,        DATA_WYSTAWIENIA);
    COLUMN(date,        DATA_SPRZEDAZY);
    COLUMN(date,        TERMIN_PLAT);
    COLUMN(std::string, FORMA_PLATNOSCI);
    COLUMN(std::string, KONTRAHENT);
    COLUMN(std::string, NIP);
    COLUMN(std::string, KOD_VAT);
    COLUMN(decimal,     NETTO);
    COLUMN(decimal,     VAT);
    COLUMN(std::string, SYM_WAL);
    COLUMN(decimal,     NETTO_WAL);
    COLUMN(decimal,     VAT_WAL);
    COLUMN(byte,        FLAGA_STANU);
};

std::string csvOf(const RegisterLine& line)
{
    const auto words = [](text value) { return csvCell(CLIP(value), false); };
    const auto day = [](date value) { return value ? isoDate(value) : ""; };
    const auto amount = [](decimal value) { return replaced(fmt::format("{:.2f}", toPlaces(value, 2)), ".", ","); };
    return fmt::format("{};{};{};{};{};{};{};{};{};{};{};{};{};{};{};{}\r\n", line.TYP_DOKUMENTU == "s" ? "sprzedaż" : "zakup",
                       words(line.SYGNATURA), words(line.NUMER), day(line.DATA_WYSTAWIENIA), day(line.DATA_SPRZEDAZY),
                       day(line.TERMIN_PLAT), words(line.FORMA_PLATNOSCI), words(line.KONTRAHENT), words(line.NIP), words(line.KOD_VAT),
                       amount(line.NETTO), amount(line.VAT), amount(line.NETTO + line.VAT), words(line.SYM_WAL), amount(line.NETTO_WAL),
                       amount(line.VAT_WAL));
}

// The books must not get a part for the whole: one document that is hidden from the user, or whose positions somebody is changing, stops
// the export. One that a colleague merely has open goes as it was saved.
void write(text program, const std::string& condition)
{
    Server& db = database();
    const std::string chosen = " from DOKUMENT_HANDLOWY_V A where A." + std::string(Registration::isRegistered) + " and " + condition;
    const auto refuseAny = [&](const std::string& such, text why) {
        for (auto [number] : db.select<std::string>("select top 1 A.NUMER" + chosen + " and " + such))
            throw Refusal(fmt::format("Niczego nie wyeksportowano.|Dokument {} {}!", CLIP(number), why));
    };
    if (const std::string access = documentAccess("ODokHandl"); !access.empty())
        refuseAny(sqlText("A.ID_UZYTKOWNIKA is not {} and not ", GLO::ID_UZYTKOWNIKA) + "(" + access + ")",
                  "nie jest dostępny dla użytkownika");
    refuseAny("A.FLAGA_STANU=EditState::changed and exists (select 1 from BLOKADA b where b.TABELA='DOKUMENT_HANDLOWY'"
              " and b.ID=A.ID_DOKUMENTU_HANDLOWEGO and b.PROGRAM=this_program())",
              "jest właśnie poprawiany w innym oknie");

    std::string csv = "\xEF\xBB\xBF" + std::string(columnTitles);
    int documents = 0;
    ref last;
    for (
        RegisterLine& line : db.records<RegisterLine>(
            "select h.ID_DOKUMENTU_HANDLOWEGO, h.TYP_DOKUMENTU, h.SYGNATURA, h.NUMER, h.DATA_WYSTAWIENIA, h.DATA_SPRZEDAZY, h.TERMIN_PLAT,"
            " h.FORMA_PLATNOSCI, h.KONTRAHENT, k.NIP, coalesce(v.KOD_VAT, b.KOD_VAT) KOD_VAT, total(coalesce(v.NETTO, b.NETTO)) NETTO,"
            " total(coalesce(v.VAT, b.VAT)) VAT, h.SYM_WAL, total(coalesce(v.NETTO_WAL, b.NETTO_WAL)) NETTO_WAL,"
            " total(coalesce(v.VAT_WAL, b.VAT_WAL)) VAT_WAL, h.FLAGA_STANU from (select A.*"
            + chosen
            + " and A.FLAGA_STANU<>EditState::added) h"
              " left join T_DOKUMENT_HANDLOWY t on t.ID_DOKUMENTU_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO and h.FLAGA_STANU<>EditState::atRest"
              " left join KONTRAHENT k on k.ID_KONTRAHENTA=iif(h.FLAGA_STANU=EditState::atRest, h.ID_KONTRAHENTA, t.ID_KONTRAHENTA)"
              " left join INTER_DOKH_VAT v on v.ID_DOKUMENTU_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO and h.FLAGA_STANU=EditState::atRest"
              " left join VAT_PRZED_ZMIANA b on b.ID_DOKUMENTU_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO and h.FLAGA_STANU<>EditState::atRest"
              " group by h.ID_DOKUMENTU_HANDLOWEGO, coalesce(v.KOD_VAT, b.KOD_VAT)"
              " order by h.DATA_WYSTAWIENIA, h.ID_DOKUMENTU_HANDLOWEGO, coalesce(v.KOD_VAT, b.KOD_VAT)")) {
        if (line.FLAGA_STANU != EditState::atRest) takeSaved("DOKUMENT_HANDLOWY", line.ID_DOKUMENTU_HANDLOWEGO, line);
        documents += std::exchange(last, line.ID_DOKUMENTU_HANDLOWEGO) != line.ID_DOKUMENTU_HANDLOWEGO;
        csv += csvOf(line);
    }
    if (!documents) throw Refusal("Wśród wybranych dokumentów nie ma zatwierdzonych dokumentów podlegających księgowaniu!");
    const std::string path = chooseFile("Eksport do księgowości", FileChoice::Save,
                                        documentPath(fmt::format("{} {}", program, isoDate(TODAY())), "csv"), "Pliki CSV (*.csv)");
    if (path.empty()) return;
    writeFile(path, csv);
    MSG_INFORMACJA(fmt::format("Wyeksportowano dokumentów: {}.|Zapisano plik {}", documents, path));
}
}

void EKSPORTDOQUIVELA()
{
    doneOrWarned([] { write("Quivel", "A.ID_DOKUMENTU_HANDLOWEGO in (" + markedSelect(MarkKind::commercialDocuments) + ")"); });
}

void EKSPORTDOTOLVOA()
{
    doneOrWarned([] { write("Tolvo", sqlText("A.ID_FIRMY+0={} and ", GLO::ID_FIRMY) + listedCondition(DOKH)); });
}
