import { AppearanceSettings } from '#renderer/settings'

export const Appearance = () => (
  <div style={{ width: 320 }}>
    <AppearanceSettings />
  </div>
)
