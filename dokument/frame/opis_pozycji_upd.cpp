// What only describes a position goes straight into its row, so it can be mended without opening the document for a change.
#include "dokument/frame.hpp"
#include "platform/common/dialogs/otherswork.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

namespace {

class OpisPozycjiUpd final : public WINDOWMANAGER {
public:
    explicit OpisPozycjiUpd(int32 marks) : WINDOWMANAGER("Opis_Pozycji_Upd", "Opis pozycji"), marks(marks)
    {
        help("han_dok.htm");
        takesScans(&OpisPozycjiUpd::takeSerialNumber);
        layout(column(Banner, group("Opis pozycji", Description), form(SerialNumber, Expiry), Buttons));
    }
private:
    byte Init() override
    {
        if (POZDMAG.read(position) == 0) {
            description = POZDMAG.OPIS;
            serialNumber = POZDMAG.NR_SERII;
            expiry = POZDMAG.DATA_WAZNOSCI;
        }
        atOpening = typed();
        if (marks != 0 && Request != viewRecord) Banner.caption = "Zaznaczone pozycje";
        return WINDOWMANAGER::Init();
    }
    void takeSerialNumber(text code)
    {
        if (Request == viewRecord) return;
        SerialNumber.type(code);
        SerialNumber.update();
        display().beep(150, 16);
    }
    std::vector<Value> typed() const { return {toValue(CLIP(description)), toValue(CLIP(serialNumber)), toValue(expiry)}; }
    byte store()
    {
        if (marks == 0) return storeChanges();
        if (!confirmed("Czy wykonać zmianę dla zaznaczonych pozycji dokumentu?")) return notifyLevel;
        std::string change = sqlText("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS={}, NR_SERII={}, DATA_WAZNOSCI={}", CLIP(description),
                                     CLIP(serialNumber), expiry);
        std::string listed;
        for (ref id : positions) listed += (listed.empty() ? "" : ",") + std::to_string(id);
        return runOrWarn(change + " where ID_POZ_DOK_MAG in (" + listed + ")") ? goOn : notifyLevel;
    }
    byte storeChanges()
    {
        const std::vector<Value> now = typed();
        const std::string row = sqlText(" where ID_POZ_DOK_MAG={}", position);
        const auto changes =
            changesOver("POZYCJA_DOKUMENTU_MAGAZYNOWEGO" + row, {{"OPIS", "Opis pozycji", atOpening[0], now[0]},
                                                                 {"NR_SERII", "Nr serii", atOpening[1], now[1]},
                                                                 {"DATA_WAZNOSCI", "Data ważności", atOpening[2], now[2]}});
        if (!changes) return notifyLevel;
        return changes->empty() || runOrWarn("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + *changes + row) ? goOn : notifyLevel;
    }

    const int32 marks;  // 0 = only `position`
    const ref position = POZDOKMAGV.ID_POZ_DOK_MAG;
    // Taken at once: another form of the user that gets the focus meanwhile puts its own marks into the table.
    const std::vector<ref> positions = marks != 0 ? markedIds(marks) : std::vector{position};
    Text<500> description;
    Text<50> serialNumber;
    date expiry;
    std::vector<Value> atOpening;

    Label Banner{*this, "Opis pozycji, nr serii i data ważności", {.bold = true}};
    Memo Description{*this, "", description, {.lines = 6, .tip = "Opis pozycji", .width = 60}};
    Entry SerialNumber{*this, "Nr &serii", serialNumber, {.key = Key::F11}};
    DateEntry Expiry{*this, "&Data ważności", expiry};
    FormButtons Buttons{*this, &OpisPozycjiUpd::store, "&Zatwierdź"};
};

}

void OPIS_POZYCJI_UPD(int32 marks) { OpisPozycjiUpd{marks}.Run(); }
