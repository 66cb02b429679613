import { useLayoutEffect, useState } from 'react'
import { RouterProvider } from 'react-router'
import { onRendererEvent } from '#renderer/messaging'
import { shouldBlockRouterNavigation } from '#renderer/navigation'
import { createDesktopRouter } from './desktop-router.tsx'
import { fixAddress } from './fix-address.ts'

/** Mends the address before the router reads it, and goes where the main process sends the window. */
export const RouterHost = () => {
  const [router, setRouter] = useState<ReturnType<typeof createDesktopRouter> | null>(null)

  useLayoutEffect(() => {
    if (fixAddress()) return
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

  return router && <RouterProvider router={router} />
}
