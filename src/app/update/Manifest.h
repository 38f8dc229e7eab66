#pragma once

#include <map>
#include <string>

#include "base/download.h"
#include "base/json.h"
#include "base/ref.h"

namespace Common {

// One version of the game's updatable data files: where they lie, and a checksum text for each. It keeps the
// document that it was read from, so that it can be written back with all that it doesn't understand.
class Manifest : public engine::Ref {
public:
    enum DownloadState : int { UNSTARTED, DOWNLOADING, DOWNLOADED };
    enum DiffKind : int { ADDED, DELETED, MODIFIED };

    struct Asset {
        std::string md5; // only ever compared with another manifest's
        std::string path;
        bool compressed = false; // a zip archive, unpacked after the download
        DownloadState downloadState = UNSTARTED;
    };
    struct AssetDiff {
        Asset asset;
        DiffKind type;
    };
    // All by key: a file's path below the package's address, and below the writable directory.
    using Assets = std::map<std::string, Asset>;
    using Difference = std::map<std::string, AssetDiff>;
    using DownloadUnits = std::map<std::string, engine::Downloader::Job>;

    Manifest() = default;
    explicit Manifest(const std::string& text);

    void parse(const std::string& text); // into a manifest that isn't loaded, it adds to what is there
    void clear();

    bool isLoaded() const { return m_loaded; }
    const std::string& getPackageUrl() const { return m_packageUrl; }
    const std::string& getVersion() const { return m_version; }
    const Assets& getAssets() const { return m_assets; }

    bool versionEquals(const Manifest& other) const; // or is above; one without a version is below all
    Difference genDiff(const Manifest& newer) const;

    engine::Downloader::Job unitOf(const std::string& key) const;
    void genResumeAssetsList(DownloadUnits& units) const;
    void setAssetDownloadState(const std::string& key, DownloadState state);
    void checkAssetDir() const;
    bool saveToFile(const std::string& path) const; // whole or not at all

private:
    void loadJson(const std::string& text);
    void parseVersion(const engine::json::Value& root);
    static Asset parseAsset(const std::string& key, const engine::json::Value& value);

    bool m_loaded = false;
    std::string m_packageUrl;
    std::string m_version;
    Assets m_assets;
    engine::json::Document m_document;
};

} // namespace Common
