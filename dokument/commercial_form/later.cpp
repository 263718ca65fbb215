// Declared and not built yet. Who builds one deletes its line.
#include "dokument/commercial.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

// Ends as a cancelled form does: the change that the dispatcher opened for it is taken back, and its locks with it.
void DOKUMENT_HANDLOWY_UPD(int16 request, int16 mode, text)
{
    if (request == changeRecord && mode == 0)
        runOrWarn("call QZ_AnulujZmianyDokumentuHandlowego({},{},{})", DOKH.ID_DOKUMENTU_HANDLOWEGO, POBIERZPARAMKONF("s", "FIFO_LIFO"),
                  DOKH.TRYBREJESTRACJI);
    if (ZnacznikPowielenia)
        runOrWarn("call QZ_AnulujDokumentHandlowy({},'Upd',{},{},{},{},0,0,{},{},{})", DOKH.ID_DOKUMENTU_HANDLOWEGO, GLO::ID_FIRMY,
                  DOKH.ID_MAGAZYNU, DOKH.ID_TYPU, DOKH.DATA_WYSTAWIENIA, POBIERZPARAMKONF("s", "FIFO_LIFO"), DOKH.TRYBREJESTRACJI,
                  GLO::ID_UZYTKOWNIKA);
    notThereYet("Edycja dokumentu handlowego");
}
