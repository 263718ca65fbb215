#include "platform/common/attachments.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include <algorithm>
#include <filesystem>

namespace {
struct Owner {
    int32 kind;
    text query;  // name of the record
    text table;  // of `registers`
};
constexpr Owner owners[] = {
    {MarkKind::warehouseDocuments, "select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", "Dokument_magazynowy"},
    {MarkKind::commercialDocuments, "select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", "Dokument_handlowy"},
    {MarkKind::articles, "select NAZWA_CALA from ARTYKUL where ID_ARTYKULU={}", "Artykul"},
    {MarkKind::contractors, "select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", "Kontrahent"},
    {MarkKind::orders, "select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", "Zamowienie"},
};

struct Attachment : Group {
    COLUMN(ref,         ID_EDOKUMENTU);
    COLUMN(std::string, NAZWA_PLIKU);
    COLUMN(int32,       KILOBAJTY);
    COLUMN(date,        DATA);
    COLUMN(std::string, UZYTKOWNIK);
};

ref attach(int32 kind, ref id, const std::filesystem::path& path, text type)
{
    const bool stored = doneOrWarned([&] {
        const auto owner = std::ranges::find(owners, kind, &Owner::kind);
        if (owner != std::end(owners) && database().query(owner->query, id).rows.empty())
            throw Refusal("Zapis, do którego należą pliki, został w międzyczasie usunięty!");
        database().execute("insert into EDOKUMENT (UZYCIE, ID_OBIEKTU, NAZWA_PLIKU, TYP, DATA_CZAS, ID_UZYTKOWNIKA, TRESC)"
                           " values ({},{},{},{},getdate(),{},{})",
                           kind, id, path.filename().string(), Text<10>(type), GLO::ID_UZYTKOWNIKA, Blob{readFile(path)});
    });
    return stored ? database().lastId() : ref();
}

class Attachments final : public WINDOWMANAGER {
public:
    Attachments(int32 kind, ref id) : WINDOWMANAGER("EDokView", "Dokumenty elektroniczne"), kind(kind), id(id)
    {
        Files.emptyText = "Brak załączonych plików";
        Files.chosen = &Attachments::showFile;
        for (Button* button : {&Add, &Show, &Save, &Delete}) Files.Popup.add(*button);
        layout(column(Files, row(Add, Show, Save, Delete, stretch(), Close)));
    }
private:
    byte Init() override
    {
        const auto owner = std::ranges::find(owners, kind, &Owner::kind);
        if (owner == std::end(owners)) return refuse("Do tego zapisu nie można załączać plików!");
        const auto found = rows<std::string>(owner->query, id);
        if (found.empty()) return refuse("Nie wskazano zapisu, do którego należą pliki!");
        if (const std::string why = objection(Action::see, owner->table, id); !why.empty()) return refuse(why);
        mayChange = objection(Action::change, owner->table, id).empty();
        number = std::get<0>(found[0]);
        title += ": " + number;
        load();
        return WINDOWMANAGER::Init();
    }

    void Reset() override
    {
        Add.disabled = !mayChange;
        Delete.disabled = !mayChange || files.empty();
        Show.disabled = Save.disabled = files.empty();
    }

    void load()
    {
        files = records<Attachment>(
            "select a.ID_EDOKUMENTU, a.NAZWA_PLIKU, (length(a.TRESC)+1023)/1024 KILOBAJTY, cast(a.DATA_CZAS as integer)+36163 DATA,"
            " u.NAZWA UZYTKOWNIK from EDOKUMENT a left join UZYTKOWNIK u on u.ID_UZYTKOWNIKA=a.ID_UZYTKOWNIKA"
            " where a.UZYCIE={} and a.ID_OBIEKTU={} order by a.ID_EDOKUMENTU",
            kind, id);
        Files.reload();
    }

    void add()
    {
        const std::filesystem::path path = chooseFile("Załącz plik");
        if (path.empty() || !attach(kind, id, path, LOWER(replaced(path.extension().string(), ".", "")))) return;
        load();
        Files.last();
    }

    // The image of an invoice, named after it, has its prices.
    bool mayOpen() const
    {
        if (kind != MarkKind::commercialDocuments || !contains(file.NAZWA_PLIKU, safeFileName(number))) return true;
        for (const auto& document : records<DokumentHandlowy>("select ID_MAGAZYNU, TYP_DOKUMENTU, ID_UZYTKOWNIKA from DOKUMENT_HANDLOWY"
                                                              " where ID_DOKUMENTU_HANDLOWEGO={}",
                                                              id))
            if (!mayPrintPrices(document))
                return refused(withMissingRight("Brak uprawnień na oglądanie cen na dokumencie!", missingForPrices(document)));
        return true;
    }

    std::string content() const
    {
        return database().value<Blob>("select TRESC from EDOKUMENT where ID_EDOKUMENTU={}", file.ID_EDOKUMENTU).bytes;
    }

    void showFile()
    {
        if (files.empty() || !mayOpen()) return;
        const std::filesystem::path name = safeFileName(file.NAZWA_PLIKU);
        const std::string extension = name.has_extension() ? name.extension().string().substr(1) : "dat";
        doneOrWarned([&] {
            showDocument(joined({"Załącznik", textOf(toValue(file.ID_EDOKUMENTU)), name.stem().string()}, " "), extension, content());
        });
    }

    void save()
    {
        if (!mayOpen()) return;
        const std::string path = chooseFile("Zapisz jako", FileChoice::Save, safeFileName(file.NAZWA_PLIKU));
        if (!path.empty()) doneOrWarned([&] { writeFile(path, content()); });
    }

    void remove()
    {
        if (confirmed("Czy usunąć plik " + file.NAZWA_PLIKU + "?")
            && runOrWarn("delete from EDOKUMENT where ID_EDOKUMENTU={}", file.ID_EDOKUMENTU))
            load();
    }

    const int32 kind;
    const ref id;
    std::string number;  // or name
    bool mayChange = false;
    std::vector<Attachment> files;
    Attachment file;
    MemoryList Files{*this,
                     files,
                     file,
                     {{"Plik", file.NAZWA_PLIKU, "", 40},
                      {"Rozmiar (kB)", file.KILOBAJTY, "@n9_"},
                      {"Dodano", file.DATA},
                      {"Dodał", file.UZYTKOWNIK, "", 20}}};
    Button Add{*this, command::add, &Attachments::add};
    Button Show{*this, command::view, &Attachments::showFile};
    Button Save{*this, "Zapisz &jako", &Attachments::save, {.icon = "zapisz"}};
    Button Delete{*this, command::remove, &Attachments::remove};
    Button Close{*this, command::close, &Attachments::closes};
};
}

void EDOKVIEW(int32 kind, ref id) { Attachments(kind, id).Run(); }

int32 EDOKWSTAWZPLIKURUN(int32 kind, ref id, text file, byte, text type)
{
    const auto owner = std::ranges::find(owners, kind, &Owner::kind);
    if (owner != std::end(owners))
        if (const std::string why = objection(Action::change, owner->table, id); !why.empty()) return refused(why);
    return int32(attach(kind, id, file, type));
}
