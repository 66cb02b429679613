/** The parts of a path with either separator; a separator at its end begins none. */
const partsOf = (path: string): string[] => path.split(/[\\/]/).filter(Boolean)

export const fileNameFromPath = (path: string): string => partsOf(path).at(-1) ?? path

/** In lower case and without its dot. A name that begins with its only dot has none. */
export const fileExtension = (path: string): string => {
  const name = fileNameFromPath(path)
  const dot = name.lastIndexOf('.')
  return dot > 0 ? name.slice(dot + 1).toLowerCase() : ''
}
