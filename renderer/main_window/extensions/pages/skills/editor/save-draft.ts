import { attachmentDisplayName } from '#renderer/context'
import { useSkillsStore } from '#renderer/extensions/stores'
import type { SkillSummary } from '#shared/extensions'
import { contentsOf, type SkillDraft } from './draft.ts'

/** A file that can't join the skill. Its message is the file's name. */
export class UnusableFileError extends Error {}

export interface Progress {
  /** The skill as it is stored by now. */
  skill: SkillSummary | undefined
  draft: SkillDraft
}

/**
 * Stores a draft with its files. After each step it tells how far that went, so that whoever tries again after a
 * failure gets no second skill and no file twice.
 */
export const saveDraft = async (
  { skill, draft }: Progress,
  saved: SkillDraft,
  tell: (progress: Progress) => void,
): Promise<SkillSummary> => {
  const { createSkill, updateSkill, addFile, deleteFile } = useSkillsStore.getState()
  const contents = contentsOf(draft, skill)
  const stored = await (skill ? updateSkill({ ...contents, id: skill.id }) : createSkill(contents))
  let rest = { ...draft, name: stored.name }
  tell({ skill: stored, draft: rest })
  const isKept = (relPath: string) => draft.files.some((file) => file.relPath === relPath)
  for (const { relPath } of saved.files) if (!isKept(relPath)) await deleteFile(stored.id, relPath)
  for (const file of draft.addedFiles) {
    await addFile(stored.id, file.path, file.kind).catch((error: unknown) => {
      throw new UnusableFileError(attachmentDisplayName(file.path), { cause: error })
    })
    rest = { ...rest, addedFiles: rest.addedFiles.filter((other) => other !== file) }
    tell({ skill: stored, draft: rest })
  }
  return stored
}
