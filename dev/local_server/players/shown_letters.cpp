/*
 * Answers whether the client can draw a letter, by the fonts in its own asset bundles. The first
 * question opens every bundle in the font folder and gathers the letters into one set; later ones
 * only look there.
 */
#include "local_server/players/shown_letters.h"

#include "core/shown_as.h"
#include "files/asset_bundle_file.h"
#include "files/file_helper.h"

#include <filesystem>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <set>
#include <stdexcept>

namespace client {

namespace {

void AddLetters(const AssetBundleFile::Entry& font, std::set<char32_t>& letters) {
    // FreeType doesn't copy the bytes, so the font has to outlive the face.
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library) != 0 ||
        FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(font.bytes.data()),
                           static_cast<FT_Long>(font.bytes.size()), 0, &face) != 0)
        throw std::runtime_error("can't read the font " + std::string(font.path));
    FT_UInt glyph = 0;
    // A glyph of 0 marks the end of the font's letters. They are loaded without scaling, as no
    // size was set for the face.
    for (FT_ULong letter = FT_Get_First_Char(face, &glyph); glyph != 0;
         letter = FT_Get_Next_Char(face, letter, &glyph))
        if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) == 0 && face->glyph->outline.n_points > 0)
            letters.insert(static_cast<char32_t>(letter)); // some fonts have empty pictures
    FT_Done_FreeType(library);                             // with the face
}

const std::set<char32_t>& Letters() {
    // Filled once. If reading throws, the set stays unmade and the next call tries again.
    static const std::set<char32_t> s_Letters = [] {
        std::set<char32_t> letters;
        const std::string folder =
            FileHelper::StreamingAssetsPath() + FileHelper::GetInternalBundleFolder() + "/font";
        // `file` belongs to the inner loop and so lives as long as its entries are read.
        for (const auto& bundle : std::filesystem::directory_iterator(folder))
            for (const AssetBundleFile file(FileHelper::ReadFileBytes(bundle.path(), true).value());
                 const AssetBundleFile::Entry& font : file.Entries())
                AddLetters(font, letters);
        return letters;
    }();
    return s_Letters;
}

} // namespace

bool IsLetterShown(char32_t letter) {
    // A space has no outline, so AddLetters leaves it out and it is allowed here.
    return letter == ' ' || Letters().contains(Text::ShownAs(letter));
}

} // namespace client
