import type { SettingDefinition, SettingsSubject } from '../registry.ts'
import { SwitchWidget, selectWidget, sizeWidget } from '../widgets.tsx'

const setting = (id: string, texts: Pick<SettingDefinition, 'labelKey' | 'descriptionKey' | 'tagKeys'>) =>
  ({ id, path: id, section: 'appearance', store: 'local', ...texts }) as const

const options = (key: string, values: readonly string[]) =>
  values.map((value) => ({ value, labelKey: `common:${key}.${value}` }))

/** How Norvanta looks on this computer, and when it starts. */
export const appearance: SettingsSubject = {
  settings: [
    setting('uiThemeType', {
      labelKey: 'common:appSettings.theme.label',
      descriptionKey: 'common:appSettings.theme.description',
      tagKeys: ['common:appSettings.theme.title'],
    }),
    setting('uiScaleSize', {
      labelKey: 'common:appSettings.scale.label',
      descriptionKey: 'common:appSettings.scale.description',
      tagKeys: ['common:appSettings.theme.title'],
    }),
    setting('panelButtonScaleSize', {
      labelKey: 'common:appSettings.panelScale.label',
      descriptionKey: 'common:appSettings.panelScale.description',
      tagKeys: ['common:appSettings.theme.title'],
    }),
    setting('panelPosition', {
      labelKey: 'common:panel.title',
      descriptionKey: 'common:panel.position.description',
    }),
    setting('autoStartOnStartup', {
      labelKey: 'common:appSettings.autostart.title',
      descriptionKey: 'common:appSettings.autostart.description',
      tagKeys: ['common:appSettings.autostart.question'],
    }),
  ],
  widgets: {
    uiThemeType: selectWidget(options('appSettings.theme', ['system', 'light', 'dark'])),
    uiScaleSize: sizeWidget(20),
    panelButtonScaleSize: sizeWidget(26),
    panelPosition: selectWidget(options('panel.position', ['right', 'left', 'top', 'bottom'])),
    autoStartOnStartup: SwitchWidget,
  },
}
