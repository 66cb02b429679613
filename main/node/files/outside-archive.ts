/**
 * Where the system itself finds a file of ours: it can't look into the archive of an installed build, which keeps such
 * files beside itself.
 */
export const outsideArchive = (path: string): string =>
  path.replace(/([\\/]app\.asar)(?=[\\/])/, '$1.unpacked')
