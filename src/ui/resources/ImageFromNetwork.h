#pragma once

#include <map>
#include <string>

#include "base/http.h"
#include "engine/texture.h"

// Pictures from the web, each under a tag. One that has arrived also shows on the running scene. A
// request that fails is sent again after a pause, which grows.
class ImageFromNetwork : public engine::Ref {
public:
    static ImageFromNetwork* getInstance();

    void addRequest(const std::string& tag, const std::string& url); // takes the place of the tag's last one
    engine::Texture2D* getFixedIdTexture(const std::string& tag) const; // null until it has arrived

private:
    struct NetworkImageInfo {
        std::string url;
        engine::Ptr<engine::Texture2D> texture;
        float pause = 0; // seconds before the next try
    };

    void doHttpRequest(const std::string& url, const std::string& tag);
    void onHttpRequestImageCompleted(const engine::HttpResponse& response);
    void requestAgain(const engine::HttpRequest& failed, NetworkImageInfo& image);

    std::map<std::string, NetworkImageInfo> m_images; // by tag
};
