/*
 * Loads assets by kind and address and shares one object among those who hold it. LoadAsset joins
 * a load under way or has Start read in the background; Finish then makes and records the asset,
 * and Deliver completes the waiting requests once the kind reports it ready. GetAsset reads and
 * finishes on the spot instead. The maps have no lock, so everything except the background read
 * must stay on one thread.
 */
#include "engine/content/Content.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <map>
#include <set>

#include "engine/base/Log.h"
#include "engine/content/AssetKind.h"
#include "engine/content/ContentIndex.h"
#include "engine/content/Template.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/Runtime.h"
#include "engine/object/Scene.h"

namespace Brastel {

namespace {

// Assets that stay loaded after their last reference is gone.
constexpr size_t KEPT_ASSETS = 24;

// One asset on its way, for all who asked meanwhile.
struct Loading {
    std::vector<std::shared_ptr<ContentLoadState>> requests;
    // Atomic, as the background read checks it from its own thread; shared, as the job may outlast
    // this entry.
    std::shared_ptr<std::atomic<int>> wanted = std::make_shared<std::atomic<int>>(0);
};

}

struct Content::Parts {
    using Key = std::pair<const AssetKind*, std::string>;

    std::shared_ptr<const ContentIndex> index;  // shared with the thread that reads
    // Weak, so that this map keeps nothing alive. The key holds the kind too: a Template and a
    // TemplateFile at one address are separate assets.
    std::map<Key, std::weak_ptr<void>> loaded;
    std::map<Key, Loading> loading;
    std::deque<std::shared_ptr<void>> kept;
    std::set<Key> reported;

    const ContentEntry* Find(const Key& key) {
        const ContentEntry* entry = index->Find(key.first->name, key.second);
        // A missing key is logged the first time only, however often it is asked for.
        if (!entry && reported.insert(key).second) {
            Log::Error("there is no " + std::string(key.first->name) + " \"" + key.second + "\"");
        }
        return entry;
    }

    std::shared_ptr<void> Finish(const Key& key, Content& content, const FinishAsset& finish) {
        std::shared_ptr<void> asset = finish(content);
        loaded[key] = asset;
        // The sprites of an atlas count as one.
        auto isSame = [&](const auto& other) {
            return !asset.owner_before(other) && !other.owner_before(asset);
        };
        if (std::ranges::none_of(kept, isSame)) kept.push_back(asset);
        // The 25th asset pushes out the one queued first, which is freed unless someone else holds
        // it.
        if (kept.size() > KEPT_ASSETS) kept.pop_front();
        return asset;
    }

    void Start(const Key& key, Content& content) {
        // Carries the closure from the read to the callback; it is still empty there if the read
        // was skipped.
        auto finish = std::make_shared<FinishAsset>();
        auto read = [key, finish, index = index, wanted = loading[key].wanted] {
            if (*wanted > 0) *finish = key.first->read(*index->Find(key.first->name, key.second));
        };
        Files::RunInBackground(read, [this, key, finish, &content](std::exception_ptr failure) {
            if (!failure && !*finish) {
                // All requests were released by then; there may be new ones.
                if (*loading[key].wanted > 0) return Start(key, content);
                loading.erase(key);
                return;
            }
            // GetAsset may have made the asset while the read ran. That one is then used, even if
            // the read failed, so that both callers share it.
            std::shared_ptr<void> asset = loaded[key].lock();
            try {
                if (failure) std::rethrow_exception(failure);
                if (!asset) asset = Finish(key, content, *finish);
            } catch (...) {
                Log::Error(
                    "can't load " + std::string(key.first->name) + " \"" + key.second +
                    "\": " + Log::CurrentException());
            }
            // Failures come here too: the requests complete with null rather than wait forever.
            Deliver(key, content, asset);
        });
    }

