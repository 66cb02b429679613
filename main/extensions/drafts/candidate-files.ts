import { stat } from 'node:fs/promises'
import { basename, extname, isAbsolute, normalize } from 'node:path'
import type { AiHistorySession } from '#shared/ai-history'
import { SKILL_SCRIPTS, type SkillDraftReference, type SkillFileKind } from '#shared/extensions'
import { contentOf, stepsOf } from './taught-session.ts'

const MOST_FILES = 12
const address = /^(?:https?|ftp|data|blob):/i

/** A file of a run that could travel with the skill, before anybody has judged it. */
export type CandidateReferenceFile = Pick<SkillDraftReference, 'id' | 'sourcePath' | 'name' | 'label'> & {
  readonly origin: 'attached' | 'generated'
}

export const kindOfFile = (name: string): SkillFileKind =>
  SKILL_SCRIPTS.includes(extname(name).toLowerCase()) ? 'script' : 'reference'

const isFile = async (path: string): Promise<boolean> => {
  try {
    return (await stat(path)).isFile()
  } catch {
    return false
  }
}

/** The files that the run has read or made and that are still there. */
export const enumerateCandidateFiles = async (
  session: AiHistorySession,
): Promise<readonly CandidateReferenceFile[]> => {
  const found: { path: string; origin: CandidateReferenceFile['origin']; label: string }[] = [
    ...contentOf(session).flatMap(({ kind, url, label }) =>
      kind === 'observed' && url
        ? [{ path: url, origin: 'attached' as const, label: label || 'Input you provided' }]
        : [],
    ),
    ...stepsOf(session).flatMap(({ producedFilePath, producedIsDirectory, resultSummary, title }) =>
      producedFilePath && !producedIsDirectory
        ? [
            {
              path: producedFilePath,
              origin: 'generated' as const,
              label: resultSummary || title || 'File the run produced',
            },
          ]
        : [],
    ),
  ]
  const files = new Map<string, CandidateReferenceFile>()
  for (const { path, origin, label } of found) {
    if (files.size === MOST_FILES) break
    const sourcePath = normalize(path)
    if (address.test(path) || !isAbsolute(path) || files.has(sourcePath) || !(await isFile(sourcePath)))
      continue
    const id = `f${files.size + 1}`
    files.set(sourcePath, { id, sourcePath, name: basename(sourcePath), origin, label })
  }
  return [...files.values()]
}
