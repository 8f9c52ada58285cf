/*
 * Shows the difference of two times as a signed, coloured text on a label, which is looked up on
 * first use and then kept.
 */
#include "src/client/ui/TimeDifferenceLabel.h"

#include "src/shared/core/Colors.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(TimeDifferenceLabel)

Label* TimeDifferenceLabel::GetLabel() {
    if (!label) label = Get<Label>();
    return label.Get();
}

void TimeDifferenceLabel::Initialize(int64_t time, int64_t baseTime) {
    const int64_t difference = time - baseTime;
    const Colors& colors = GetColors();
    // The sign is chosen here because the number below is made from the absolute value: 8750
    // against 10000 gives "-" and 1250.
    std::string text = difference < 0 ? "-" : difference > 0 ? "+" : "";
    GetLabel()->SetColor(
        difference < 0   ? colors.greenTimerColor
        : difference > 0 ? colors.redTimerColor
                         : colors.neutralTimerColor);
    GetLabel()->SetText(text.append(StringUtils::GetRunTimeString(std::abs(difference))));
}

}
