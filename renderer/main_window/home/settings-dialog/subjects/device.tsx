import { useDeviceStore } from '#renderer/controls'
import { GamepadDriverRow } from '#renderer/controls/gamepad-driver'
import type { SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { SwitchWidget } from '../widgets.tsx'

/** Whoever chooses here has had enough of the profile that they asked for by name. */
const AutoProfileSwitching = ({ onChange, ...rest }: SettingWidgetProps) => (
  <SwitchWidget
    {...rest}
    onChange={(isOn, isFinal) => {
      useDeviceStore.getState().fallbackToDeviceSwitching()
      onChange(isOn, isFinal)
    }}
  />
)

/** What belongs to one device of the account. */
export const device: SettingsSubject = {
  settings: [
    {
      id: 'deviceAutoProfileSwitching',
      section: 'device',
      store: 'device',
      path: 'isAutoProfileSwitchingEnabled',
      labelKey: 'common:profile.autoProfileSwitching.title',
      descriptionKey: 'common:profile.autoProfileSwitching.description',
      tagKeys: ['common:profile.title'],
    },
    {
      id: 'gamepadDriver',
      section: 'device',
      store: 'local',
      path: '',
      labelKey: 'common:gamepad.driver.title',
      tagKeys: ['common:gamepad.driver.description'],
    },
  ],
  widgets: { deviceAutoProfileSwitching: AutoProfileSwitching, gamepadDriver: GamepadDriverRow },
}
