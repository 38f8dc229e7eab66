#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/update/Manifest.h"

namespace Common {

// Brings the data files in the writable directory up to the update service's manifest. The local manifest is
// written last, so an update that is cut off anywhere begins anew at the next start.
class AssetsUpdator : public engine::Ref {
public:
    // The outcomes, told as named events of the engine.
    static constexpr char kErrorConnect[] = "ERROR_CONNECT";
    static constexpr char kUpToDate[] = "ALREADY_UP_TO_DATE";
    static constexpr char kErrorUpdating[] = "ERROR_UPDATING";
    static constexpr char kErrorDecompress[] = "ERROR_DECOMPRESS";
    static constexpr char kFinished[] = "UPDATE_FINISHED";

    enum Check : int { NewVersion = 4, NothingNew = 6, NoManifest = 7 };

    static AssetsUpdator* create(); // asks for the remote manifest; the frames go on meanwhile
    ~AssetsUpdator() override;
    bool init();
    void askAgain(); // unless it is still busy

    static std::string genURL(const std::string& packageName, const std::string& channel,
                              const std::string& versionCode, int dataVersion);
    const std::string& getRemoteURL() const { return m_requestUrl; }

    void loadLocal(); // before the configuration archive is opened
    const Manifest* localManifest() const { return m_local.get(); }

    Check checkUpdate();
    void update();               // now, or as soon as the remote manifest has arrived
    void downloadWaitingUnits(); // again, after a failure

private:
    enum class Remote { Asked, Loaded, Failed };

    void loadLocalManifest();
    void loadRemote();
    void loadRemoteManifest(const std::string& text);
    void remoteFailed(const std::string& reason);

    void updateAsync();
    void setDownloadUnits(const Manifest::Difference& difference);
    void onProgress(const engine::Downloader::Job& unit);
    void onSuccess(const engine::Downloader::Job& unit);
    void onError(const engine::Downloader::Job& unit, const std::string& reason);
    void updateSucceed();
    void removeDeletedFiles() const;
    bool decompressDownloadedZip();

    std::string m_requestUrl;
    Remote m_remoteState = Remote::Asked;
    bool m_updateWanted = false;
    std::unique_ptr<Manifest> m_local;
    std::unique_ptr<Manifest> m_remote;
    Manifest::Difference m_difference;
    Manifest::DownloadUnits m_waiting;
    int m_underWay = 0;                  // downloads
    std::vector<std::string> m_archives; // downloaded, in the order of arrival
};

} // namespace Common
