import { useEffect, useState } from 'react'
import { RouterProvider } from 'react-router'
import { BannerList } from '#renderer/alerts'
import { LanguageDialogContext } from '#renderer/design-system/navigation'
import { PageBannersContext } from '#renderer/design-system/page'
import { LanguageDialog } from '#renderer/languages'
import { onRendererEvent } from '#renderer/messaging'
import { RegisteredRoutes, shouldBlockRouterNavigation } from '#renderer/navigation'
import { createDesktopRouter, desktopRoutes } from './desktop-router.tsx'
import { HelpLinks } from './help-links.tsx'
import { followRouteLinks } from './route-links.ts'
import { keepFollowedLink } from './session/followed-link.ts'

/** Shows the routes, and goes where the main process sends the window. */
export const RouterHost = () => {
  const [router] = useState(createDesktopRouter)

  useEffect(() => {
    const stopListening = onRendererEvent('shell-navigate', (route) => {
      // On the way to the sign-in pages it would call the window back.
      if (shouldBlockRouterNavigation()) keepFollowedLink(route)
      else void router.navigate(route)
    })
    const stopFollowing = followRouteLinks(router)
    return () => {
      stopListening()
      stopFollowing()
      router.dispose()
    }
  }, [router])

  return (
    <RegisteredRoutes value={desktopRoutes}>
      <LanguageDialogContext value={LanguageDialog}>
        <PageBannersContext value={BannerList}>
          <HelpLinks>
            <RouterProvider router={router} />
          </HelpLinks>
        </PageBannersContext>
      </LanguageDialogContext>
    </RegisteredRoutes>
  )
}
