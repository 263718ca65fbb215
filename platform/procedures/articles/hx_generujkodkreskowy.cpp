// Gives the next barcode of the company's format to each of the articles that has none.
#include "platform/procedures/articles/articles.hpp"

namespace {

constexpr text usualFormat = "590#########K";
constexpr int warehousePositions = 11, commercialPositions = 14;

struct Generation : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   article);
    COLUMN(int32, kind);  // of the marks: articles or positions; 0 = the one article
    COLUMN(ref,   user);
};

std::string withCheckDigit(const std::string& digits)
{
    int sum = 0, weight = 3;
    for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, weight = 4 - weight) sum += (*digit - '0') * weight;
    return digits + char('0' + (10 - sum % 10) % 10);
}

std::string nextCode(Server& db, ref company)
{
    std::string format = companySetting(db, company, "FormKodKres");
    if (format.empty()) format = usualFormat;
    bool checked = format.ends_with('K');
    if (checked) format.pop_back();
    auto complete = [&](const std::string& digits) { return checked ? withCheckDigit(digits) : digits; };
    return complete(articles::nextByMask(db, {articles::barcode, company}, format, [&](const std::string& digits) {
        return anyRow(db,
                      "from KOD_KRESKOWY where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN where ID_FIRMY = {})"
                      " and KOD_KRESKOWY = {}",
                      company, complete(digits));
    }));
}

Rows generate(Server& db, const Generation& a)
{
    std::string chosen = articles::chosen(a.article, a.kind, a.user);
    if (a.kind == warehousePositions || a.kind == commercialPositions)
        chosen = "(select ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG in " + chosen + ")";
    for (auto [article, warehouse] : db.select<ref, ref>(
             "select ID_ARTYKULU, ID_MAGAZYNU from ARTYKUL where KOD_KRESKOWY = '' and ID_ARTYKULU in " + chosen + " order by 1")) {
        std::string code = nextCode(db, a.company);
        insertRow(db, "KOD_KRESKOWY", {{"KOD_KRESKOWY", code}, {"ID_MAGAZYNU", warehouse}, {"ID_ARTYKULU", article}, {"DOM_ILOSC", 1}});
        updateRow(db, "ARTYKUL", article, {{"KOD_KRESKOWY", code}});
    }
    return {};
}
const Procedure registered{"HX_GenerujKodKreskowy", generate};

}
