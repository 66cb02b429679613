import { createHash } from 'node:crypto'
import { readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { decodeText } from '#main/node'
import type { RunSkill, SkillFileEntry, SkillSummary } from '#shared/extensions'
import { parseSkillMd, type SkillFiles } from './folders/index.ts'

/** Texts up to this size go to the assistant at once; it reads larger ones when it needs them. */
const MAX_TEXT_BYTES = 3000
const readable = /\.(?:md|markdown|txt|json|ya?ml|csv|xml|html)$/i
const BLOCKED_CONTROLS = 'norvanta-blocked-controls'

const namesIn = (value: unknown): readonly string[] =>
  typeof value === 'string' ? value.split(',').flatMap((name) => (name.trim() ? [name.trim()] : [])) : []

/** Large files aren't read for each run: their times tell that somebody has changed them. */
const versionOf = async (
  dirPath: string,
  body: string,
  entries: readonly SkillFileEntry[],
): Promise<string> => {
  const states = await Promise.all(
    entries.map(async ({ relPath, size }) => {
      const { mtimeMs } = await stat(join(dirPath, relPath))
      return [relPath, size, mtimeMs]
    }),
  )
  return createHash('sha256')
    .update(JSON.stringify([body, states]))
    .digest('hex')
}

/** Everything that the assistant needs to follow this skill. */
export const readForRun = async (
  { id, name, description, dirPath, source }: SkillSummary,
  { isChosen, isForGoal }: Pick<RunSkill, 'isChosen' | 'isForGoal'>,
  files: SkillFiles,
): Promise<RunSkill> => {
  const { body, extraMetadata } = await parseSkillMd(dirPath)
  const spokenOf = body.toLowerCase()
  const withText = async (file: SkillFileEntry): Promise<RunSkill['files'][number]> => {
    const isWanted =
      file.kind !== 'script' &&
      file.size <= MAX_TEXT_BYTES &&
      readable.test(file.name) &&
      spokenOf.includes(file.name.toLowerCase())
    if (!isWanted) return file
    const text = decodeText(await readFile(join(dirPath, file.relPath)))?.trim()
    return text ? { ...file, text } : file
  }
  const entries = await files.list(dirPath)
  return {
    id,
    name,
    description,
    dirPath,
    isChosen,
    isForGoal,
    isOwn: source === 'user',
    body,
    version: await versionOf(dirPath, body, entries),
    files: await Promise.all(entries.map(withText)),
    blockedControls: namesIn(extraMetadata[BLOCKED_CONTROLS]),
  }
}
