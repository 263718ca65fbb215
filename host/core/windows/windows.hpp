// The host's own windows. Each blocks its thread until it is closed.
#pragma once

// Of the contractor whose id stands in GLO::KONTEKST, which they take; of all when it is empty. Event 1026 brings another one.
void showSettlements();  // key "Rozr"
void showTasks();        // key "NOSTREL"

void showLinkedDocuments();   // of the document in GLO::ASYSTENTGRUPA
void showCommercialTotals();  // of the documents that the user filters first
void showLeftovers();

// The kinds in Event::OpenDocument. A commercial document is only shown.
enum class HostsDocument { warehouse = 1, order = 2, commercial = 3 };
