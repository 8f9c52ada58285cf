/*
 * Looks an address up in an index that is made on the first call and then kept, and reads the file
 * anew on each call.
 */
#include "engine/content/ContentFiles.h"

#include "engine/content/ContentIndex.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"

namespace Brastel {

std::optional<Bytes> ReadContentFile(std::string_view kind, std::string_view address) {
    static const ContentIndex INDEX(Folders::Content());
    const ContentEntry* entry = INDEX.Find(kind, address);
    return entry ? std::optional(Files::Read(entry->Path())) : std::nullopt;
}

}
