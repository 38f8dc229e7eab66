/*
 * Reads a JSON manifest into a map of assets, compares two manifests and writes one back. parse
 * lets loadJson read the text into m_document, from which parseVersion fills the address, version
 * and assets. Lookups and comparisons use the map, whereas saveToFile writes the document, so a
 * change of download state has to go into both. A new manifest given unreadable text ends up
 * without version or assets.
 */
#include "app/update/Manifest.h"

#include <rapidjson/prettywriter.h>

#include "base/files.h"
#include "base/log.h"
#include "base/text_bytes.h"
#include "core/FileOperation.h"

namespace json = engine::json;
using engine::Files;

namespace Common {

namespace {

constexpr char kDownloadState[] = "downloadState";

std::string textOf(const json::Value& object, std::string_view key, const std::string& otherwise) {
    const json::Value& value = json::member(object, key);
    return value.IsString() ? json::toText(value) : otherwise;
}

} // namespace

Manifest::Manifest(const std::string& text) {
    parse(text);
    // Says that a text was handled, not that it was valid; it is set after an empty one too. From
    // then on another parse clears the old fields first.
    m_loaded = true;
}

void Manifest::parse(const std::string& text) {
    loadJson(text);
    if (m_document.IsObject()) parseVersion(m_document);
}

void Manifest::clear() {
    if (!m_loaded) return;
    m_assets.clear();
    m_version.clear();
    m_packageUrl.clear();
    m_loaded = false;
}

void Manifest::loadJson(const std::string& text) {
    clear();
    // Parsing goes into a separate document, so a failure leaves m_document untouched.
    json::Document read;
    if (text.empty())
        engine::logLine("empty json data");
    else if (json::parse(text, read, "manifest"))
        m_document.Swap(read);
}

void Manifest::parseVersion(const json::Value& root) {
    m_packageUrl = textOf(root, "url", m_packageUrl);
    // unitOf joins address and key directly: without the slash, "files" and "data/a.zip" would
    // become "filesdata/a.zip".
    if (!m_packageUrl.empty() && !m_packageUrl.ends_with('/')) m_packageUrl += '/';

    const json::Value& version = json::member(root, "dataversion");
    // Only a JSON integer counts; a quoted "130" leaves the version as it was.
    if (version.IsInt()) m_version = std::to_string(version.GetInt());

    const json::Value& assets = json::member(root, "assets");
    if (!assets.IsObject()) return;
    for (const auto& asset : assets.GetObject()) {
        const std::string key = json::toText(asset.name);
        // try_emplace keeps the entry already there, so the first of two equal keys wins.
        if (asset.value.IsObject()) m_assets.try_emplace(key, parseAsset(key, asset.value));
    }
}

Manifest::Asset Manifest::parseAsset(const std::string& key, const json::Value& value) {
    const json::Value& state = json::member(value, kDownloadState);
    return {.md5 = textOf(value, "md5", ""),
            .path = textOf(value, "path", key),
            .compressed = json::member(value, "compressed").IsTrue(),
            .downloadState = state.IsInt() ? DownloadState(state.GetInt()) : UNSTARTED};
}

bool Manifest::versionEquals(const Manifest& other) const {
    // Compared as numbers, since as text "99" would rank above "130".
    if (engine::wholeNumber(m_version) >= engine::wholeNumber(other.m_version)) return true;
    engine::logLine("b->getVersion() = %s", other.m_version.c_str());
    return false;
}

Manifest::Difference Manifest::genDiff(const Manifest& newer) const {
    Difference difference;
    // Without a higher version nothing else is compared, so changed checksums under the same
    // version go unnoticed.
    if (versionEquals(newer)) return difference;
    for (const auto& [key, asset] : m_assets)
        if (!newer.m_assets.contains(key)) difference[key] = {asset, DELETED};
    // With own files a and b, and newer files b (other checksum) and c, the result is a DELETED, b
    // MODIFIED, c ADDED. A deleted entry carries the own asset, the others the newer one.
    for (const auto& [key, asset] : newer.m_assets) {
        const auto own = m_assets.find(key);
        if (own == m_assets.end())
            difference[key] = {asset, ADDED};
        else if (own->second.md5 != asset.md5)
            difference[key] = {asset, MODIFIED};
    }
    return difference;
}

engine::Downloader::Job Manifest::unitOf(const std::string& key) const {
    return {.url = m_packageUrl + key, .path = Files::writablePath() + key, .id = key};
}

void Manifest::genResumeAssetsList(DownloadUnits& units) const {
    // Units the caller already has in the map are kept as they are.
    for (const auto& [key, asset] : m_assets)
        if (asset.downloadState != DOWNLOADED && FileOperation::mayArrive(key))
            units.try_emplace(key, unitOf(key));
}

void Manifest::setAssetDownloadState(const std::string& key, DownloadState state) {
    const auto asset = m_assets.find(key);
    if (asset == m_assets.end()) return;
    asset->second.downloadState = state;

    // The document may lack "assets", and RapidJSON's operator[] needs an existing member.
    if (!json::member(m_document, "assets").IsObject()) return;
    for (auto& entry : m_document["assets"].GetObject()) {
        if (json::toText(entry.name) != key || !entry.value.IsObject()) continue;
        // AddMember appends without looking for the same name, so an existing number is changed in
        // place.
        if (json::member(entry.value, kDownloadState).IsInt())
            entry.value[kDownloadState].SetInt(state);
        else
            entry.value.AddMember(kDownloadState, static_cast<int>(state), m_document.GetAllocator());
    }
}

void Manifest::checkAssetDir() const {
    for (const auto& [key, asset] : m_assets)
        if (FileOperation::mayArrive(asset.path)) Files::makeFolders(Files::writablePath() + asset.path);
}

bool Manifest::saveToFile(const std::string& path) const {
    rapidjson::StringBuffer text;
    rapidjson::PrettyWriter<rapidjson::StringBuffer> writer(text);
    return m_document.Accept(writer) && Files::write(path, std::string(text.GetString()) + "\n");
}

} // namespace Common