    void Deliver(const Key& key, Content& content, const std::shared_ptr<void>& asset) {
        auto isReady = key.first->isReady;
        // Tries again through the main thread's queue until the pictures are there; the captured
        // asset stays alive meanwhile. A null asset doesn't wait.
        if (asset && isReady && !isReady(*Find(key), content)) {
            return Runtime::Current().RunOnMainThread([=, this, &content] { Deliver(key, content, asset); });
        }
        // Taken out first, so that a request for this key made during Complete starts anew and
        // can't change the list being walked.
        Loading finished = std::move(loading[key]);
        loading.erase(key);
        for (const auto& request : finished.requests) request->Complete(asset);
    }
};

Content::Content() : parts(std::make_unique<Parts>()) {
    parts->index = std::make_shared<ContentIndex>(Folders::Content());
}

// Reads that are still queued are skipped.
Content::~Content() {
    // The jobs share these counters, so they see the zero even after the entries are gone.
    for (auto& [key, loading] : parts->loading) *loading.wanted = 0;
}

Content& Content::Current() { return Runtime::Current().Service<Content>(); }

std::shared_ptr<ContentLoadState> Content::LoadAsset(
    const std::type_info& pointerType, std::string_view address) {
    Parts::Key key(&AssetKind::Find(pointerType), address);
    auto request = std::make_shared<ContentLoadState>();
    auto found = parts->loaded.find(key);
    std::shared_ptr<void> asset = found == parts->loaded.end() ? nullptr : found->second.lock();
    // Without a load under way, both a living asset and an unknown address are answered through
    // the queue, the latter with null.
    if (!parts->loading.contains(key) && (asset || !parts->Find(key))) {
        Runtime::Current().RunOnMainThread([request, asset] { request->Complete(asset); });
        return request;
    }
    Loading& loading = parts->loading[key];
    loading.requests.push_back(request);
    request->wanted = loading.wanted;
    ++*loading.wanted;
    // Later requests join the first one's read. If that was skipped because all before them were
    // released, Start's callback reads again.
    if (loading.requests.size() == 1) parts->Start(key, *this);
    return request;
}

std::shared_ptr<void> Content::GetAsset(const std::type_info& pointerType, std::string_view address) {
    const AssetKind& kind = AssetKind::Find(pointerType);
    Parts::Key key(&kind, address);
    if (auto found = parts->loaded.find(key); found != parts->loaded.end()) {
        if (std::shared_ptr<void> asset = found->second.lock()) return asset;
    }
    try {
        // Neither a failure nor a placeholder is recorded, so the next call tries again.
        if (const ContentEntry* entry = parts->Find(key)) return parts->Finish(key, *this, kind.read(*entry));
    } catch (...) {
        Log::Error(
            "can't load " + std::string(kind.name) + " \"" + key.second + "\": " + Log::CurrentException());
    }
    return kind.placeholder ? kind.placeholder(key.second) : nullptr;
}

bool Content::HasAsset(const std::type_info& pointerType, std::string_view address) const {
    return parts->index->Find(AssetKind::Find(pointerType).name, address);
}

std::vector<std::string> Content::AssetAddresses(const std::type_info& pointerType) const {
    std::vector<std::string> addresses;
    for (const ContentEntry& entry : parts->index->Entries()) {
        if (entry.kind == AssetKind::Find(pointerType).name) addresses.push_back(entry.address);
    }
    return addresses;
}

ContentLoadHandle<Scene> Content::LoadScene(std::string_view address) {
    auto request = std::make_shared<ContentLoadState>();
    Load<Template>(address).OnCompleted([request](ContentLoadHandle<Template> loaded) {
        // Released while the template was loading: no scene is made.
        if (request->released) return;
        std::shared_ptr<Template> source = loaded.Result();
        if (!source) return request->Complete(nullptr);
        Scene& scene = Runtime::Current().AddScene(source->address);
        source->Instantiate(scene.Root());
        // The pointer doesn't own the scene's memory. When its last copy goes, the deleter removes
        // the scene, unless ref shows that it is already gone.
        request->Complete(std::shared_ptr<Scene>(&scene, [ref = Ref<Scene>(&scene)](Scene*) {
            if (ref) Runtime::Current().RemoveScene(*ref);
        }));
    });
    return ContentLoadHandle<Scene>(request);
}

// Assets that others still hold stay loaded and can be found again.
void Content::ReleaseUnused() { parts->kept.clear(); }

}
