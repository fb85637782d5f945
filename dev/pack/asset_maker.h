#pragma once

#include "pack/source.h"

#include <functional>
#include <vector>

namespace client {

// Where one source uses another, by its path below data/; none for an unknown one.
using FindSource = std::function<const Source*(const std::string& path)>;

// Makes what the client reads from what people write: models from shapes (.shape), sounds from Csound texts
// (.csd, which include what they share as .orc), pictures from drawings (.svg), and one atlas of all pictures
// in a folder named *.atlas. Where the finished file lies beside the text it is taken instead, so an artist's
// work can replace any of them.
class AssetMaker {
public:
    // Sounds take a while to make and are kept there.
    explicit AssetMaker(std::string keepFolder) : m_KeepFolder(std::move(keepFolder)) {}
    // Throws std::runtime_error naming the file.
    void Make(std::vector<Source>& sources) const;

private:
    std::string MakeSound(const Source& source, const FindSource& find) const;
    std::string m_KeepFolder;
};

std::string MakeModel(const Source& shape, const FindSource& find); // shape_model.cpp
// What players see of a map, as shapes and the template Model/Map/NAME that holds them; map_scenery.cpp.
std::vector<Source> MakeScenery(const Source& map);
std::string MakePicture(const Source& drawing); // atlas_maker.cpp
// The atlas's text and its texture, from the pictures of one folder.
std::vector<Source> MakeAtlas(const std::string& folder, const std::vector<const Source*>& pictures);

} // namespace client
