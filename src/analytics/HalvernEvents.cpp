/*
 * Turns a reply of the analytics service into records on the global dispatcher. send passes the
 * items of "content" one by one to Take, which publishes each under its type and gathers A/B
 * groups and content models in a Whole. If the reply belongs to an event sent alone, the gathered
 * pairs are then published once more as one list under that event's name.
 */
#include "analytics/HalvernEvents.h"

#include <algorithm>
#include <any>
#include <stdexcept>

#include "core/events/EventDispatcher.h"
#include "engine/data/Log.h"

namespace {

void Publish(const std::string& topic, std::any what) {
    Corvalen::Core::EventDispatcher<>::GlobalInstance().Publish(topic, {std::move(what)});
}

// A missing member throws, which ends the reading of the whole reply in send, not just of this
// item.
const Json& Member(const Json& item, const char* name) {
    const Json* member = item.Find(name);
    if (!member) throw std::runtime_error(std::string("no ") + name);
    return *member;
}

std::int64_t WholeNumber(const Json& item, const char* name) {
    const Json& member = Member(item, name);
    if (member.GetKind() != Json::Kind::Whole) throw std::runtime_error(std::string(name) + " is no whole number");
    return member.AsWhole();
}

struct Whole {
    Json groups = Json::Object(), models = Json::Object();  // of A/B tests, and of managed content
};

/// Publishes one item, and keeps what belongs to the answer as a whole.
void Take(const Json& item, Whole& whole) {
    const std::string& type = Member(item, "type").AsText();
    if (type == "cms") {
        const HalvernEvents::ContentManagement entry{Member(item, "model").AsText(), Member(item, "segment")};
        // A null model is gathered as an empty list, while the record published on its own keeps
        // the null.
        whole.models.Set(entry.Key, entry.Value.IsNull() ? Json::List() : entry.Value);
        Publish(type, entry);
    } else if (type == "tamsel") {
        // The test's name is itself the member's name: {"type":"tamsel","x":"b"} gives trial x and
        // group b.
        const auto trial = std::ranges::find_if(item.Members(), [](const Json::Member& member) { return member.name != "type"; });
        if (trial == item.Members().end()) return Log::Warning("The analytics service names no A/B test");
        whole.groups.Set(trial->name, trial->value);
        Publish(type, HalvernEvents::Tamsel{trial->name, trial->value.AsText()});
    } else if (type == "optimove") {
        Publish(type, HalvernEvents::Optimove{WholeNumber(item, "template_id"), WholeNumber(item, "end_date_ts")});
    } else if (type == "feature") {
        Publish(type, HalvernEvents::Feature{Member(item, "name").AsText(), Member(item, "value").AsText()});
    } else {
        Log::Warning("The analytics service answers with an unknown kind of content: {}", type);
    }
}

}  // namespace

void HalvernEvents::send(const Json& reply, const std::string& vipEventName) {
    const Json* content = reply.Find("content");
    Whole whole;
    try {
        if (!reply.IsObject() || (content && !content->IsList())) throw std::runtime_error("it is no list of content");
        if (content)
            for (const Json& item : content->Items()) Take(item, whole);
    } catch (const std::exception& fault) {
        // Items before the faulty one have already been published by now; the list for the single
        // event is not.
        return Log::Warning("The analytics service's answer can't be read: {}", fault.what());
    }
    Json& all = whole.groups;
    for (const Json::Member& model : whole.models.Members()) all.Set(model.name, model.value);
    // A reply without "content" still publishes an empty list for a single event. With "content"
    // from which nothing was gathered, such as one with "feature" items alone, no list is
    // published.
    if (vipEventName.empty() || (content && all.Size() == 0)) return;
    std::vector<HalvernResponseContent> list;
    for (const Json::Member& member : all.Members()) list.push_back({member.name, member.value});
    Publish(vipEventName, list);
}
