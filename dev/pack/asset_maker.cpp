/*
 * Replaces hand-written sources in the list by the files that the client reads. Make first lets
 * maps add their scenery, whose shapes then go through the same table of makers as the others;
 * pictures of an atlas folder are gathered and packed together at the end. Sounds are built by
 * Csound in a child process and kept under a name taken from their text, so an unchanged one isn't
 * built twice.
 */
#include "pack/asset_maker.h"

#include "files/file_helper.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <map>
#include <ogg/ogg.h>
#include <set>
#include <sstream>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

namespace client {

namespace fs = std::filesystem;

void AssetMaker::Make(std::vector<Source>& sources) const {
    const FindSource find = [&](const std::string& path) -> const Source* {
        const auto found = std::ranges::find(sources, path, &Source::path);
        return found != sources.end() ? &*found : nullptr;
    };
    // The count is taken before the loop, since scenery is appended behind it and needs no visit.
    // Map/Valley.map gets scenery where Scene/Valley.scene exists.
    for (size_t i = 0, count = sources.size(); i < count; ++i) {
        const std::string& path = sources[i].path;
        if (path.starts_with("Map/") && find("Scene/" + path.substr(4, path.rfind('.') - 4) + ".scene"))
            std::ranges::move(MakeScenery(sources[i]), std::back_inserter(sources));
    }
    struct Maker {
        std::string_view from, to;
        std::function<std::string(const Source&)> make;
    };
    const Maker makers[] = {
        {".shape", ".gltf", [&](const Source& source) { return MakeModel(source, find); }},
        {".svg", ".png", &MakePicture},
        {".csd", ".ogg", [&](const Source& source) { return MakeSound(source, find); }}};
    std::set<std::string> present;
    for (const Source& source : sources)
        present.insert(source.path);

    // Results wait in a list of their own: the atlases and find use pointers into sources, which
    // growing would break.
    std::vector<Source> made;
    std::map<std::string, std::vector<const Source*>> atlases;
    std::set<std::string> usedUp;
    for (const Source& source : sources) {
        auto maker =
            std::ranges::find_if(makers, [&](const Maker& each) { return source.path.ends_with(each.from); });
        std::string path = source.path;
        if (maker != std::end(makers))
            path.replace(path.rfind('.'), path.npos, maker->to);
        // Hills.svg with a Hills.png beside it gives way to the picture. It still counts as used
        // up and so leaves the list, and in an atlas folder the png goes into the atlas in its
        // place.
        bool isReplaced = path != source.path && present.contains(path);
        size_t folder = source.path.find(".atlas/");
        if (folder != path.npos || maker != std::end(makers) || path.ends_with(".orc"))
            usedUp.insert(source.path);
        if (isReplaced)
            continue;
        if (folder != path.npos)
            atlases[source.path.substr(0, folder)].push_back(&source);
        else if (maker != std::end(makers))
            made.push_back({path, maker->make(source)});
    }
    for (const auto& [folder, pictures] : atlases) {
        for (Source& part : MakeAtlas(folder, pictures))
            made.push_back(std::move(part));
    }
    std::erase_if(sources, [&](const Source& source) { return usedUp.contains(source.path); });
    sources.insert(sources.end(), std::make_move_iterator(made.begin()), std::make_move_iterator(made.end()));
    std::ranges::sort(sources, {}, &Source::path);
}

// Runs a program without a shell; what it says goes into the file.
static bool Run(std::vector<std::string> words, const std::string& logFile) {
    // execvp wants a list of pointers that ends with null; they point into words, which is this
    // function's own copy.
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t child = fork();
    if (child == 0) {
        int log = open(logFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
        dup2(log, STDOUT_FILENO);
        dup2(log, STDERR_FILENO);
        execvp(arguments[0], arguments.data());
        // Reached when the program can't be started. _exit leaves the parent's buffered output and
        // exit handlers alone, and 127 makes the status below differ from 0.
        _exit(127);
    }
    int status = -1;
    return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

// With the texts that it includes by their paths below data/, so that a change of them counts.
static std::string WithIncluded(const Source& source, const FindSource& find) {
    // Replaces the line by the other source's text, one level deep: an #include within that text
    // stays as it is. The line must begin with the mark.
    static constexpr std::string_view MARK = "#include \"";
    std::istringstream lines(source.bytes);
    std::string text;
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with(MARK)) {
            const std::string path = line.substr(MARK.size(), line.find('"', MARK.size()) - MARK.size());
            const Source* included = find(path);
            if (!included)
                throw std::runtime_error(source.path + ": there is no " + path + " to include");
            line = included->bytes;
        }
        text += line + "\n";
    }
    return text;
}

// Csound numbers each stream at random. Equal texts are to become equal files, or clients would load those of
// another build anew.
static std::string WithoutNumber(const std::string& sound) {
    constexpr int32_t NUMBER_AT = 14, NUMBER_SIZE = 4; // in each page's header
    ogg_sync_state pages;
    ogg_sync_init(&pages);
    std::ranges::copy(sound, ogg_sync_buffer(&pages, static_cast<long>(sound.size())));
    ogg_sync_wrote(&pages, static_cast<long>(sound.size()));
    std::string result;
    for (ogg_page page; ogg_sync_pageout(&pages, &page) == 1;) {
        // Bytes 14 to 17 hold the stream's number. The checksum covers the header too, so it is
        // set anew, or a decoder would refuse the page.
        std::fill_n(page.header + NUMBER_AT, NUMBER_SIZE, uint8_t{0});
        ogg_page_checksum_set(&page);
        result.append(reinterpret_cast<char*>(page.header), static_cast<size_t>(page.header_len));
        result.append(reinterpret_cast<char*>(page.body), static_cast<size_t>(page.body_len));
    }
    ogg_sync_clear(&pages);
    return result;
}

std::string AssetMaker::MakeSound(const Source& source, const FindSource& find) const {
    // The included texts are part of what is hashed, so a change in a shared one gives a new name
    // and a new sound.
    const std::string score = WithIncluded(source, find);
    std::string name = std::to_string(std::hash<std::string>()(score)) + ".ogg";
    fs::path kept = fs::path(m_KeepFolder) / name, text = kept, part = kept, log = kept;
    text.replace_extension(".csd");
    part.replace_extension(".part.ogg");
    log.replace_extension(".log");
    if (!fs::exists(kept)) {
        FileHelper::WriteFileBytes(text, score);
        // Csound writes to the .part.ogg, which gets its final name once it is whole. A run that
        // breaks off thus leaves nothing that the next one would take for finished.
        if (!Run({"csound", "--ogg", "-d", "-m0", "-o", part, text}, log) || !fs::exists(part))
            throw std::runtime_error(source.path + " can't be made into a sound:\n" +
                                     FileHelper::ReadFileBytes(log, false).value_or("Csound isn't there"));
        fs::rename(part, kept);
    }
    return WithoutNumber(FileHelper::ReadFileBytes(kept, false).value_or(""));
}

} // namespace client
