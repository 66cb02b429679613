import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Note } from '#renderer/design-system/notices'
import { useSkillsStore } from '#renderer/extensions/stores'
import { useSkillGenerationStore } from '#renderer/extensions/teaching'
import { publish } from '#shared/events'
import type { SkillDraft, SkillDraftReference, SkillSummary } from '#shared/extensions'
import { STEPS_FILE_NAME } from '#shared/limits'
import { MOST_RECORDED_STEPS } from '#shared/recorder'
import { emptyDraft } from '../editor/draft.ts'
import { SkillEditor } from '../editor/skill-editor.tsx'
import { CandidateFiles } from './candidate-files.tsx'

const Text = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.875rem;
  text-wrap: pretty;
`

const Origin = styled(EasyButton)`
  align-self: start;
  max-width: 100%;
`

/** Adds the chosen files to the new skill. Gives the names of those that can't be. */
const addFiles = async (
  skillId: string,
  files: readonly SkillDraftReference[],
): Promise<readonly string[]> => {
  const failed: string[] = []
  for (const { sourcePath, kind, name } of files)
    await useSkillsStore
      .getState()
      .addFile(skillId, sourcePath, kind)
      .catch((error: unknown) => {
        console.error('A file of a new skill could not be added:', error)
        failed.push(name)
      })
  return failed
}

interface TeachSkillDialogProps {
  draft: SkillDraft
  /** The draft is saved, or nobody wants it. */
  onClose(): void
}

/** Has the person review a skill that the model has made of what they did, before anything is stored. */
export const TeachSkillDialog = ({ draft, onClose }: TeachSkillDialogProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { sourceSessionId, sourceTitle, stepsJson, references } = draft
  const [files, setFiles] = useState(references)
  const [included, setIncluded] = useState<ReadonlySet<string>>(
    () => new Set(references.flatMap(({ id, recommendedInclude }) => (recommendedInclude ? [id] : []))),
  )
  const [stored] = useState(() => ({
    ...emptyDraft,
    name: draft.name,
    description: draft.description,
    keywords: draft.keywords.join(', '),
    activation: draft.activation,
    body: draft.body,
  }))

  const complete = async ({ id }: SkillSummary) => {
    // Before the others: the instructions name it, and one of those may be called the same.
    if (stepsJson)
      await useSkillsStore
        .getState()
        .addFileContents(id, STEPS_FILE_NAME, 'reference', stepsJson)
        .catch((error: unknown) => console.error('The steps of a new skill could not be added:', error))
    const failed = await addFiles(
      id,
      files.filter((file) => included.has(file.id)),
    )
    if (failed.length > 0)
      publish('alertError', { message: t('common:skills.teach.filesError', { files: failed.join(', ') }) })
    publish('alertSuccess', { message: t('common:skills.teach.saved') })
    // Also when the person saves it on the way to something else, and the review isn't closed.
    void useSkillGenerationStore.getState().discard(draft.draftId)
  }
  return (
    <SkillEditor
      stored={stored}
      origin={{
        title: t('common:skills.teach.heading'),
        onSaved: complete,
        onClose,
        children: (
          <>
            <Text>{t('common:skills.teach.subheading')}</Text>
            <Origin
              startIcon="ai"
              onClick={() => void navigate(`/ai-history/${encodeURIComponent(sourceSessionId)}`)}
            >
              {t('common:skills.teach.fromRun', { title: sourceTitle })}
            </Origin>
            {draft.isCut && (
              <Note tone="warning">
                {t('common:skills.teach.endMissing', { count: MOST_RECORDED_STEPS })}
              </Note>
            )}
            {files.length > 0 && (
              <CandidateFiles files={files} included={included} onAdd={setFiles} onInclude={setIncluded} />
            )}
            {stepsJson && <Text>{t('common:skills.teach.stepsKept')}</Text>}
          </>
        ),
      }}
    />
  )
}
