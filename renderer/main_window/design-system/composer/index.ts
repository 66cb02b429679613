/** Where people write what they want done. */
export { ChipRow, QuietPill, RemovableChip, StaticPill } from './chips.tsx'
export { InputShell } from './input-shell.tsx'
export { onEnter } from './on-enter.ts'
export { ShellTextArea } from './shell-text-area.ts'
