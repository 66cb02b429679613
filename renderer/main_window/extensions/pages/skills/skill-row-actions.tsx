import { useTranslation } from 'react-i18next'
import { useSkillsStore } from '#renderer/extensions/stores'
import { publish } from '#shared/events'
import type { SkillSummary } from '#shared/extensions'
import { OwnActions } from '../own/own-actions.tsx'
import { tellFailure } from '../tell-failure.ts'

interface SkillRowActionsProps {
  skill: SkillSummary
  onDeleted?(): void
}

/** What can be done with one skill. */
export const SkillRowActions = ({ skill, onDeleted }: SkillRowActionsProps) => {
  const { t } = useTranslation()
  const { id } = skill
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
  return (
    <OwnActions
      kind="skill"
      item={skill}
      more={[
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
      onDeleted={onDeleted}
    />
  )
}
