#include "armature/files/DataReaderHelper.h"

#include "armature/files/readers.h"
#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/folderOf.h"
#include "files/plist.h"

namespace engine::armature {

using Reader = bool (*)(std::string_view bytes, LoadContext& context);

static DataReaderHelper* readerHelper = nullptr;
static float positionScale = 1;
/// Goes on over a purge, so that no old load is taken for a new one.
static uint64_t lastLoadNumber = 0;

static Reader readerFor(const std::string& path) {
    static constexpr std::pair<std::string_view, Reader> readers[] = {
        {".xml", parseXml}, {".json", parseJson}, {".exportjson", parseJson}, {".csb", parseCsb}, {".c2b", parseC2b},
    };
    const std::string extension = FileUtils::getInstance()->getFileExtension(path);
    for (const auto& [known, reader] : readers) {
        if (extension == known) return reader;
    }
    return nullptr;
}

struct DataReaderHelper::LoadJob {
    void parse(decltype(LoadContext::findArmature) findArmature) {
        context = {};
        context.basePath = folderOf(fileName);
        context.positionScale = scale;
        context.findArmature = std::move(findArmature);
        readable = reader && !content.isNull() && reader(content.text(), context);
    }
    void parseOnMainThread() {
        parse([](const std::string& name) { return ArmatureDataManager::getInstance()->getArmatureData(name); });
    }
    void parseOnWorker() {
        parse([this](const std::string&) {
            needsOtherFiles = true;
            return nullptr;
        });
    }

    uint64_t number = 0;
    std::string fileName;
    Data content;
    Reader reader = nullptr;
    float scale = 1;
    bool autoLoadSpriteFiles = false;
    /// Otherwise the frame cache logs them.
    bool skipMissingSheets = false;
    std::string imagePath;
    std::string plistPath;

    LoadContext context;
    bool readable = false;
    /// It animates an armature that it doesn't hold. Only the main thread can look that up.
    bool needsOtherFiles = false;
};

DataReaderHelper* DataReaderHelper::getInstance() {
    if (!readerHelper) readerHelper = new DataReaderHelper;
    return readerHelper;
}

void DataReaderHelper::purge() {
    if (!readerHelper) return;
    const auto old = RefPtr<DataReaderHelper>::adopt(std::exchange(readerHelper, nullptr));
    // The scripts' callbacks go now, not at the end of the frame, when the scripts may be gone.
    old->_pendingAsyncLoads.clear();
}

void DataReaderHelper::setPositionScale(float scale) {
    positionScale = scale;
}

float DataReaderHelper::getPositionScale() {
    return positionScale;
}

std::shared_ptr<DataReaderHelper::LoadJob> DataReaderHelper::beginLoad(const std::string& filePath) {
    auto job = std::make_shared<LoadJob>();
    job->number = _files[filePath] = ++lastLoadNumber;
    job->fileName = filePath;
    job->content = FileUtils::getInstance()->getDataFromFile(filePath);
    job->reader = readerFor(filePath);
    job->scale = positionScale;
    job->autoLoadSpriteFiles = ArmatureDataManager::getInstance()->isAutoLoadSpriteSheets();
    return job;
}

void DataReaderHelper::loadFile(const std::string& filePath) {
    const auto known = _files.find(filePath);
    if (known != _files.end() && !_pendingAsyncLoads.contains(known->second)) return;
    const auto job = beginLoad(filePath);
    job->skipMissingSheets = job->reader != parseCsb;
    job->parseOnMainThread();
    handOver(*job);
}

void DataReaderHelper::loadFileAsync(const std::string& imagePath, const std::string& plistPath,
                                     const std::string& filePath, LoadCallback callback) {
    if (const auto known = _files.find(filePath); known != _files.end()) {
        const auto pending = _pendingAsyncLoads.find(known->second);
        if (pending != _pendingAsyncLoads.end()) return pending->second.push_back(std::move(callback));
        if (callback) callback(progress());
        return;
    }
    const auto job = beginLoad(filePath);
    job->imagePath = imagePath;
    job->plistPath = plistPath;
    _pendingAsyncLoads[job->number].push_back(std::move(callback));
    ++_totalAsyncLoads;
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO, [job] { job->parseOnWorker(); },
        [job] {
            if (readerHelper) readerHelper->finishAsyncLoad(*job);
        });
}

void DataReaderHelper::finishAsyncLoad(LoadJob& job) {
    const auto pending = _pendingAsyncLoads.extract(job.number);
    if (!pending) return;
    const RefPtr<DataReaderHelper> outlivesCallback = this;
    if (const auto file = _files.find(job.fileName); file != _files.end() && file->second == job.number) {
        if (job.needsOtherFiles) job.parseOnMainThread();
        handOver(job);
    }
    const float done = progress();
    for (const LoadCallback& callback : pending.mapped()) {
        if (callback && readerHelper == this) callback(done);
    }
    if (_pendingAsyncLoads.empty()) _totalAsyncLoads = 0;
}

float DataReaderHelper::progress() const {
    if (_pendingAsyncLoads.empty()) return 1;
    return static_cast<float>(_totalAsyncLoads - _pendingAsyncLoads.size()) / static_cast<float>(_totalAsyncLoads);
}

void DataReaderHelper::handOver(const LoadJob& job) {
    ArmatureDataManager& manager = *ArmatureDataManager::getInstance();
    const std::string& file = job.fileName;
    for (ArmatureData* data : job.context.armatures) manager.addArmatureData(data->name, data, file);
    for (AnimationData* data : job.context.animations) manager.addAnimationData(data->name, data, file);
    for (TextureData* data : job.context.textures) manager.addTextureData(data->name, data, file);
    if (!job.readable) {
        log("Armature file can't be read: %s%s", file.c_str(), job.context.problem.c_str());
        forgetFile(file);
    } else if (job.context.isEmpty()) {
        log("Armature file has no armature, animation or texture: %s", file.c_str());
    }

    if (!job.imagePath.empty() && !job.plistPath.empty())
        manager.addSpriteFrameFromFile(job.plistPath, job.imagePath, file);
    if (!job.autoLoadSpriteFiles) return;
    for (const std::string& path : job.context.sheetPaths) {
        const std::string plist = job.context.basePath + DisplayData::stripExtension(path) + ".plist";
        const bool skip = FileUtils::getInstance()->isFileExist(plist) ? IsParticlePlist(plist) : job.skipMissingSheets;
        if (!skip) manager.addSpriteFrameFromFile(plist, "", file);
    }
}

}  // namespace engine::armature
