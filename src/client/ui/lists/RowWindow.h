// Rows of one height in a list of any length, of which only those in view exist. While the list is scrolled,
// the views that leave it show what comes in at the other end. LongList.h gives them records.
//
// It stands somewhere in the content of a ScrollView, and copies its first child.
#pragma once

#include <functional>

#include "engine/widgets/LayoutGroup.h"

namespace Brastel {

class ScrollView;

class RowWindow final : public LayoutGroup {
public:
    using Bind = std::function<void(Object& view, int row)>;

    void SetBind(Bind value) { bind = std::move(value); }
    void SetCount(int value);  // fills all views anew
    void Extend(int value);    // more rows below; those that are seen stay as they are
    int Count() const { return count; }

    // The views that stand for a row at the moment, from the top.
    struct View {
        Ref<Object> object;
        int row = NONE;
    };
    const std::vector<View>& Views();

    void OnCreate() override;
    void OnEnable() override;
    void LateUpdate() override;

    SizeWish Measure(Axis axis) override;
    void ArrangeChildren(Axis axis) override;

private:
    DESCRIBED_PRIVATELY(RowWindow)
    static constexpr int NONE = -1;

    int Columns() const;
    float LineHeight() const { return rowHeight + spacing.y; }
    void ShowRows();
    View& FindFreeView();

    // Rows stand side by side where more than one of this width fits in, and share what is left over. 0: one.
    float columnWidth = 0;
    Ref<Object> emptyGo;  // seen while there are no rows

    int count = 0;
    Bind bind;
    std::vector<View> views;
    float rowHeight = 0;
    bool isStale = true;
    int firstLine = 0, endLine = 0;  // that have views
};
DESCRIBE_DERIVED(RowWindow, LayoutGroup, columnWidth, emptyGo)

}
