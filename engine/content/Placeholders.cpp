#include "engine/content/Placeholders.h"

namespace Brastel::Placeholders {

std::shared_ptr<Template> MakeTemplate(const std::string& address) {
    std::unique_ptr<Object> holder = Object::MakeDetached("template");
    Object::Make(*holder, "missing " + address);
    return std::make_shared<Template>(address, std::move(holder));
}

}
