// Remarks may be mended even when the document itself can no longer be changed.
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"

namespace {

struct Remarked {
    std::string title, table, key;
    int32 descriptions;
};
const Remarked documents[] = {
    {"Uwagi dokumentu magazynowego", "dokument_magazynowy", "id_dok_magazynowego", DescriptionOf::warehouseDocument},
    {"Uwagi dokumentu zamówienia", "zamowienie", "id_zamowienia", 0},
    {"Uwagi dokumentu finansowego", "dokument_finansowy", "id_dokumentu_finansowego", 0},
    {"Uwagi dokumentu handlowego", "dokument_handlowy", "id_dokumentu_handlowego", DescriptionOf::commercialDocument},
};

class UwagiDokumentu final : public WINDOWMANAGER {
public:
    UwagiDokumentu(const Remarked& remarked, ref type, ref document)
        : WINDOWMANAGER("UwagiDokumentu", remarked.title), remarked(remarked), type(type), document(document)
    {
        layout(column(Remarks, row(Standard, Buttons)));
    }
private:
    static constexpr std::size_t longest = 1000;

    // Remarks that could not be read must not be saved over as empty.
    byte Init() override
    {
        auto stored = tryOne<std::string>("select uwagi from " + remarked.table + " where " + remarked.key + "={}", document);
        if (!stored) return refuse(FILEERRORMSG());
        remarks = atOpening = *stored;
        return WINDOWMANAGER::Init();
    }
    void addStandardText()
    {
        Update();
        if (!picked(OPIS_DOK_POZ_BRW, type, remarked.descriptions)) return;
        remarks = DODAJTEKSTJESLINIEMA(remarks, ODPF.OPIS);
        select(Buttons.Ok);
    }
    byte store()
    {
        if (lengthOf(remarks) > longest) return refuse("Uwagi nie mogą zawierać więcej niż 1000 znaków!", Remarks);
        if (CLIP(remarks) == CLIP(atOpening)) return goOn;
        return mayReplace()
                       && runOrWarn("update " + remarked.table + " set uwagi={} where " + remarked.key + "={}", CLIP(remarks), document)
                   ? goOn
                   : notifyLevel;
    }
    // No lock keeps a colleague off them.
    bool mayReplace()
    {
        const auto now = one<std::string>("select uwagi from " + remarked.table + " where " + remarked.key + "={}", document);
        return CLIP(now) == CLIP(atOpening)
               || confirmed("Ktoś inny zmienił w międzyczasie te uwagi. Brzmią teraz:||" + CLIP(now) + "||Czy zastąpić je swoimi?");
    }

    const Remarked& remarked;
    const ref type, document;
    Text<5000> remarks;
    std::string atOpening;
    Memo Remarks{*this, "", remarks, {.lines = 10, .tip = "Uwagi", .width = 70}};
    Button Standard{*this, "&Opisy", &UwagiDokumentu::addStandardText, {.icon = "folder", .tip = "Dopisz jeden ze stałych opisów"}};
    FormButtons Buttons{*this, &UwagiDokumentu::store};
};

}

byte UWAGIDOKUMENTU(byte kind, ref documentType, ref document)
{
    if (kind < 1 || kind > std::size(documents)) throw std::invalid_argument("Nieznany rodzaj dokumentu: " + std::to_string(kind));
    return UwagiDokumentu{documents[kind - 1], documentType, document}.Run() == completed;
}
