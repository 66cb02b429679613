const isFileAddress = /^file:\/\//i

/** Only Windows has drives, and computers in a network that stand in front of the path. */
const toWindowsPath = (rest: string): string => {
  const path = rest.startsWith('/') ? rest.replace(/^\/(?=[a-z]:)/i, '') : `//${rest}`
  return path.replaceAll('/', '\\')
}

/** The files of a list in the form of "text/uri-list". Other addresses in it stay as they are. */
export const pathsOfList = (list: string, platform: NodeJS.Platform): string[] => {
  const lines = list.split(/\r?\n/).map((line) => line.trim())
  const paths = lines
    .filter((line) => line && !line.startsWith('#'))
    .map((line) => {
      if (!isFileAddress.test(line)) return line
      const rest = decodeURIComponent(line.slice('file://'.length))
      return platform === 'win32' ? toWindowsPath(rest) : rest
    })
  return [...new Set(paths.map((path) => path.trim()))]
}
