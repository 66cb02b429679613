import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { EntryActions } from '#renderer/extensions/entries'
import { useSkillsStore } from '#renderer/extensions/stores'
import { publish } from '#shared/events'
import type { SkillSummary } from '#shared/extensions'
import { useSharingActions } from '../sharing/use-sharing-actions.ts'
import { tellFailure } from '../tell-failure.ts'
import { shareSkillPath, skillEditorPath } from './paths.ts'

interface SkillRowActionsProps {
  skill: SkillSummary
  onDeleted?(): void
}

/** What can be done with one skill. */
export const SkillRowActions = ({ skill, onDeleted }: SkillRowActionsProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { id } = skill
  const sharing = useSharingActions('skill', skill, shareSkillPath(id))

  const exportSkill = async () => {
    const outcome = await useSkillsStore
      .getState()
      .saveArchive(id)
      .catch(() => 'failed')
    if (outcome === 'exported') publish('alertSuccess', { message: t('common:skills.export.success') })
    if (outcome === 'failed') publish('alertError', { message: t('common:skills.export.error') })
  }
  const copy = async () => {
    const { name } = await useSkillsStore.getState().duplicateSkill(id)
    publish('alertSuccess', { message: t('common:skills.copied', { name }) })
  }
  const remove = async () => {
    await useSkillsStore.getState().deleteSkill(id)
    onDeleted?.()
  }

  return (
    <EntryActions
      actions={[
        {
          id: 'edit',
          icon: 'edit',
          label: t('common:edit'),
          onClick: () => void navigate(skillEditorPath(id)),
        },
        ...sharing,
        {
          id: 'export',
          icon: 'download',
          label: t('common:skills.export.label'),
          onClick: () => void exportSkill(),
        },
        {
          id: 'copy',
          icon: 'duplicate',
          label: t('common:skills.copyShort'),
          onClick: () => void copy().catch(tellFailure),
        },
      ]}
      onDelete={() => void remove().catch(tellFailure)}
    />
  )
}
