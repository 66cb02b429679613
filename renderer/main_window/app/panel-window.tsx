import { DesktopPanelProvider, PanelRootLayout } from '#renderer/panel'

/** Around the panel's own window. */
export const PanelWindow = () => (
  <DesktopPanelProvider>
    <PanelRootLayout />
  </DesktopPanelProvider>
)
