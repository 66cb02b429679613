import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { ToolButton } from '#renderer/design-system/tiny'
import { useSkillsStore } from '#renderer/extensions/stores'
import { publish } from '#shared/events'
import type { SkillSummary } from '#shared/extensions'
import type { IconName } from '#shared/theme'
import { skillEditorPath } from './paths.ts'
import { tellFailure } from './tell-failure.ts'

const Tools = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
  /* Their icons stand on the line of the text above. */
  margin-inline: -0.6875rem;
`

const Question = styled.div`
  display: flex;
  flex-wrap: wrap;
  flex: 1;
  align-items: center;
  gap: 0.5rem;

  & > span {
    flex: 1;
  }
`

interface SkillRowActionsProps {
  skill: SkillSummary
  onDeleted?(): void
}

/** What can be done with one skill. */
export const SkillRowActions = ({ skill: { id }, onDeleted }: SkillRowActionsProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [deletion, setDeletion] = useState<'asked' | 'refused'>()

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

  if (deletion === 'asked')
    return (
      <Question>
        <span>{t('common:skills.deleteConfirm')}</span>
        <EasyButton $color="danger" startIcon="check" onClick={() => void remove().catch(tellFailure)}>
          {t('common:yes')}
        </EasyButton>
        <EasyButton autoFocus startIcon="close" onClick={() => setDeletion('refused')}>
          {t('common:no')}
        </EasyButton>
      </Question>
    )
  const tool = (icon: IconName, label: string, onClick: () => void, isFocused = false) => (
    <ToolButton
      icon={icon}
      label={label}
      tooltip={label}
      variant="diminished"
      autoFocus={isFocused}
      onClick={onClick}
    />
  )
  return (
    <Tools>
      {tool('edit', t('common:edit'), () => void navigate(skillEditorPath(id)))}
      {tool('download', t('common:skills.export.label'), () => void exportSkill())}
      {tool('duplicate', t('common:skills.copyShort'), () => void copy().catch(tellFailure))}
      {tool('delete', t('common:delete'), () => setDeletion('asked'), deletion === 'refused')}
    </Tools>
  )
}
