import { use, useEffect, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ThemeContext } from '#renderer/design-system'
import { Slider } from '#renderer/design-system/fields'
import { PlainSelect } from '#renderer/design-system/kit'
import type { LocalAppSettings, UiThemeType } from '#shared/settings'
import { seedMissingSettings } from './follow-settings.ts'
import { QuickSetting, QuickSettings } from './quick-setting.tsx'
import { readLocalAppSettings, saveLocalAppSettings } from './stored-settings.ts'

const themes: readonly UiThemeType[] = ['system', 'light', 'dark']
const USUAL_SIZE = 16

/** How Norvanta looks on this computer: every choice is seen at once, and kept when it is made. */
export const AppearanceQuickRows = ({ hasPanelButton = false }: { hasPanelButton?: boolean }) => {
  const { t } = useTranslation()
  const { setScaleSize, setPanelButtonScaleSize } = use(ThemeContext)
  const [settings, setSettings] = useState(readLocalAppSettings)
  const id = useId()
  useEffect(() => {
    seedMissingSettings().then(
      () => setSettings(readLocalAppSettings()),
      () => undefined,
    )
  }, [])
  const save = (change: Partial<LocalAppSettings>) => setSettings(saveLocalAppSettings(change))

  const sizeRow = (
    name: 'uiScaleSize' | 'panelButtonScaleSize',
    labelKey: string,
    max: number,
    apply: (size: number) => void,
  ) => {
    const size = settings[name] || USUAL_SIZE
    const labelId = `${id}-${name}`
    return (
      <QuickSetting label={t(labelKey)} labelId={labelId} value={`${size}px`}>
        <Slider
          aria-labelledby={labelId}
          aria-valuetext={`${size}px`}
          size="small"
          min={12}
          max={max}
          step={2}
          marks
          value={size}
          onChange={(chosen) => {
            setSettings({ ...settings, [name]: chosen })
            apply(chosen)
          }}
          onChangeCommitted={(chosen) => save({ [name]: chosen })}
        />
      </QuickSetting>
    )
  }
  return (
    <>
      <QuickSetting label={t('common:appSettings.theme.label')} labelId={`${id}-theme`}>
        <PlainSelect
          $size="small"
          aria-labelledby={`${id}-theme`}
          value={settings.uiThemeType || 'system'}
          onChange={({ target }) => save({ uiThemeType: target.value as UiThemeType })}
        >
          {themes.map((theme) => (
            <option key={theme} value={theme}>
              {t(`common:appSettings.theme.${theme}`)}
            </option>
          ))}
        </PlainSelect>
      </QuickSetting>
      {sizeRow('uiScaleSize', 'common:appSettings.scale.label', 20, setScaleSize)}
      {hasPanelButton &&
        sizeRow('panelButtonScaleSize', 'common:appSettings.panelScale.label', 26, setPanelButtonScaleSize)}
    </>
  )
}

/** The same for the main window's toolbar. */
export const AppearanceSettings = () => (
  <QuickSettings>
    <AppearanceQuickRows />
  </QuickSettings>
)
