// What the windows of an article's history share.
#pragma once
#include "platform/runtime/controls.hpp"
#include "platform/tables/globals.hpp"

namespace history {

inline constexpr auto positionRegister = "Pozycja_dokumentu_magazynowego";
inline constexpr auto moneyPicture = "@n-14_`2", withheld = "*****";
inline const char* quantityPicture() { return same(GLO::ILOSCARTBEZPRZECINKA, "Tak") ? "@n-14_" : "@n-14_`4"; }

// A result that is only shown.
inline Setup figure(const char* picture, const char* tip = "")
{
    return {.picture = picture, .readOnly = true, .skipped = true, .tip = tip};
}
inline Setup quantityFigure(const char* tip = "") { return figure("@n-18_`4", tip); }
inline Setup moneyFigure(const char* tip = "") { return figure(moneyPicture, tip); }
inline decimal ratio(decimal dividend, decimal divisor) { return divisor == 0 ? 0 : dividend / divisor; }

struct Criteria : Group {
    static constexpr std::size_t types = 5;
    COLUMN(Text<30>, NUMER);
    COLUMN(byte,     RODZAJ);      // 1 receipts, 2 issues
    COLUMN(byte,     DOKUMENTY);   // 1 = only of the types in SYG
    COLUMN(byte,     KONTRAHENT);  // 1 = only of IDKONTRAHENTA
    COLUMN(ref,      IDKONTRAHENTA);
    COLUMN(byte,     DOK_FAKTUROWANE);
    COLUMN(Text<50>, NR_SERII);
    COLUMN(date,     DATA_WAZNOSCI);
    COLUMN(Text<49>, OPIS);
    COLUMN(Text<49>, KOD_EGZEMPLARZOWY);
    COLUMN(Texts10,  TAB_USE_POZ);
    COLUMN(Texts10,  TAB_OPER_POZ);
    std::array<ref, types> SYG;
    std::array<Text<20>, types> NSYG;  // their signatures
};
extern Criteria FG1;  // as last confirmed

// Lets the user change FG1 (response 1 = changed), unless `silent` is 1. Answers its condition over the movement A and its
// position B; empty = all.
std::string FiltrHistorii(byte silent);
// The same over A alone. Joining the positions would make every sort read them all.
std::string overMovements(const std::string& condition);

// Whose names the user may see in the movements of the article in ART.
struct SeenNames {
    bool suppliers, customers;
};
SeenNames seenNames();
// The movements of a contractor, without those that do not show the user whose they are; empty without a contractor.
std::string movementsOf(ref contractor);

}
