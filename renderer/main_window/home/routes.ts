import { lazy } from 'react'
import type { RouteObject } from 'react-router'

/** What a dialog stands over when its window began with it. */
export const FirstPage = lazy(async () => ({ default: (await import('./dashboard/home-page.tsx')).HomePage }))

/** Shown while nobody is signed in. */
export const landingRoutes: RouteObject[] = [
  {
    path: '/login',
    lazy: async () => ({ Component: (await import('./sign-in/sign-in-landing-page.tsx')).SignInLandingPage }),
  },
]

/** Only for somebody who is signed in. */
export const workspaceRoutes: RouteObject[] = [
  {
    path: '/',
    lazy: async () => ({ Component: (await import('./dashboard/home-page.tsx')).HomePage }),
  },
  {
    path: '/use-cases',
    lazy: async () => ({ Component: (await import('./use-cases/use-cases-page.tsx')).UseCasesPage }),
  },
  {
    path: '/settings',
    handle: { isDialog: true },
    lazy: async () => ({ Component: (await import('./settings-dialog/settings-dialog.tsx')).SettingsDialog }),
  },
  {
    path: '/support',
    handle: { crumbKey: 'common:support.title' },
    children: [
      {
        index: true,
        lazy: async () => ({ Component: (await import('./support/support-page.tsx')).SupportPage }),
      },
      {
        path: 'help/:articleId',
        handle: { crumbKey: 'common:knowledge.title' },
        lazy: async () => ({ Component: (await import('./support/help-article-page.tsx')).HelpArticlePage }),
      },
    ],
  },
  {
    path: '/settings/notifications',
    lazy: async () => ({
      Component: (await import('./notifications/notifications-page.tsx')).NotificationsPage,
    }),
  },
]

/** For somebody who is signed in but has to do something first. */
export const gateRoutes: RouteObject[] = [
  {
    path: '/introduction',
    lazy: async () => ({
      Component: (await import('./introduction/introduction-page.tsx')).IntroductionPage,
    }),
  },
  {
    path: '/my-interests',
    lazy: async () => ({ Component: (await import('./introduction/interests-page.tsx')).InterestsPage }),
  },
  {
    path: '/my-capabilities',
    lazy: async () => ({
      Component: (await import('./introduction/capabilities-page.tsx')).CapabilitiesPage,
    }),
  },
  {
    path: '/see-me',
    lazy: async () => ({ Component: (await import('./introduction/see-me-page.tsx')).SeeMeInActionPage }),
  },
  {
    path: '/email-not-verified',
    lazy: async () => ({
      Component: (await import('./account/email-not-verified-page.tsx')).EmailNotVerifiedPage,
    }),
  },
]
