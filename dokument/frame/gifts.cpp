#include "dokument/frame/gifts.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"

bool giftsAccepted(DocumentFamily family, ref document)
{
    std::string articles;
    for (auto [article] : rows<ref>("call WU_PodajArtykulyBezCeny({},{})", family, document))
        articles += (articles.empty() ? "" : ",") + sqlText("{}", article);
    return articles.empty()
           || (confirmedFor("Te artykuły nie mają ceny. Czy wydać je z ceną 0?", subjectsOf("ARTYKUL", "ID_ARTYKULU in (" + articles + ")"))
               && runOrWarn("call WU_WydajBezCeny({},{})", family, document));
}
