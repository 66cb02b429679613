import { join } from 'node:path'
import type { ActiveSkill } from '../../tools/index.ts'
import { realPathOf } from './real-path.ts'
import { statSafe } from './user-files.ts'

/**
 * The file that a path such as "/skills/letters/references/tone.md" means. The skills lie among Norvanta's own
 * things, where nothing else is read; and only those that the run follows.
 */
export const resolveSkillFile = async (
  skills: readonly Pick<ActiveSkill, 'name' | 'dirPath'>[],
  path: string,
): Promise<string | null> => {
  const [, name, relPath = ''] = /^\/skills\/([^/]+)\/(.+)$/.exec(path.trim().replaceAll('\\', '/')) ?? []
  const skill = skills.find((one) => one.name === name)
  if (!skill) return null
  const [folder, file] = await Promise.all([
    realPathOf(skill.dirPath),
    realPathOf(join(skill.dirPath, relPath)),
  ])
  return file.startsWith(join(folder, '/')) && (await statSafe(file))?.isFile() ? file : null
}
