import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDisclosure } from '#renderer/design-system/hooks'
import { InteractionBlocker } from '#renderer/design-system/layout'
import { SettingsRow, SwitchSettingsRow } from '#renderer/design-system/settings'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { useLocalSettingsStore } from '#renderer/settings'
import { type SoundFeedbackCategory, soundFeedbackCategories } from '#shared/settings'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'

const Events = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  padding-block: 0.75rem;
`

const eventKey = (event: SoundFeedbackCategory) => `common:appSettings.sounds.events.${event}`

const soundFeedbackEnabled: SettingDefinition = {
  id: 'soundFeedbackEnabled',
  path: 'soundFeedbackEnabled',
  store: 'local',
  section: 'appearance',
  subSection: 'sounds',
  labelKey: 'common:appSettings.sounds.label',
  tagKeys: ['common:appSettings.sounds.description', ...soundFeedbackCategories.map(eventKey)],
}

/** One switch for all sounds, and on demand one for each event. */
const SoundFeedbackSettings = ({ definition, value, onChange }: SettingWidgetProps) => {
  const { t } = useTranslation()
  const { isOpen, id, toggle, caret } = useDisclosure()
  const preferences = useLocalSettingsStore((state) => state.draft.soundFeedbackEvents)
  const isOn = value !== false
  return (
    <>
      <SwitchSettingsRow definition={definition} value={isOn} onChange={onChange} />
      <SettingsRow
        title={t('common:appSettings.sounds.advanced')}
        description={t('common:appSettings.sounds.advancedDescription')}
      >
        <TinyIconButton icon={caret} label={t('common:appSettings.sounds.advanced')} {...toggle} />
      </SettingsRow>
      {isOpen && (
        <div id={id}>
          <InteractionBlocker disabled={!isOn}>
            <Events>
              {soundFeedbackCategories.map((event) => (
                <SwitchSettingsRow
                  key={event}
                  thin
                  definition={{ id: `sound-${event}`, labelKey: eventKey(event) }}
                  value={preferences?.[event] !== false}
                  onChange={(isWanted) => onChange(isWanted, true, `soundFeedbackEvents.${event}`)}
                />
              ))}
            </Events>
          </InteractionBlocker>
        </div>
      )}
    </>
  )
}

export const sounds: SettingsSubject = {
  settings: [soundFeedbackEnabled],
  widgets: { soundFeedbackEnabled: SoundFeedbackSettings },
  subSections: {
    sounds: {
      labelKey: 'common:appSettings.sounds.label',
      descriptionKey: 'common:appSettings.sounds.description',
    },
  },
}
