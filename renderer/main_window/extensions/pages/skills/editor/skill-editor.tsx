import { isEqual } from 'es-toolkit'
import { type ReactNode, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, useParams } from 'react-router'
import { useBegunForm } from '#renderer/begun'
import { FieldName, StyledTextField, showMistakes } from '#renderer/design-system/fields'
import { Select } from '#renderer/design-system/kit'
import { MarkdownBodyEditor } from '#renderer/design-system/markdown-editor'
import { extensionKinds } from '#renderer/extensions/entries'
import { Governed } from '#renderer/extensions/governance'
import { useSkillsStore } from '#renderer/extensions/stores'
import { useWayUp } from '#renderer/navigation'
import { MAX_SKILL_DESCRIPTION_LENGTH, type SkillSummary } from '#shared/extensions'
import { EditorDialog, NameField } from '../../editor-dialog.tsx'
import { Choice, Two } from '../../field-parts.tsx'
import { useSkillContents } from '../use-skill-contents.ts'
import { SkillBestPracticesTips } from './best-practices-tips.tsx'
import { draftOf, emptyDraft, mistakesOf, type SkillDraft } from './draft.ts'
import { type Progress, saveDraft, UnusableFileError } from './save-draft.ts'
import { SkillFilesField } from './skill-files-field.tsx'

const templates = ['blank', 'form', 'navigate', 'summarize', 'type'] as const

interface SkillEditorProps {
  /** The one that is edited; without it a new one is made. */
  skill?: SkillSummary
  stored: SkillDraft
  /** For a skill that isn't begun from nothing. */
  origin?: {
    readonly title: string
    /** Comes before the fields, and has the files of the skill. */
    readonly children: ReactNode
    /** Adds what belongs to the skill, now that there is one. */
    onSaved(skill: SkillSummary): Promise<void>
    /** Leaves the editor. */
    onClose(): void
  }
}

