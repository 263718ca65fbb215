#include "platform/common/dialogs/editors.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <deque>
#include <fmt/format.h>

namespace {

class FieldCaptions final : public WINDOWMANAGER {
public:
    FieldCaptions() : WINDOWMANAGER("PolaDodatkowe_Upd", "Pola dodatkowe")
    {
        std::vector<Choice> choices;
        for (const Register& owner : registers) {
            for (const AdditionalField& field : additionalFieldsOf(owner.table))
                all[choices.size()][field.number - 1] = {field.caption, field.required};
            choices.push_back({std::string(owner.caption), choices.size() + 1});
        }
        Owner.setChoices(std::move(choices));
        atOpening = all;
        shown = all[0];
        Node lines = form(Owner);
        for (Definition& field : shown) {
            Entry& caption = captions.emplace_back(*this, fmt::format("Pole {}", captions.size() + 1), field.caption, Setup{.width = 36});
            lines.parts.push_back(row(caption, required.emplace_back(*this, "wymagane", field.required)));
        }
        layout(column(lines, Hint, Buttons));
    }
private:
    struct Definition {
        Text<50> caption;
        byte required = 0;
        bool operator==(const Definition&) const = default;
    };
    using Definitions = std::array<Definition, std::tuple_size_v<Texts10>>;

    void takeOwner()
    {
        all[shownOwner - 1] = shown;
        shownOwner = owner;
        shown = all[owner - 1];
    }

    // Somebody else may have named others meanwhile.
    bool storeChanged()
    {
        for (std::size_t place = 0; place < all.size(); ++place)
            for (std::size_t i = 0; i < all[place].size(); ++i) {
                const Definition& field = all[place][i];
                if (field == atOpening[place][i]) continue;
                database().execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
                                   " values ({}, {}, {}, {}, {}) on conflict (KOD_KLAS_GRUPY, NUMER_POLA) do update"
                                   " set NAZWA_POLA=excluded.NAZWA_POLA, CZY_AKTYWNE=excluded.CZY_AKTYWNE, WYMAGANE=excluded.WYMAGANE",
                                   registers[place].table, int(i) + 1, field.caption, int(!field.caption.blank()), field.required);
            }
        return true;
    }

    byte store()
    {
        takeOwner();
        return inTransaction([this] { return storeChanged(); }) ? goOn : refuse(FILEERRORMSG());
    }

    std::array<Definitions, std::size(registers)> all, atOpening;
    Definitions shown;
    int32 owner = 1, shownOwner = 1;
    DropList Owner{*this, "&Kartoteka", owner, "", {.accepted = &FieldCaptions::takeOwner, .key = Key::F6}};
    std::deque<Entry> captions;
    std::deque<Check> required;
    Label Hint{*this, "Pole bez nazwy nie jest używane; jego wartości zostają w bazie."};
    FormButtons Buttons{*this, &FieldCaptions::store};
};

}

void editAdditionalFields()
{
    if (mayOrWarned("Konfig")) FieldCaptions{}.Run();
}
