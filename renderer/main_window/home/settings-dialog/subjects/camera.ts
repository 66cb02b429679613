import type { SettingsSubject } from '../registry.ts'
import { SwitchWidget } from '../widgets.tsx'

/** How the camera watches somebody. */
export const camera: SettingsSubject = {
  settings: [
    {
      id: 'expressionIsAutoStart',
      section: 'camera',
      subSection: 'general',
      store: 'device',
      path: 'expressionSettings.isAutoStart',
      labelKey: 'common:camera.edit.autoStart.title',
      descriptionKey: 'common:camera.edit.autoStart.description',
    },
  ],
  widgets: { expressionIsAutoStart: SwitchWidget },
  subSections: { general: { labelKey: 'common:settings.title', settingsGuardFlag: 'enableCameraControls' } },
}
