// The engine's own plain looks, in the grammar of Theme.h. Games load theirs over it.
#pragma once

#include <string_view>

namespace Brastel {

// An entry with a base states only what differs from it: "main button pressed" has its own colour,
// lip and gloss, its lip colour from "main button" and its radius from "button". Every base stands
// above the entries that use it, and so do the colours used by name. A word at the end, such as
// "hovered" or "on", marks the look for a state. The disabled main and danger buttons build on
// "button disabled", so they lose their green and red. Labels start with the style "body", so that
// name has to stay.
inline constexpr std::string_view DEFAULT_THEME = R"(
<Theme>
    <Color name="white" value="#ffffff"/>
    <Color name="black" value="#000000"/>
    <Color name="clear" value="#00000000"/>
    <Color name="night" value="#130c2b"/>
    <Color name="glass" value="#130c2bc7"/>
    <Color name="row" value="#22164a"/>
    <Color name="quiet" value="#2b1c58"/>
    <Color name="violet" value="#7f2aff"/>
    <Color name="green" value="#00d45a"/>
    <Color name="red" value="#ff004a"/>
    <Color name="pale" value="#b8a6e8"/>

    <Text name="" family="League Spartan" weight="600" size="22"/>
    <Text name="body" base=""/>
    <Text name="note" base="" size="19" color="pale"/>
    <Text name="strong" base="" weight="800" size="24"/>
    <Text name="title" base="" weight="800" size="32"/>
    <Text name="button" base="" weight="900" size="24"/>
    <Text name="input" base="" size="22"/>
    <Text name="placeholder" base="" size="22" color="#8e7cc3"/>
    <Text name="tab" base="" weight="800" color="pale"/>
    <Text name="tab on" base="tab" color="white"/>

    <Box name="plain"/>
    <Box name="veil" color="#0e0920b0"/>
    <Box name="panel" color="glass" radius="26"/>
    <Box name="dialog" color="#1b1240" radius="26" shadow="60" shadowDrop="12" shadowColor="#07041499"/>
    <Box name="row" color="row" radius="18"/>
    <Box name="row hovered" base="row" color="#2a1c5a"/>
    <Box name="row pressed" base="row" color="#33236b"/>
    <Box name="button" color="violet" radius="18" lip="6" lipColor="#5500d4" gloss="0.14"/>
    <Box name="button hovered" base="button" color="#8f45ff"/>
    <Box name="button pressed" base="button" color="#7424ec" lip="2" gloss="0"/>
    <Box name="button disabled" base="button" color="#4b3a86" gloss="0" alpha="0.6"/>
    <Box name="main button" base="button" color="green" lipColor="#008f3d"/>
    <Box name="main button hovered" base="main button" color="#1be36f"/>
    <Box name="main button pressed" base="main button" color="#00bf51" lip="2" gloss="0"/>
    <Box name="main button disabled" base="button disabled"/>
    <Box name="danger button" base="button" color="red" lipColor="#b30038"/>
    <Box name="danger button hovered" base="danger button" color="#ff2463"/>
    <Box name="danger button pressed" base="danger button" color="#e00041" lip="2" gloss="0"/>
    <Box name="danger button disabled" base="button disabled"/>
    <Box name="quiet button" base="button" color="#463389" lipColor="#2f2163" gloss="0"/>
    <Box name="quiet button hovered" base="quiet button" color="#5541a0"/>
    <Box name="quiet button pressed" base="quiet button" color="#3b2a78" lip="2"/>
    <Box name="tab" color="quiet" radius="16"/>
    <Box name="tab hovered" base="tab" color="#362470"/>
    <Box name="tab pressed" base="tab" color="#231647"/>
    <Box name="tab on" base="tab" color="violet"/>
    <Box name="tab disabled" base="tab" alpha="0.45"/>
    <Box name="input" color="#0e0920" radius="14" border="2" borderColor="#3b2a78"/>
    <Box name="input on" base="input" borderColor="violet"/>
    <Box name="input disabled" base="input" alpha="0.5"/>
    <Box name="track" color="#0e0920" radius="8"/>
    <Box name="fill" color="green" radius="8"/>
    <Box name="handle" color="white" radius="16" lip="3" lipColor="#a593d8"/>
    <Box name="handle pressed" base="handle" color="#d9ccff"/>
    <Box name="check" color="quiet" radius="12" border="2" borderColor="#5b45a8"/>
    <Box name="check on" base="check" color="violet" borderColor="violet"/>
    <Box name="check disabled" base="check" alpha="0.5"/>
    <Box name="list" color="#1b1240" radius="16" border="2" borderColor="#3b2a78" shadow="30" shadowDrop="6"/>
    <Box name="caret" color="white" radius="1.5"/>
    <Box name="scroll bar" color="#ffffff40" radius="3"/>

    <Spacing name="dialog" padding="28 24" spacing="16"/>
    <Spacing name="list" padding="0" spacing="12"/>
    <Spacing name="row" padding="16 10" spacing="14"/>
    <Spacing name="tight" padding="0" spacing="4"/>
</Theme>
)";

}
