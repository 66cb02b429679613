import { useLayoutEffect, useState } from 'react'
import { RouterProvider } from 'react-router'
import { LanguageDialogContext } from '#renderer/design-system/navigation'
import { LanguageDialog } from '#renderer/languages'
import { onRendererEvent } from '#renderer/messaging'
import { shouldBlockRouterNavigation } from '#renderer/navigation'
import { storedRefreshToken } from '#renderer/session'
import { RegisteredRoutes } from './chrome/registered-routes.ts'
import { createDesktopRouter } from './desktop-router.tsx'
import { fixAddress } from './fix-address.ts'

/** With nobody signed in, the start page would only lead on to the landing. */
const skipStartPage = () => {
  const isStartPage = ['', '#/'].includes(window.location.hash)
  if (isStartPage && !storedRefreshToken()) window.history.replaceState(null, '', '#/login')
}

/** Mends the address before the router reads it, and goes where the main process sends the window. */
export const RouterHost = () => {
  const [router, setRouter] = useState<ReturnType<typeof createDesktopRouter> | null>(null)

  useLayoutEffect(() => {
    if (fixAddress()) return
    skipStartPage()
    const desktopRouter = createDesktopRouter()
    setRouter(desktopRouter)
    const stopListening = onRendererEvent('shell-navigate', (route) => {
      if (!shouldBlockRouterNavigation()) void desktopRouter.navigate(route)
    })
    return () => {
      stopListening()
      desktopRouter.dispose()
    }
  }, [])

  return (
    router && (
      <RegisteredRoutes value={router.routes}>
        <LanguageDialogContext value={LanguageDialog}>
          <RouterProvider router={router} />
        </LanguageDialogContext>
      </RegisteredRoutes>
    )
  )
}
