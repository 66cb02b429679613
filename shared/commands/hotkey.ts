interface MacroInput {
  readonly command: string
}

/** The first macro that a quick-action button runs, with its place in the list. */
export const getMacroForHotkey = <Macro extends { readonly commands: readonly MacroInput[] }>(
  hotkey: MacroInput,
  macros: readonly Macro[],
): { readonly m: Macro; readonly index: number } | undefined => {
  const index = macros.findIndex(({ commands }) => commands.some(({ command }) => command === hotkey.command))
  const m = macros[index]
  return m && { m, index }
}
