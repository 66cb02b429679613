import type { SettingWidgetProps } from './registry.ts'
import { settingWidgetMap } from './subjects/index.ts'

/** One setting with the widget that belongs to it. */
export const SettingsField = (props: SettingWidgetProps) => {
  const Widget = settingWidgetMap[props.definition.id]
  return Widget ? <Widget {...props} /> : null
}
