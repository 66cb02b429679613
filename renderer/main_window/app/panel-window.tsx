import { CameraControlsProvider } from '#renderer/camera'
import { useHubReconnection } from '#renderer/controls'
import { DesktopPanelProvider, PanelRootLayout } from '#renderer/panel'

/** Around the panel's own window. */
export const PanelWindow = () => {
  useHubReconnection()
  return (
    <DesktopPanelProvider>
      <CameraControlsProvider>
        <PanelRootLayout />
      </CameraControlsProvider>
    </DesktopPanelProvider>
  )
}
