/*
 * Fetches the remote manifest, compares it with the local one, then downloads, unpacks and deletes
 * files to match. init sends the request; an update called before the answer is remembered and run
 * by loadRemoteManifest. The work then passes through setDownloadUnits and downloadWaitingUnits to
 * onSuccess and onError, and the last success leads to updateSucceed. m_waiting holds the units
 * that haven't arrived, while m_underWay counts started downloads without an outcome. loadLocal
 * has to come before update, as nothing can be compared without a local manifest.
 */
#include "app/update/AssetsUpdator.h"

#include "base/files.h"
#include "base/log.h"
#include "base/timers.h"
#include "base/transfer.h"
#include "core/FileOperation.h"
#include "core/Logger.h"
#include "engine/events.h"
#include "gamedata/DataVersion.h"
#include "gamedata/DebugSwitches.h"
#include "net/BuildAddresses.h"
#include "platform/SystemFeature.h"
#include "storage/ZipHelper.h"

using namespace engine;

namespace Common {

namespace {

constexpr char kManifest[] = "manifest/manifest.json";
constexpr char kTimeLimit[] = "time limit";
constexpr int kRequestSeconds = 30;
constexpr int64_t kLargestManifest = 4 << 20;

bool copyPackageManifest() {
    return FileOperation::copyData("manifest.json", "manifest");
}

} // namespace

AssetsUpdator* AssetsUpdator::create() {
    return make<AssetsUpdator>();
}

AssetsUpdator::~AssetsUpdator() {
    // The time limit's callback holds a plain this, so it must not outlive the object.
    Timers::stopAll(this);
}

bool AssetsUpdator::init() {
    m_requestUrl = genURL(SystemFeature::getPackageName(), SystemFeature::getChannelID(),
                          SystemFeature::getVersionNameExceptDot(), G_CurrentDataVersion);
    loadRemote();
    return true;
}

void AssetsUpdator::askAgain() {
    // A new answer replaces m_remote, in which the download callbacks look up their units with
    // at(), which throws for an unknown key. Hence no new request while downloads run.
    if (m_remoteState != Remote::Asked && m_underWay == 0) init();
}

std::string AssetsUpdator::genURL(const std::string& packageName, const std::string& channel,
                                  const std::string& versionCode, int dataVersion) {
    const std::string project = Debug::UpdateTest.isOn() ? "sorbeltolvantest" : "sorbeltolvan";
    return serviceAddresses().updateService + "/request.php?name=" + project + "&packagename=" + packageName +
           "&chanal=" + channel + "&versioncode=" + versionCode +
           "&dataversion=" + std::to_string(dataVersion);
}

// Whatever body arrives counts as the manifest; an error page simply has no version.
void AssetsUpdator::loadRemote() {
    m_remoteState = Remote::Asked;
    // Shared by the two callbacks below: receive fills it piece by piece, done reads it as a
    // whole.
    const auto text = std::make_shared<std::string>();
    auto transfer = std::make_unique<Transfer>();
    transfer->request.url = m_requestUrl;
    transfer->connectSeconds = 8;
    transfer->silentSeconds = 5;
    transfer->wholeSeconds = kRequestSeconds;
    transfer->mostBytes = kLargestManifest;
    transfer->receive = [text](std::string_view piece) {
        text->append(piece);
        return true;
    };
    transfer->done = [self = Ptr<AssetsUpdator>(this), text](int status, const std::string& error) {
        // If the time limit has already set Failed, the request has been reported, and this
        // outcome is dropped.
        if (self->m_remoteState != Remote::Asked) return;
        Timers::stop(self.get(), kTimeLimit);
        if (status < 0 || !error.empty())
            self->remoteFailed(error);
        else
            self->loadRemoteManifest(*text);
    };
    Timers::once(this, kTimeLimit, kRequestSeconds, [this](float) { remoteFailed("too slow"); });
    startTransfer(std::move(transfer));
}

void AssetsUpdator::loadRemoteManifest(const std::string& text) {
    Logger::log_info("download json :%s", text.c_str());
    m_remote = std::make_unique<Manifest>(text);
    // Must be set before update runs, because checkUpdate answers NoManifest in any other state.
    m_remoteState = Remote::Loaded;
    if (m_updateWanted) update();
}

void AssetsUpdator::remoteFailed(const std::string& reason) {
    Logger::log_error("curl err code = %s", reason.c_str());
    m_remoteState = Remote::Failed;
    NamedEvents::dispatch(kErrorConnect);
}

// A newer package brings its own configuration archive. That is copied first: the manifest vouches for it.
void AssetsUpdator::loadLocal() {
    if (!FileOperation::isFileExistInWRDir(kManifest)) copyPackageManifest();
    loadLocalManifest();
    // versionEquals also accepts a higher local version: local 120 stays against a packaged 110,
    // but gives way to a packaged 130.
    if (m_local->versionEquals(Manifest(Files::readText(kManifest)))) return;
    // If the archive can't be copied, the old manifest stays in place, and the next loadLocal sees
    // the same difference and tries again.
    if (FileOperation::copyData("sorbelmatch_game.db", "data") && copyPackageManifest()) loadLocalManifest();
}

void AssetsUpdator::loadLocalManifest() {
    m_local = std::make_unique<Manifest>(Files::readText(FileOperation::getPathInWRDir(kManifest)));
}

AssetsUpdator::Check AssetsUpdator::checkUpdate() {
    // Covers a request still open, a failed one and a loadLocal that hasn't run.
    if (m_remoteState != Remote::Loaded || !m_local) return NoManifest;
    m_difference = m_local->genDiff(*m_remote);
    return m_difference.empty() ? NothingNew : NewVersion;
}

void AssetsUpdator::update() {
    // Stays set from here on, so a manifest fetched later through askAgain starts its update
    // without another call. With NoManifest no event is sent here.
    m_updateWanted = true;
    const Check check = checkUpdate();
    if (check == NothingNew) NamedEvents::dispatch(kUpToDate);
    if (check == NewVersion) updateAsync();
}

void AssetsUpdator::updateAsync() {
    setDownloadUnits(m_difference);
    // A difference made of deletions alone needs no download and goes straight to the final steps.
    if (m_waiting.empty()) return updateSucceed();
    downloadWaitingUnits();
}

void AssetsUpdator::downloadWaitingUnits() {
    const Ptr<AssetsUpdator> self(this);
    const Downloader::Events events{
        .progress = [self](const auto& unit, int64_t, int64_t) { self->onProgress(unit); },
        .success = [self](const auto& unit) { self->onSuccess(unit); },
        .error = [self](const auto& unit, const std::string& reason) { self->onError(unit, reason); }};
    // A repeated call starts whatever is still in m_waiting, including units already on their way.
    // If one of 3 units fails, 2 remain counted, and the repeat adds 3, which makes 5 outcomes to
    // come.
    m_underWay += int(m_waiting.size());
    for (const auto& [key, unit] : m_waiting)
        Downloader::start(unit, events);
}

void AssetsUpdator::setDownloadUnits(const Manifest::Difference& difference) {
    m_waiting.clear();
    m_archives.clear(); // of an update that lacked a file
    for (const auto& [key, change] : difference) {
        if (change.type == Manifest::DELETED) continue;
        // The key becomes part of the path that is written to, so it is checked before a unit is
        // made from it. A refused key is reported and the rest go on.
        if (!FileOperation::mayArrive(key)) {
            NamedEvents::dispatch(kErrorUpdating);
            continue;
        }
        const Downloader::Job& unit = m_waiting[key] = m_remote->unitOf(key);
        if (!Files::makeFolders(ZipHelper::basename(unit.path))) NamedEvents::dispatch(kErrorUpdating);
    }
}

void AssetsUpdator::onProgress(const Downloader::Job& unit) {
    // Progress is told repeatedly, and setting the state walks through the document's assets, so
    // it is done just on the change.
    if (m_remote->getAssets().at(unit.id).downloadState != Manifest::DOWNLOADING)
        m_remote->setAssetDownloadState(unit.id, Manifest::DOWNLOADING);
}

void AssetsUpdator::onSuccess(const Downloader::Job& unit) {
    --m_underWay;
    // A unit that was started twice can succeed twice. The second success finds nothing to erase
    // and ends here; otherwise its archive would be listed again and updateSucceed could run
    // again.
    if (!m_waiting.erase(unit.id)) return;
    m_remote->setAssetDownloadState(unit.id, Manifest::DOWNLOADED);
    if (m_remote->getAssets().at(unit.id).compressed) m_archives.push_back(unit.path);
    if (m_waiting.empty()) updateSucceed();
}

void AssetsUpdator::onError(const Downloader::Job& unit, const std::string& reason) {
    // The unit stays in m_waiting for a repeat. The count drops before the event goes out, since a
    // listener may call downloadWaitingUnits in response.
    --m_underWay;
    logLine("AssetsUpdator : %s did not arrive: %s", unit.id.c_str(), reason.c_str());
    NamedEvents::dispatch(kErrorUpdating);
}

void AssetsUpdator::updateSucceed() {
    removeDeletedFiles();
    // Leaving before the manifest is saved keeps the old local version on disk, so a later
    // comparison still finds the update.
    if (!decompressDownloadedZip()) return;
    if (!m_remote->saveToFile(FileOperation::getPathInWRDir(kManifest)))
        return NamedEvents::dispatch(kErrorUpdating);
    logLine("======updateSucceed");
    // Listeners of kFinished read the version from localManifest, so the new one has to be in
    // place before the event.
    loadLocalManifest();
    NamedEvents::dispatch(kFinished);
}

// Files only: a key such as "data" or "." must not take the save with it.
void AssetsUpdator::removeDeletedFiles() const {
    for (const auto& [key, change] : m_difference) {
        if (change.type != Manifest::DELETED || !FileOperation::mayArrive(key)) continue;
        const std::string path = FileOperation::getPathInWRDir(key);
        if (!Files::isFolder(path)) Files::remove(path);
    }
}

bool AssetsUpdator::decompressDownloadedZip() {
    bool all = true;
    // Takes the list out of the member, so a later round doesn't meet the same archives again.
    for (const std::string& archive : std::exchange(m_archives, {})) {
        if (!ZipHelper::getInstance()->decompressZip(archive, "", true)) {
            all = false;
            NamedEvents::dispatch(kErrorDecompress);
        }
        // Removed even when unpacking failed; a new attempt has to download it again. The loop
        // still handles the remaining archives.
        Files::remove(archive);
    }
    return all;
}

} // namespace Common
