import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SettingsGroup } from '#renderer/design-system/settings'
import { ShortcutPicker } from './index.ts'

const Picker = ({ combination, error }: { combination: string; error?: string }) => {
  const { t } = useTranslation()
  const [value, setValue] = useState(combination)
  return (
    <ShortcutPicker
      label={t('common:shortcuts.togglePanel')}
      value={value}
      onChange={setValue}
      error={error && t(error)}
    />
  )
}

/** One that works, one that another program has, one that lacks a key, and none. */
export const Shortcuts = () => (
  <div style={{ width: 600 }}>
    <SettingsGroup>
      <Picker combination="Shift+Ctrl+K" />
      <Picker combination="Alt+F4" error="common:shortcuts.alreadyInUse" />
      <Picker combination="Ctrl" />
      <Picker combination="" />
    </SettingsGroup>
  </div>
)
