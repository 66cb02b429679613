import { use, useEffect, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { ThemeContext } from '#renderer/design-system'
import { Slider } from '#renderer/design-system/fields'
import { type FieldSize, fieldFrame, floatingItem, floatingSurface } from '#renderer/design-system/kit'
import { LabelSmall, LightSmall, MixinTypographyBodySmall } from '#renderer/design-system/type'
import type { UiThemeType } from '#shared/settings'
import { seedMissingSettings } from './follow-settings.ts'
import { readLocalAppSettings, saveLocalAppSettings } from './stored-settings.ts'

const themes: readonly UiThemeType[] = ['system', 'light', 'dark']
const sizes = { min: 12, max: 20, step: 2 }
const USUAL_SIZE = 16

const Settings = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

const Setting = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.25rem;
`

const Ends = styled.div`
  display: flex;
  align-items: baseline;
  justify-content: space-between;
  gap: 0.5rem;
`

/** The system's own select: it needs no second layer above the popover that it stands in. */
const ThemeSelect = styled.select<{ $size: FieldSize }>`
  ${fieldFrame}
  width: 100%;
  font: inherit;
  ${MixinTypographyBodySmall}
  outline: none;
  cursor: pointer;

  &,
  &::picker(select) {
    appearance: base-select;
  }

  &::picker(select) {
    ${floatingSurface}
    margin-block: 0.25rem;
  }

  &::picker-icon {
    width: 0.5rem;
    height: 0.5rem;
    margin: 0 0.25rem 0.25rem auto;
    border: solid currentColor;
    border-width: 0 1.5px 1.5px 0;
    content: '';
    transform: rotate(45deg);
  }

  option {
    ${floatingItem}
  }

  option::checkmark {
    order: 1;
    margin-inline-start: auto;
  }

  option:is(:hover, :focus) {
    background: ${({ theme }) => theme.color.cardHover};
  }
`

/** How Norvanta looks on this computer: every choice is seen and stored at once. */
export const AppearanceSettings = () => {
  const { t } = useTranslation()
  const { setScaleSize } = use(ThemeContext)
  const [settings, setSettings] = useState(readLocalAppSettings)
  const id = useId()
  useEffect(() => {
    seedMissingSettings().then(
      () => setSettings(readLocalAppSettings()),
      () => undefined,
    )
  }, [])
  const size = settings.uiScaleSize || USUAL_SIZE

  const showSize = (uiScaleSize: number) => {
    setSettings({ ...settings, uiScaleSize })
    setScaleSize(uiScaleSize)
  }
  return (
    <Settings>
      <Setting>
        <LabelSmall as="label" htmlFor={`${id}-theme`}>
          {t('common:appSettings.theme.label')}
        </LabelSmall>
        <ThemeSelect
          $size="small"
          id={`${id}-theme`}
          value={settings.uiThemeType || 'system'}
          onChange={({ target }) =>
            setSettings(saveLocalAppSettings({ uiThemeType: target.value as UiThemeType }))
          }
        >
          {themes.map((theme) => (
            <option key={theme} value={theme}>
              {t(`common:appSettings.theme.${theme}`)}
            </option>
          ))}
        </ThemeSelect>
      </Setting>
      <Setting>
        <Ends>
          <LabelSmall as="span" id={`${id}-size`}>
            {t('common:appSettings.scale.label')}
          </LabelSmall>
          <LightSmall as="output">{size}px</LightSmall>
        </Ends>
        <Slider
          {...sizes}
          aria-labelledby={`${id}-size`}
          aria-valuetext={`${size}px`}
          size="small"
          marks
          value={size}
          onChange={showSize}
          onChangeCommitted={(uiScaleSize) => setSettings(saveLocalAppSettings({ uiScaleSize }))}
        />
      </Setting>
    </Settings>
  )
}
