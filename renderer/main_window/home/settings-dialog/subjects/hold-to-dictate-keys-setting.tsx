import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { macPrivacyPaneNameKey } from '#renderer/controls/permissions'
import { BannerCard } from '#renderer/design-system/notices'
import { useHoldDictationStatus } from '#renderer/speech'
import { defaultHoldToDictateSettings, type ModifierKey } from '#shared/settings'
import type { SettingWidgetProps } from '../registry.ts'
import { ShortcutPicker } from '../shortcut-picker/index.ts'

/** How the picker calls them. */
const labels: Readonly<Record<ModifierKey, string>> = {
  shift: 'Shift',
  ctrl: 'Ctrl',
  meta: 'Cmd',
  alt: 'Alt',
}
const modifiers = Object.keys(labels) as ModifierKey[]

const Why = styled.div`
  padding: 0 0.75rem 0.75rem;
`

/** Why nothing happens when the keys are held. */
const Trouble = () => {
  const { t } = useTranslation()
  const reason = useHoldDictationStatus()?.reason
  if (reason === 'permission')
    return (
      <Why>
        <BannerCard
          color="warning"
          icon="alert"
          title={t('common:dictation.hold.permission.title')}
          subtitle={t('common:dictation.hold.permission.description', {
            pane: t(macPrivacyPaneNameKey('accessibility')),
          })}
        />
      </Why>
    )
  if (reason !== 'unavailable') return null
  return (
    <Why>
      <BannerCard color="warning" icon="alert" title={t('common:dictation.hold.unavailable')} />
    </Why>
  )
}

/** The keys that dictate while somebody holds them. There is always one. */
export const HoldToDictateKeysSetting = ({ value, definition, onChange }: SettingWidgetProps) => {
  const { t } = useTranslation()
  const stored = Array.isArray(value) && value.length > 0 ? (value as ModifierKey[]) : null
  const choose = (combination: string) => {
    const chosen = combination.split('+')
    const keys = modifiers.filter((key) => chosen.includes(labels[key]))
    if (keys.length > 0) onChange(keys, true)
  }
  return (
    <div>
      <ShortcutPicker
        modifiersOnly
        label={t(definition.labelKey)}
        hint={definition.descriptionKey && t(definition.descriptionKey)}
        value={(stored ?? defaultHoldToDictateSettings.keys).map((key) => labels[key]).join('+')}
        onChange={choose}
      />
      <Trouble />
    </div>
  )
}
