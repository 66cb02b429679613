import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { isEqual } from 'es-toolkit'
import type { SkillSummary } from '#shared/extensions'
import { folderOfKind, readSkillDir } from './skill-folder.ts'
import { SKILL_MD } from './skill-md.ts'
import { settleRenamed } from './skill-rename.ts'

/** Some disks note times only to two seconds: what changed last in such a moment may change again unseen. */
const COARSEST_TIME_MS = 2000

interface KnownSkill {
  readonly skill: SkillSummary | null
  /** Folders and files by whose times a change is noticed. */
  readonly watched: readonly string[]
  readonly times: readonly number[]
}

/** When each of them changed last, in its contents or in anything else. */
const timesOf = async (paths: readonly string[]): Promise<readonly number[]> => {
  const times = paths.map((path) =>
    stat(path).then(
      ({ mtimeMs, ctimeMs }) => [mtimeMs, ctimeMs],
      () => [0, 0],
    ),
  )
  return (await Promise.all(times)).flat()
}

/** A folder notes only what joins or leaves itself, not what happens in the folders below it. */
const foldersFrom = async (folder: string): Promise<readonly string[]> => {
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => null)
  if (!entries) return []
  const inside = entries.filter((entry) => entry.isDirectory()).map(({ name }) => join(folder, name))
  return [folder, ...(await Promise.all(inside.map(foldersFrom))).flat()]
}

/**
 * Reads skills as they are listed, and remembers them: lists are wanted often, and each skill is several files. What
 * people change by hand counts at once all the same.
 */
export class KnownSkills {
  readonly #known = new Map<string, KnownSkill>()

  /** Null for a folder that is no skill. Fails when its SKILL.md can't be read. */
  async read(dirPath: string, name: string): Promise<SkillSummary | null> {
    const known = this.#known.get(dirPath)
    if (known && isEqual(await timesOf(known.watched), known.times)) return known.skill
    this.#known.delete(dirPath)
    await settleRenamed(dirPath, name)
    const folders = Object.values(folderOfKind).map((folder) => foldersFrom(join(dirPath, folder)))
    const watched = [dirPath, join(dirPath, SKILL_MD), ...(await Promise.all(folders)).flat()]
    const times = await timesOf(watched)
    const skill = await readSkillDir(dirPath, name)
    if (Date.now() - Math.max(...times) > COARSEST_TIME_MS)
      this.#known.set(dirPath, { skill, watched, times })
    return skill
  }
}
