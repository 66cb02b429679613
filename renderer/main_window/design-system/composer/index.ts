/** Where people write what they want done. */
export { InputShell } from './input-shell.tsx'
export { ShellTextArea } from './shell-text-area.ts'
