import { useEffect } from 'react'
import { Outlet } from 'react-router'
import { AlertSnackbar } from '#renderer/alerts'
import { sendFromRenderer } from '#renderer/messaging'
import { subscribe } from '#shared/events'
import { mergeParamsToUrl } from '#shared/lib'
import { useDesktopPanelStore } from '../store/index.ts'

/** Pages are shown in the main window, and the panel makes room for them. */
const followNavigation = () =>
  subscribe('navigateTo', ({ path, params = {} }) => {
    if (!path) return
    sendFromRenderer('shell-show-route', mergeParamsToUrl(path, params, { refocusMain: true }))
    useDesktopPanelStore.getState().updateIsOpen(false)
  })

/** Around the pages of the small windows that stand above everything. */
export const PanelRootLayout = () => {
  useEffect(followNavigation, [])
  return (
    <>
      <AlertSnackbar atBottom />
      <Outlet />
    </>
  )
}
