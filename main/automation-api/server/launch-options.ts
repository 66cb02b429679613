/** Reads an option of the command line, by any of its names. The last one counts. */
export const readLaunchOption = (names: readonly string[], args: readonly string[]): string | undefined => {
  let found: string | undefined
  for (const [index, arg] of args.entries()) {
    const name = names.find((one) => arg === one || arg.startsWith(`${one}=`))
    if (!name) continue
    const isOwnArgument = arg === name
    const value = isOwnArgument ? (args[index + 1] ?? '') : arg.slice(name.length + 1)
    if (!value.trim() || (isOwnArgument && value.startsWith('--')))
      throw new Error(`Missing value for ${name}`)
    found = value.trim()
  }
  return found
}
