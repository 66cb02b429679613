/**
 * The arguments that people write in one line. What stands in quotes may hold blanks. Backslashes are nothing
 * special, or the paths of Windows would lose theirs.
 */
export const splitArguments = (line: string): string[] =>
  (line.match(/(?:"[^"]*"|'[^']*'|\S)+/g) ?? []).map((word) =>
    word.replace(/"([^"]*)"|'([^']*)'/g, (_quoted, inDouble, inSingle) => inDouble ?? inSingle),
  )

const quote = (argument: string): string => {
  if (/^[^\s"']+$/.test(argument)) return argument
  if (!argument.includes('"')) return `"${argument}"`
  if (!argument.includes("'")) return `'${argument}'`
  return argument.replace(/"+|[^"]+/g, (part) => (part.startsWith('"') ? `'${part}'` : `"${part}"`))
}

/** The line that `splitArguments` makes the same arguments of. */
export const joinArguments = (args: readonly string[]): string => args.map(quote).join(' ')
