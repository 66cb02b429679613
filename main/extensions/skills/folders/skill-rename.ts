import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { renamePatiently } from '#main/node'
import type { SkillMdContents } from '#shared/extensions'
import { parseSkillMd, SKILL_MD, writeSkillMd } from './skill-md.ts'

/** The name of the new SKILL.md until its folder has the new name. */
export const RENAMED = '.norvanta-renamed'

/**
 * Gives a skill another name together with its other changes. The folder's new name decides: whoever is interrupted
 * before has the old skill, afterwards `settleRenamed` finishes the new one.
 */
export const writeRenamed = async (
  folder: string,
  renamed: string,
  contents: SkillMdContents,
): Promise<void> => {
  await writeSkillMd(join(folder, RENAMED), contents)
  await renamePatiently(folder, renamed)
  await settleRenamed(renamed, contents.name)
}

/** Finishes or forgets a change of name that was interrupted. */
export const settleRenamed = async (folder: string, name: string): Promise<void> => {
  const next = join(folder, RENAMED)
  const contents = await parseSkillMd(next).catch(() => null)
  if (contents?.name === name) await renamePatiently(join(next, SKILL_MD), join(folder, SKILL_MD))
  await rm(next, { recursive: true, force: true })
}
