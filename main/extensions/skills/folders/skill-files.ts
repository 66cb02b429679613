import { copyFile, mkdir, rm, stat, writeFile } from 'node:fs/promises'
import { basename, join, normalize } from 'node:path'
import { MAX_SKILL_FILE_SIZE, type SkillFileEntry, type SkillFileKind } from '#shared/extensions'
import { filesBelow, folderOfKind, isThere, kindOf } from './skill-folder.ts'
import { SKILL_MD } from './skill-md.ts'

const nameOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1)

/** The name itself, or with the first number that no other file has. */
const freeFileName = async (folder: string, name: string): Promise<string> => {
  const end = name.lastIndexOf('.')
  const [base, extension] = end < 0 ? [name, ''] : [name.slice(0, end), name.slice(end)]
  let free = name
  for (let number = 2; await isThere(join(folder, free)); number++) free = `${base}-${number}${extension}`
  return free
}

/** The files that travel with a skill. */
export class SkillFiles {
  async list(dirPath: string): Promise<readonly SkillFileEntry[]> {
    const paths = (await filesBelow(dirPath)).filter((path) => path !== SKILL_MD)
    const entries = await Promise.all(
      paths.map(async (relPath) => {
        const size = await stat(join(dirPath, relPath)).then(
          (entry) => entry.size,
          () => 0,
        )
        return { relPath, name: nameOf(relPath), kind: kindOf(relPath), size }
      }),
    )
    return entries.sort(
      (one, other) => one.kind.localeCompare(other.kind) || one.name.localeCompare(other.name),
    )
  }

  async addFromPath(dirPath: string, sourcePath: string, kind: SkillFileKind): Promise<SkillFileEntry> {
    const source = await stat(sourcePath)
    if (!source.isFile()) throw new Error('Only files can be added to a skill.')
    return this.#add(dirPath, basename(sourcePath), kind, source.size, (path) => copyFile(sourcePath, path))
  }

  addContents(dirPath: string, name: string, kind: SkillFileKind, contents: string): Promise<SkillFileEntry> {
    const file = nameOf(name.replaceAll('\\', '/'))
    return this.#add(dirPath, file, kind, Buffer.byteLength(contents), (path) => writeFile(path, contents))
  }

  /** Null for a path that leads elsewhere, or to nothing. */
  async resolve(dirPath: string, relPath: string): Promise<string | null> {
    const path = relPath.replaceAll('\\', '/')
    if (path.includes('..')) return null
    const files = await filesBelow(dirPath)
    const found = normalize(path).replaceAll('\\', '/')
    return files.includes(found) ? join(dirPath, found) : null
  }

  async delete(dirPath: string, relPath: string): Promise<void> {
    const path = normalize(relPath.replaceAll('\\', '/')).replaceAll('\\', '/')
    // Windows and macOS take "skill.md" for the same file.
    if (relPath.includes('..') || path.toLowerCase() === SKILL_MD.toLowerCase())
      throw new Error('That file cannot be deleted.')
    const file = await this.resolve(dirPath, path)
    if (file) await rm(file, { force: true })
  }

  async #add(
    dirPath: string,
    name: string,
    kind: SkillFileKind,
    size: number,
    write: (path: string) => Promise<void>,
  ): Promise<SkillFileEntry> {
    if (size > MAX_SKILL_FILE_SIZE) throw new Error('That file is too large to add to a skill.')
    if (!Object.hasOwn(folderOfKind, kind) || ['', '.', '..'].includes(name))
      throw new Error('Invalid file destination.')
    const folder = folderOfKind[kind]
    await mkdir(join(dirPath, folder), { recursive: true })
    const free = await freeFileName(join(dirPath, folder), name)
    await write(join(dirPath, folder, free))
    return { relPath: `${folder}/${free}`, name: free, kind, size }
  }
}
