// Start and stop of the libraries, and the two managers that the host hands them.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <map>

class Window;

// Tells the user of a failure under the name of the procedure that the thread runs.
class ERRORCLASS {
public:
    std::string SETPROCEDURENAME(text name = "");  // answers the name before
    byte THROWMESSAGE(text what);                  // answers 5
};

// An INI file. Lines that make no sense are passed over; without a file the values live in memory.
class INICLASS {
public:
    void INIT(text file);
    std::string get(text section, text key) const;
    bool put(text section, text key, text value);  // false = the file could not be written
    void FETCH(text procedure, Window&) const;     // position and size
    void UPDATE(text procedure, const Window&);
private:
    void load();
    std::string file;
    std::map<std::string, std::map<std::string, std::string>> sections;
};

// Only the first INIT and the first KILL work; each passes on to the imported libraries, in their order.
class Library {
public:
    Library(text name, std::vector<Library*> imports = {}) : name(name), imports(std::move(imports)) {}
    void INIT(ERRORCLASS* errors, INICLASS* ini);  // null keeps the library's own
    void KILL();
    ERRORCLASS* LibraryErrors = &LibraryOwnErrors;
    INICLASS* LibraryIni = &LibraryOwnIni;
    const std::string name;
    int startedAs = 0, stoppedAs = 0;  // place among all libraries, from 1; 0 = not yet
private:
    std::vector<Library*> imports;
    ERRORCLASS LibraryOwnErrors;
    INICLASS LibraryOwnIni;
};

// KADRIS's managers serve the frame of every window.
extern Library KADRIS, VESTRAN, PELDOR, MIRSALO, QUENTIS, DARVONE, GRISTAN, FOLMERA, HALVETO, JURMEL, LORVISK, NOSTREL, PRAVELT, RUSKEL,
    SAVORN, TEMBRIX;
