#include "engine/objects/Tracked.h"

#include "engine/objects/CloneScope.h"
#include "engine/objects/Ref.h"

LifeMark* Tracked::Mark() const {
    if (!mark) mark = new LifeMark{const_cast<Tracked*>(this), 1};
    return mark;
}

void Tracked::MarkGone() {
    if (!mark) return;
    mark->object = nullptr;
    if (--mark->users == 0) delete mark;
    mark = nullptr;
}

RefBase::RefBase(void* target, const Tracked* tracked) {
    if (!tracked) return;
    this->target = target;
    mark = tracked->Mark();
    mark->users++;
    if (CloneScope::current) [[unlikely]]
        CloneScope::current->Made(*this);
}

RefBase::RefBase(const RefBase& other) : target(other.target), mark(other.mark) {
    if (!mark) return;
    mark->users++;
    if (CloneScope::current) [[unlikely]]
        CloneScope::current->Made(*this);
}

RefBase::RefBase(RefBase&& other) noexcept : target(other.target), mark(other.mark) {
    other.mark = nullptr;
    if (CloneScope::current && mark) [[unlikely]] {
        CloneScope::current->Ended(other);
        CloneScope::current->Made(*this);
    }
}

RefBase& RefBase::operator=(const RefBase& other) {
    if (this == &other) return *this;
    if (other.mark) other.mark->users++;
    Release();
    target = other.target;
    mark = other.mark;
    if (CloneScope::current && mark) [[unlikely]]
        CloneScope::current->Made(*this);
    return *this;
}

RefBase& RefBase::operator=(RefBase&& other) noexcept {
    if (this == &other) return *this;
    Release();
    target = other.target;
    mark = other.mark;
    other.mark = nullptr;
    if (CloneScope::current && mark) [[unlikely]] {
        CloneScope::current->Ended(other);
        CloneScope::current->Made(*this);
    }
    return *this;
}

void RefBase::Release() {
    if (!mark) return;
    if (CloneScope::current) [[unlikely]]
        CloneScope::current->Ended(*this);
    if (--mark->users == 0) delete mark;
    mark = nullptr;
}
