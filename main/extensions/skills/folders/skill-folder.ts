import { lstat, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { SkillFileKind, SkillSummary } from '#shared/extensions'
import { RefusedSkillError } from '../refused-skill.ts'
import { parseSkillMd, SKILL_MD } from './skill-md.ts'

/** The folder of a skill in which files of a kind belong. */
export const folderOfKind = {
  reference: 'references',
  script: 'scripts',
  asset: 'assets',
} as const satisfies Record<SkillFileKind, string>

/** Tells the use of a skill's file by the folder in which it lies. */
export const kindOf = (relPath: string): SkillFileKind => {
  const [first] = relPath.split('/')
  return first === folderOfKind.reference ? 'reference' : first === folderOfKind.script ? 'script' : 'asset'
}

export const isThere = (path: string): Promise<boolean> =>
  lstat(path).then(
    () => true,
    () => false,
  )

/**
 * The paths of all files below a folder, with "/" between their parts. Links count as if they weren't there: in a
 * skill that is shared or exported one would carry somebody's private file away.
 */
export const filesBelow = async (folder: string, prefix = ''): Promise<readonly string[]> => {
  const entries = await readdir(join(folder, prefix), { withFileTypes: true })
  const found = await Promise.all(
    entries.map(async (entry) => {
      const path = prefix + entry.name
      if (entry.isDirectory()) return filesBelow(folder, `${path}/`)
      return entry.isFile() ? [path] : []
    }),
  )
  return found.flat()
}

const holdsFiles = (folder: string): Promise<boolean> =>
  filesBelow(folder).then(
    (files) => files.length > 0,
    () => false,
  )

/** One skill as it is listed; null for a folder that is none. Fails when its SKILL.md can't be read. */
export const readSkillDir = async (dirPath: string, name: string): Promise<SkillSummary | null> => {
  const skillMdPath = join(dirPath, SKILL_MD)
  if (!(await isThere(skillMdPath))) return null
  const contents = await parseSkillMd(dirPath)
  if (!contents.name || !contents.description) return null
  const { extraFrontmatter: _front, extraMetadata: _metadata, body: _body, ...facts } = contents
  const [hasScripts, hasReferences, hasAssets] = await Promise.all([
    holdsFiles(join(dirPath, folderOfKind.script)),
    holdsFiles(join(dirPath, folderOfKind.reference)),
    holdsFiles(join(dirPath, folderOfKind.asset)),
  ])
  return {
    ...facts,
    id: name,
    name,
    dirPath,
    skillMdPath,
    hasScripts,
    hasReferences: hasReferences || hasAssets,
  }
}

/** The folder itself, or the first one inside it, that holds a skill. */
export const locateSkillDir = async (folder: string): Promise<string> => {
  const entries = await readdir(folder, { withFileTypes: true })
  const inside = entries.filter((entry) => entry.isDirectory()).map(({ name }) => join(folder, name))
  for (const one of [folder, ...inside]) if (await isThere(join(one, SKILL_MD))) return one
  throw new RefusedSkillError('noSkillMd', 'No SKILL.md found. A skill must contain a SKILL.md file.')
}
