/** Packs the installed build for macOS in the form in which the update feed offers it. */
import { createWriteStream, lstatSync, mkdirSync, readdirSync, readFileSync, readlinkSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'
import { root } from '../lib/paths.mjs'

/**
 * Gives the archive. It has the application's links and the rights of its files: without them the signature wouldn't
 * hold, and nothing would start.
 * @param {string} build
 * @param {import('#shared/build').DesktopEnvironmentIdentity} identity
 * @param {Pick<import('./installed-build.mjs').Target, 'arch' | 'folder'>} target
 */
export const packMacUpdate = async (build, { environment, installerName, displayName }, { arch, folder }) => {
  const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
  const published = join(folder, 'updates', environment, `darwin_${arch}`)
  const file = join(published, `${installerName}-${version}.zip`)
  const archive = new ZipFile()
  /** @param {string} path */
  const add = (path) => {
    const name = relative(build, path).replaceAll(sep, '/')
    const facts = lstatSync(path)
    const { mode, mtime } = facts
    if (facts.isSymbolicLink()) archive.addBuffer(Buffer.from(readlinkSync(path)), name, { mode, mtime })
    else if (facts.isFile()) archive.addFile(path, name, { mode, mtime })
    else {
      archive.addEmptyDirectory(name, { mode, mtime })
      for (const inside of readdirSync(path)) add(join(path, inside))
    }
  }
  add(join(build, `${displayName}.app`))
  archive.end()
  mkdirSync(published, { recursive: true })
  await pipeline(archive.outputStream, createWriteStream(file))
  return file
}