/** Writes a skill, or changes one. Nothing is stored before it is saved, also none of its files. */
export const SkillEditor = ({ skill: editedSkill, stored, origin }: SkillEditorProps) => {
  const { t } = useTranslation()
  const goUp = useWayUp(extensionKinds.skill.path)
  const form = useRef<HTMLDivElement>(null)
  const about = [editedSkill?.id ?? null, stored]
  const [progress, setProgress] = useBegunForm<Progress>(
    'skill form',
    { skill: editedSkill, draft: stored },
    about,
  )
  const [state, setState] = useState<'editing' | 'refused' | 'saving' | 'failed'>('editing')
  /** The name of the file that keeps the skill from being saved. */
  const [unusableFile, setUnusableFile] = useState<string | null>(null)
  const [template, setTemplate] = useState<(typeof templates)[number]>('blank')
  const { skill, draft } = progress
  const change = (part: Partial<SkillDraft>) =>
    setProgress((now) => ({ ...now, draft: { ...now.draft, ...part } }))

  const mistakes = mistakesOf(draft, skill)
  const shown = state === 'refused' ? mistakes : { name: false, description: false, body: false }
  const templateBody = (template: (typeof templates)[number]) =>
    template === 'blank' ? '' : t(`common:skills.templates.${template}.body`)

  const save = async () => {
    if (Object.values(mistakes).includes(true)) {
      showMistakes(form.current, () => setState('refused'))
      throw new Error('The skill is not complete yet')
    }
    setState('saving')
    try {
      const saved = await saveDraft(progress, stored, setProgress)
      await origin?.onSaved(saved)
    } catch (error) {
      setState('failed')
      setUnusableFile(error instanceof UnusableFileError ? error.message : null)
      throw error
    }
  }
  const close = origin?.onClose ?? goUp

  return (
    <EditorDialog
      ref={form}
      title={origin?.title ?? t(editedSkill ? 'common:skills.editTitle' : 'common:skills.newTitle')}
      confirmButtonText={t('common:save')}
      isSaving={state === 'saving'}
      error={
        state === 'failed'
          ? unusableFile === null
            ? t('common:skills.editor.saveError')
            : t('common:skills.editor.fileError', { file: unusableFile })
          : undefined
      }
      hasChanges={!isEqual(draft, stored)}
      save={save}
      onClose={close}
    >
      {origin?.children}
      <SkillBestPracticesTips />
      <Two>
        <NameField
          // Whoever reviews something begins at its top.
          autoFocus={!origin}
          value={draft.name}
          kept={skill}
          placeholderName="new-skill"
          hasMistake={shown.name}
          onChange={(name) => change({ name })}
        />
        <StyledTextField
          fullWidth
          label={t('common:skills.editor.keywords')}
          value={draft.keywords}
          helperText={t('common:skills.editor.keywordsHint')}
          onChange={({ target }) => change({ keywords: target.value })}
        />
      </Two>
      <StyledTextField
        fullWidth
        multiline
        minRows={2}
        maxRows={6}
        label={t('common:description')}
        value={draft.description}
        error={shown.description}
        helperText={
          shown.description
            ? draft.description.trim()
              ? t('common:skills.editor.descriptionLength', { count: MAX_SKILL_DESCRIPTION_LENGTH })
              : t('common:skills.editor.descriptionMissing')
            : t('common:skills.editor.descriptionHint')
        }
        onChange={({ target }) => change({ description: target.value })}
      />
      <Choice
        label={t('common:skills.editor.activation')}
        options={(['auto', 'manual'] as const).map((value) => ({
          value,
          label: t(`common:skills.editor.${value}`),
          description: t(`common:skills.editor.${value}Hint`),
        }))}
        value={draft.activation}
        onChange={(activation) => change({ activation })}
      />
      {!editedSkill && !origin && (
        <div>
          <FieldName id="skill-template">{t('common:skills.templates.label')}</FieldName>
          <Select
            aria-labelledby="skill-template"
            options={templates.map((value) => ({
              value,
              label: t(`common:skills.templates.${value}.title`),
            }))}
            value={template}
            // Another one would take the place of what was written.
            disabled={draft.body !== templateBody(template)}
            onChange={(chosen) => {
              setTemplate(chosen)
              change({ body: templateBody(chosen) })
            }}
          />
        </div>
      )}
      <MarkdownBodyEditor
        label={t('common:skills.editor.body')}
        placeholder={t('common:skills.editor.bodyPlaceholder')}
        value={draft.body}
        error={shown.body}
        helperText={shown.body && t('common:skills.editor.bodyPlaceholder')}
        onChange={(body) => change({ body })}
      />
      {!origin && <SkillFilesField skill={skill} draft={draft} onChange={change} />}
    </EditorDialog>
  )
}

const useClose = () => useWayUp(extensionKinds.skill.path)

export const NewSkill = () => (
  <Governed extensionType="skill" onClose={useClose()}>
    <SkillEditor stored={emptyDraft} />
  </Governed>
)

/** The editor of a skill that there is, once its instructions are read. */
const StoredSkillEditor = ({ skill }: { skill: SkillSummary }) => {
  const contents = useSkillContents(skill.id)
  return contents && <SkillEditor skill={skill} stored={draftOf(skill, contents.body, contents.files)} />
}

/** The skill that the route names. */
export const EditedSkill = () => {
  const { skillId } = useParams()
  const { skills, isLoaded } = useSkillsStore()
  // While it is saved under another name, the editor still holds the old one.
  const [skill] = useState(() => skills.find(({ id }) => id === skillId))
  const found = skill ?? skills.find(({ id }) => id === skillId)
  const close = useClose()
  if (found)
    return (
      <Governed extensionType="skill" item={found} onClose={close}>
        <StoredSkillEditor skill={found} />
      </Governed>
    )
  return isLoaded && <Navigate replace to={extensionKinds.skill.path} />
}
