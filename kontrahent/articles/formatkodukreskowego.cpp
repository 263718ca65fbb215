#include "kontrahent/articles.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/articles/articles.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/values/pictures.hpp"

namespace {

class FormatKoduKreskowego final : public WINDOWMANAGER {
public:
    FormatKoduKreskowego(text given, int32 numbering)
        : WINDOWMANAGER("FormatKoduKreskowego", "Wartość parametru"), numbering(numbering), checked(given.ends_with('K')),
          pattern(given.substr(0, given.size() - checked)), last(storedNumber()), lastAtOpening(last)
    {
        Buttons.Cancel.caption = "&Rezygnuj";
        layout(column(form(Pattern, Last, Example), Checked, Rule, CheckDigit, Buttons));
    }
    std::string result() const { return CLIP(pattern) + (checked ? "K" : ""); }
private:
    std::int64_t storedNumber() const
    {
        return one<std::int64_t>("select NUMER from NUMERACJA where ID_FIRMY={} and ID_MAGAZYNU=0 and RODZAJ={} and ID_TYPU=0 and OKRES=0",
                                 GLO::ID_FIRMY, numbering);
    }

    void Reset() override
    {
        Last.picture = "@n0" + std::to_string(std::max<std::ptrdiff_t>(std::ranges::count(pattern, '#'), 1));
        std::string digits = format(last, Last.picture);
        example = result();
        auto digit = digits.begin();
        for (char& c : example)
            if (c == '#') c = *digit++;
    }

    byte checkPattern()
    {
        if (pattern.blank()) return refuse("Format kodu kreskowego nie można być pusty!", Pattern);
        if (CLIP(pattern).find_first_not_of("0123456789#") == std::string::npos) return goOn;
        return refuse("W formacie kodu kreskowego można wstawić tylko cyfry lub znak autonumeracji(#)!", Pattern);
    }

    // A counter left untouched is not written: another user may have generated codes meanwhile.
    byte check()
    {
        if (checkPattern()) return notifyLevel;
        if (last == lastAtOpening) return goOn;
        bool stored = runOrWarn("insert or replace into NUMERACJA (ID_FIRMY, ID_MAGAZYNU, RODZAJ, ID_TYPU, OKRES, NUMER)"
                                " values ({}, 0, {}, 0, 0, {})",
                                GLO::ID_FIRMY, numbering, last);
        return stored ? goOn : notifyLevel;
    }

    const int32 numbering;
    byte checked;
    Text<12> pattern;
    std::int64_t last, lastAtOpening;
    std::string example;
    Entry Pattern{*this, "&Format kodu kreskowego", pattern, {.accepted = &FormatKoduKreskowego::checkPattern, .width = 16}};
    Entry Last{*this, "&Ustaw ostatni numer", last, {.width = 16}};
    Entry Example{*this, "Wyświetlany kod kreskowy", example, {.readOnly = true, .width = 16}};
    Check Checked{*this, "&obliczaj cyfrę sumy kontrolnej", checked};
    Label Rule{*this, "kod = cyfry stałe + cyfry generowane # (ostatni numer+1) + K (jeśli zaznaczono obliczanie)"};
    Label CheckDigit{*this, "K - cyfra sumy kontrolnej obliczana przy nadawaniu kodu"};
    FormButtons Buttons{*this, &FormatKoduKreskowego::check, "&Zatwierdź"};
};

}

void FORMATKODUKRESKOWEGO(std::string& format, int32 numbering)
{
    FormatKoduKreskowego window{CLIP(format), numbering};
    if (window.Run() == completed) format = window.result();
}

bool confirmBarcodeFormat()
{
    const std::string stored = CLIP(POBIERZPARAMKONF("s", "FormKodKres"));
    std::string format = stored;
    FORMATKODUKRESKOWEGO(format, articles::barcode);
    if (GLOBALRESPONSE != completed) return false;
    if (format != stored) USTAWPARAMKONF("s", "FormKodKres", format);
    return true;
}
