import { upperFirst } from 'es-toolkit'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { invokeFromRenderer, pageValues } from '#renderer/messaging'
import { useLocalSettingsStore } from '#renderer/settings'
import { i18n } from '#shared/localization'
import type { GlobalShortcuts } from '#shared/settings'
import type { SettingDefinition, SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { keyOptions, keysOf, problemOf, ShortcutPicker } from '../shortcut-picker/index.ts'

const labelKeys: Readonly<Record<keyof GlobalShortcuts, string>> = {
  toggleMicrophone: 'common:shortcuts.toggleMicrophone',
  toggleDictation: 'common:shortcuts.toggleDictation',
  toggleVoiceControl: 'common:shortcuts.toggleVoiceControl',
  togglePanel: 'common:shortcuts.togglePanel',
}
const names = Object.keys(labelKeys) as (keyof GlobalShortcuts)[]
const pathOf = (name: keyof GlobalShortcuts) => `globalShortcuts.${name}`

/** Why this shortcut can't have the combination; null when it can. */
const findRefusal = async (combination: string, path: string): Promise<string | null> => {
  const { globalShortcuts } = useLocalSettingsStore.getState().draft
  const other = names.find((name) => globalShortcuts[name] === combination && pathOf(name) !== path)
  // The system gives it to Norvanta, but only once.
  if (other) return i18n.t('common:shortcuts.alreadyOwn', { name: i18n.t(labelKeys[other]) })
  try {
    const { valid, error } = await invokeFromRenderer('shortcut-check', combination)
    return valid ? null : (error ?? i18n.t('common:shortcuts.alreadyInUse'))
  } catch (error) {
    console.error('Failed to validate shortcut:', error)
    return i18n.t('common:shortcuts.validationFailed')
  }
}

/** Whether it can be asked about: two keys that are held down still wait for the one that is pressed. */
const isComplete = (combination: string): boolean => {
  const keys = keysOf(combination, keyOptions(pageValues().processOS))
  return keys.some(({ isModifier }) => !isModifier) && problemOf(keys) === null
}

/** Only a combination that works reaches the settings. With any other the old one stays in force. */
const GlobalShortcutSetting = ({ definition, value, onChange }: SettingWidgetProps) => {
  const { t } = useTranslation()
  const [stored] = useState(typeof value === 'string' ? value : '')
  const [shown, setShown] = useState(stored)
  const [refusal, setRefusal] = useState<string | null>(null)
  const latest = useRef(stored)
  const label = t(definition.labelKey)
  const bannerId = `shortcut-validation-${definition.path.split('.').at(-1)}`
  useEffect(() => useAlertsStore.getState().removeBanner(bannerId), [bannerId])

  const choose = async (combination: string) => {
    const { addBanner, removeBanner } = useAlertsStore.getState()
    latest.current = combination
    setShown(combination)
    setRefusal(null)
    removeBanner(bannerId)
    onChange(stored, false)
    if (!isComplete(combination)) return
    const found = await findRefusal(combination, definition.path)
    // The next key may have been chosen meanwhile.
    if (latest.current !== combination) return
    setRefusal(found)
    if (!found) return onChange(combination, false)
    addBanner({
      id: bannerId,
      color: 'error',
      icon: 'alert',
      title: t('common:shortcuts.validationError'),
      subtitle: `"${label}": ${found}`,
    })
  }
  return <ShortcutPicker label={label} value={shown} error={refusal} onChange={choose} />
}

const settingOf = (name: keyof GlobalShortcuts): SettingDefinition => ({
  id: `shortcut${upperFirst(name)}`,
  section: 'keyboardShortcuts',
  store: 'local',
  path: pathOf(name),
  labelKey: labelKeys[name],
  tagKeys: ['common:shortcuts.description'],
})

/** Combinations that work in every program. */
export const shortcuts: SettingsSubject = {
  settings: names.map(settingOf),
  widgets: Object.fromEntries(names.map((name) => [settingOf(name).id, GlobalShortcutSetting])),
}
