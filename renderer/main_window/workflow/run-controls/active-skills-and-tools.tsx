import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { StaticPill } from '#renderer/design-system/composer'
import { Icon } from '#renderer/design-system/icons'
import { MixinTruncate } from '#renderer/design-system/type'
import type { IconName } from '#shared/theme'
import type { WorkflowSkill, WorkflowToolServer } from '#shared/workflow'

const Line = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 0.375rem;
  min-width: 0;
  color: ${({ theme }) => theme.color.accent};
  font-size: 0.8125rem;
`

const Name = styled(StaticPill)`
  max-width: 100%;
  color: inherit;

  span {
    ${MixinTruncate}
  }
`

interface InUseProps {
  icon: IconName
  label: string
  items: readonly { id: string; name: string; description?: string | undefined }[]
}

const InUse = ({ icon, label, items }: InUseProps) =>
  items.length > 0 && (
    <Line>
      <Icon name={icon} size={0.875} />
      {label}
      {items.map(({ id, name, description }) => (
        <Name key={id} title={description ?? name}>
          <span>{name}</span>
        </Name>
      ))}
    </Line>
  )

interface ActiveSkillsAndToolsProps {
  skills: readonly WorkflowSkill[]
  tools: readonly WorkflowToolServer[]
}

/** Names the skills that a run follows, and the connectors that it may use. */
export const ActiveSkillsAndTools = ({ skills, tools }: ActiveSkillsAndToolsProps) => {
  const { t } = useTranslation()
  return (
    <>
      <InUse icon="ai" label={t('common:skills.inUse')} items={skills} />
      <InUse
        icon="tools"
        label={t('common:mcp.inUse')}
        items={tools.map(({ serverId: id, serverName: name }) => ({ id, name }))}
      />
    </>
  )
}
