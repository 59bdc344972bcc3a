#include "base/File.h"
#include "base/Json.h"
#include "content/Files.h"
#include "content/Step.h"

#include <nlohmann/json.hpp>

#include <set>

namespace content {

namespace {

using Paths = std::vector<std::filesystem::path>;

// The order in which a folder lists its files is up to the system, so they are sorted to give the
// same text each time.
Paths FilesIn(const std::filesystem::path& folder) {
    Paths files;
    // With an error code, a folder that is missing does not throw but gives an empty list.
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none)) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

// Those of one author stand together in a folder "@author".
Paths PackagesIn(const std::filesystem::path& folder) {
    Paths packages;
    for (const auto& place : FilesIn(folder)) {
        const bool isAuthor = place.filename().string().starts_with('@');
        // Looks one level down in an author's folder and takes any other place as it is, so both
        // go through the same test.
        for (const auto& package : isAuthor ? FilesIn(place) : Paths{place}) {
            if (std::filesystem::exists(package / "package.json")) packages.push_back(package);
        }
    }
    return packages;
}

// The first five letters fit both spellings, LICENSE and LICENCE, with any ending. The files stay
// sorted, so the first one, which LicenceOfIcons takes, is the same each time.
Paths LicencesOf(const std::filesystem::path& package) {
    Paths files = FilesIn(package);
    std::erase_if(files, [](const std::filesystem::path& file) {
        return !file.filename().string().starts_with("LICEN") && !file.filename().string().starts_with("licen");
    });
    return files;
}

// What Debian says of the packages whose fonts are used from where they are installed.
Paths CopyrightsOfSystemFonts(const std::filesystem::path& list) {
    if (!std::filesystem::exists(list)) return {};
    std::set<std::string> used;
    const base::Json fonts = base::ParseJson(ReadFile(list), list);
    for (const auto& [name, font] : fonts.items()) {
        // Shaped as the end of a line in a package's list. The slash before it and the line break
        // after it keep "fonts/A.ttf" from being found in "/myfonts/A.ttf" or "/fonts/A.ttf.gz".
        if (font.contains("system")) used.insert("/" + font["system"].get<std::string>() + "\n");
    }
    Paths copyrights;
    for (const auto& installed : FilesIn("/var/lib/dpkg/info")) {
        const std::string package = installed.stem();
        if (!package.starts_with("fonts-") || installed.extension() != ".list") continue;
        const std::string files = ReadFile(installed);
        const auto isIn = [&](const std::string& font) { return files.find(font) != files.npos; };
        if (std::ranges::any_of(used, isIn)) copyrights.push_back("/usr/share/doc/" + package + "/copyright");
    }
    return copyrights;
}

// What follows the line of the copyright is the same for all authors.
std::string TermsIn(const std::string& licence) {
    const size_t author = licence.find("Copyright"), end = licence.find("\n\n", author);
    return author == licence.npos || end == licence.npos ? "" : licence.substr(end);
}

// An icon set names its author and his licence, and leaves out the text.
std::string LicenceOfIcons(const std::filesystem::path& package, const Paths& packages) {
    const base::Json icons = base::ReadJson(package / "info.json");
    const std::string licence = icons["license"]["spdx"];
    for (const auto& other : packages) {
        const Paths files = LicencesOf(other);
        // A package without a licence file is passed over, and so the icon set never finds itself.
        if (files.empty() || base::ReadJson(other / "package.json").value("license", "") != licence) continue;
        const std::string terms = TermsIn(ReadFile(files[0]));
        if (!terms.empty()) return "Copyright (c) " + icons["author"]["name"].get<std::string>() + terms;
    }
    // Throws rather than leave the icon set in the list without its terms.
    throw Mistake(package / "info.json", 0, "no package has the text of the licence " + licence);
}

// Debian's files name the longer licences by where they lie.
std::string NamedLicences(const std::string& text) {
    constexpr std::string_view folder = "/usr/share/common-licenses/";
    // A set, so a licence that several packages point to is printed once, in order of name.
    std::set<std::string> files;
    for (size_t at = 0; (at = text.find(folder, at)) != text.npos; at++) {
        const auto isOfName = [](unsigned char letter) {
            return std::isalnum(letter) || letter == '-' || letter == '.';
        };
        // Takes the longest run of name letters and then steps back, so "GPL-3." at the end of a
        // sentence becomes "GPL-3". If no name follows the folder, the step back passes its last
        // slash, and the test of the length below drops it.
        size_t end = at + folder.size();
        while (end < text.size() && isOfName(text[end])) end++;
        while (!std::isalnum(static_cast<unsigned char>(text[end - 1]))) end--;  // the sentence's full stop
        if (end > at + folder.size()) files.insert(text.substr(at, end - at));
    }
    std::string all;
    for (const std::string& file : files) all += "\n\n=== " + file + "\n\n" + ReadFile(file);
    return all;
}

}  // namespace

// "licences.txt", beside all that the game reads: whoever hands the game on hands this on, too.
class LicenceStep : public Step {
public:
    std::string Name() const override { return "licences"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        const Paths packages = PackagesIn(folders.packages);
        if (packages.empty()) return {};
        const Paths copyrights = CopyrightsOfSystemFonts(folders.content / "settings/fonts.json");
        Paths reads = copyrights;
        for (const auto& package : packages) {
            for (const auto& file : LicencesOf(package)) reads.push_back(file);
            for (const char* file : {"package.json", "info.json"}) {
                if (std::filesystem::exists(package / file)) reads.push_back(package / file);
            }
        }
        const auto gather = [=](Output& output) { output.Publish("licences.txt", Gather(packages, copyrights)); };
        return {{"licences", reads, {}, {}, "", gather}};
    }

private:
    static std::string Gather(const Paths& packages, const Paths& copyrights) {
        std::string all = "The game's pictures and fonts contain open art. These are its authors and their licences.";
        for (const auto& package : packages) {
            const Paths licences = LicencesOf(package);
            all += "\n\n=== " + base::ReadJson(package / "package.json").value("name", "") + "\n\n";
            for (const auto& file : licences) all += ReadFile(file) + "\n";
            if (licences.empty()) all += LicenceOfIcons(package, packages);
        }
        // Kept apart from the packages' texts, as NamedLicences is to look for paths in these
        // alone.
        std::string ofDebian;
        for (const auto& file : copyrights) {
            ofDebian += "\n\n=== " + file.parent_path().filename().string() + "\n\n" + ReadFile(file);
        }
        return all + ofDebian + NamedLicences(ofDebian);
    }
};

static const Register<LicenceStep> licences;

}  // namespace content
