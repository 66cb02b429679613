import { groupBy } from 'es-toolkit'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { InteractionBlocker, TourTarget } from '#renderer/design-system/layout'
import { SettingsGroup } from '#renderer/design-system/settings'
import { LightSmall, TitleMedium, TitleXSmall } from '#renderer/design-system/type'
import { type SectionId, type SectionPart, type SettingDefinition, sectionRegistry } from './registry.ts'
import { SettingsField } from './settings-field.tsx'
import { isSettingsGuardActive } from './settings-guards.ts'
import { subSectionRegistry } from './subjects/index.ts'
import type { useSettingsDrafts } from './use-settings-drafts.ts'

const Section = styled.section`
  &:not(:first-child) {
    margin-top: 1.5rem;
  }

  /* The last one can be scrolled to the top as well. */
  &:last-child:not(:first-child) {
    min-height: 100%;
  }
`

/** Stays while its section passes by, so that everybody knows where they are. */
const Heading = styled(TitleMedium)`
  position: sticky;
  z-index: 1;
  top: 0;
  display: flex;
  align-items: center;
  min-height: 3rem;
  margin: 0 0 0.75rem;
  border-bottom: 1px solid ${({ theme }) => theme.color.border};
  background: ${({ theme }) => theme.color.background};
`

const Groups = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
`

const Group = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  scroll-margin-top: 3.5rem;
`

const Introduction = styled.div`
  margin-bottom: -0.75rem;
`

/** The same size as the second line of the settings below it. */
const Explanation = styled(LightSmall)`
  font-size: 0.8125rem;
  text-wrap: pretty;
`

type Drafts = ReturnType<typeof useSettingsDrafts>

const Fields = ({ settings, drafts }: { settings: readonly SettingDefinition[]; drafts: Drafts }) => (
  <SettingsGroup>
    {settings.map((setting) => (
      <InteractionBlocker key={setting.id} disabled={isSettingsGuardActive(setting.settingsGuardFlag)}>
        <SettingsField
          definition={setting}
          value={drafts.valueOf(setting)}
          onChange={(...change) => drafts.change(setting, ...change)}
        />
      </InteractionBlocker>
    ))}
  </SettingsGroup>
)

/** The settings of a section, those without a group first and then one group after another. */
const renderSubSectionGroups = (id: SectionId, settings: readonly SettingDefinition[], drafts: Drafts) =>
  Object.entries(groupBy(settings, ({ subSection }) => subSection ?? '')).map(([name, grouped]) => {
    const record = subSectionRegistry[name]
    if (!record) return <Fields key={name} settings={grouped} drafts={drafts} />
    return <SubSection key={name} id={`${id}-${name}`} record={record} grouped={grouped} drafts={drafts} />
  })

const SubSection = ({
  id,
  record: { labelKey, descriptionKey, tourTargetId },
  grouped,
  drafts,
}: {
  id: string
  record: (typeof subSectionRegistry)[string]
  grouped: readonly SettingDefinition[]
  drafts: Drafts
}) => {
  const { t } = useTranslation()
  const group = (
    <Group id={`settings-sub-${id}`}>
      <div>
        <TitleXSmall as="h3">{t(labelKey)}</TitleXSmall>
        {descriptionKey && <Explanation>{t(descriptionKey)}</Explanation>}
      </div>
      <Fields settings={grouped} drafts={drafts} />
    </Group>
  )
  return tourTargetId ? <TourTarget tourTargetId={tourTargetId}>{group}</TourTarget> : group
}

interface SettingsSectionProps {
  id: SectionId
  settings: readonly SettingDefinition[]
  parts: readonly SectionPart[]
  drafts: Drafts
}

export const SettingsSection = ({ id, settings, parts, drafts }: SettingsSectionProps) => {
  const { t } = useTranslation()
  const { labelKey, descriptionKey } = sectionRegistry[id]
  return (
    <Section id={`settings-${id}`} aria-labelledby={`settings-${id}-title`}>
      <Heading as="h2" id={`settings-${id}-title`}>
        {t(labelKey)}
      </Heading>
      <Groups>
        {descriptionKey && (
          <Introduction>
            <Explanation>{t(descriptionKey)}</Explanation>
          </Introduction>
        )}
        {parts.map(({ Component, searchKeys }) => (
          <Component key={searchKeys[0]} />
        ))}
        {renderSubSectionGroups(id, settings, drafts)}
      </Groups>
    </Section>
  )
}
