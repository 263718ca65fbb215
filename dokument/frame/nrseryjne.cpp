#include "dokument/frame.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/sql.hpp"

namespace {

class NrSeryjne final : public WINDOWMANAGER {
public:
    NrSeryjne(ref position, text serialNumber, date expiry)
        : WINDOWMANAGER("NrSeryjne", "Nr seryjny i data ważności"), position(position), serialNumber(serialNumber), expiry(expiry)
    {
        layout(column(Banner, form(SerialNumber, Expiry), Buttons));
    }
private:
    byte store()
    {
        bool stored = runOrWarn("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII={}, DATA_WAZNOSCI={} where ID_POZ_DOK_MAG={}",
                                CLIP(serialNumber), expiry, position);
        return stored ? goOn : notifyLevel;
    }

    const ref position;
    Text<50> serialNumber;
    date expiry;

    Label Banner{*this, "Nr serii i data ważności", {.bold = true}};
    Entry SerialNumber{*this, "Nr &serii", serialNumber};
    DateEntry Expiry{*this, "&Data ważności", expiry};
    FormButtons Buttons{*this, &NrSeryjne::store, "&Zatwierdź"};
};

}

void NRSERYJNE(ref position, text serialNumber, date expiry) { NrSeryjne{position, serialNumber, expiry}.Run(); }
