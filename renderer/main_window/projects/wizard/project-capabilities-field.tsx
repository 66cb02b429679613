import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Checkbox } from '#renderer/design-system/fields'
import { TinyLabel } from '#renderer/design-system/tiny'
import {
  useEnabledMcpServers,
  useEnabledSkills,
  useMcpStore,
  useMcpSync,
  useSkillsStore,
  useSkillsSync,
} from '#renderer/extensions/stores'
import { extensionTitle, type McpServer, type SkillSummary } from '#shared/extensions'
import { Grow, Line, Muted, Sheet, Stack } from '../parts.ts'

const Row = styled.label`
  display: flex;
  align-items: center;
  gap: 0.875rem;
  min-height: 3rem;
  padding: 0.5rem 0.875rem;
  font-size: 0.875rem;
  overflow-wrap: anywhere;

  strong {
    display: block;
    font-weight: 600;
  }
`

const Heading = styled.h3`
  margin: 0;
  font-size: 1rem;
  font-weight: 600;
`

interface UnavailableCapabilityRowProps {
  id: string
  onRemove(): void
}

/** Something that was attached, and is gone or switched off since. */
const UnavailableCapabilityRow = ({ id, onRemove }: UnavailableCapabilityRowProps) => {
  const { t } = useTranslation()
  return (
    <Row as="div">
      <Grow>
        <Line>
          <strong>{id}</strong>
          <TinyLabel title={t('common:projects.fields.capabilities.unavailable')} variant="error" />
        </Line>
      </Grow>
      <EasyButton aria-label={`${t('common:projects.fields.capabilities.remove')}: ${id}`} onClick={onRemove}>
        {t('common:projects.fields.capabilities.remove')}
      </EasyButton>
    </Row>
  )
}

interface GroupProps {
  title: string
  /** Said when there is nothing to attach. */
  nothing: string
  items: readonly (SkillSummary | McpServer)[]
  isLoaded: boolean
  chosen: readonly string[]
  onChange(chosen: readonly string[]): void
}

const Group = ({ title, nothing, items, isLoaded, chosen, onChange }: GroupProps) => {
  const gone = isLoaded ? chosen.filter((id) => !items.some((item) => item.id === id)) : []
  const remove = (id: string) => onChange(chosen.filter((one) => one !== id))
  return (
    <Stack $gap={0.5}>
      <Heading>{title}</Heading>
      {items.length + gone.length === 0 ? (
        <Muted>{nothing}</Muted>
      ) : (
        <Sheet>
          {items.map(({ id, description, ...item }) => (
            <Row key={id}>
              <Checkbox
                aria-label={extensionTitle(item)}
                checked={chosen.includes(id)}
                onChange={({ target }) =>
                  target.checked ? onChange([...chosen.filter((one) => one !== id), id]) : remove(id)
                }
              />
              <Grow>
                <strong>{extensionTitle(item)}</strong>
                {description && <Muted as="span">{description}</Muted>}
              </Grow>
            </Row>
          ))}
          {gone.map((id) => (
            <UnavailableCapabilityRow key={id} id={id} onRemove={() => remove(id)} />
          ))}
        </Sheet>
      )}
    </Stack>
  )
}

interface ProjectCapabilitiesFieldProps {
  skillIds: readonly string[]
  mcpServerIds: readonly string[]
  onSkillsChange(ids: readonly string[]): void
  onMcpServersChange(ids: readonly string[]): void
}

/** Skills and connectors that take part in every chat of the project. */
export const ProjectCapabilitiesField = ({
  skillIds,
  mcpServerIds,
  onSkillsChange,
  onMcpServersChange,
}: ProjectCapabilitiesFieldProps) => {
  const { t } = useTranslation()
  useSkillsSync()
  useMcpSync()
  return (
    <Stack $gap={1.25}>
      <Group
        title={t('common:projects.fields.capabilities.skills')}
        nothing={t('common:projects.fields.capabilities.noSkills')}
        items={useEnabledSkills()}
        isLoaded={useSkillsStore((state) => state.isLoaded)}
        chosen={skillIds}
        onChange={onSkillsChange}
      />
      <Group
        title={t('common:projects.fields.capabilities.connectors')}
        nothing={t('common:projects.fields.capabilities.noConnectors')}
        items={useEnabledMcpServers()}
        isLoaded={useMcpStore((state) => state.isLoaded)}
        chosen={mcpServerIds}
        onChange={onMcpServersChange}
      />
    </Stack>
  )
}
