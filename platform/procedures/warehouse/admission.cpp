#include "platform/procedures/warehouse/admission.hpp"

namespace warehouse {
ref articleIn(Server& db, ref target, ref article)
{
    auto [home, index] =
        db.select<ref, std::string>("select ID_MAGAZYNU, INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", article).at(0);
    if (home == target) return article;
    ref twin = db.value<ref>("select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and INDEKS_KATALOGOWY = {}", target, index);
    if (!twin) throw Refusal("W magazynie docelowym nie ma artykułu " + articleName(db, article) + " (" + CLIP(index) + ")!");
    return twin;
}

void refuseWrongKind(Server& db, const Document& document, text kind) { refuseWrongKind(document, takesServices(db, document), kind); }

void refuseWrongKind(const Document& document, bool takesServices, text kind)
{
    if (takesServices != same(kind, "Usługa") || (document.RODZAJ_DOKUMENTU == "RO" && !same(kind, "Opakowanie")))
        throw Refusal("Artykuł tego rodzaju nie może znaleźć się na tym dokumencie!");
}
}
