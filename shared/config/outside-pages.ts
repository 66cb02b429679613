/**
 * Pages of Norvanta's makers that open in the person's browser: by the name that each has in the configuration,
 * where the cloud on this computer has a plain one in its place.
 */
export const outsidePagePaths = {
  iosAppUrl: '/pages/ios-app',
  androidAppUrl: '/pages/android-app',
  controllerDesignerUrl: '/pages/controller-designer',
  developersUrl: '/pages/developers',
  communityChatUrl: '/pages/community-chat',
  communityGroupUrl: '/pages/community-group',
  guidesUrl: '/pages/guides',
  resourcesUrl: '/pages/resources',
  moreUseCasesUrl: '/pages/use-cases',
  feedbackUrl: '/pages/feedback',
  contactUrl: '/pages/contact',
} as const

export type OutsidePage = keyof typeof outsidePagePaths

/** What has no address is offered nowhere. */
export type OutsidePages = { readonly [Page in OutsidePage]?: string }

export const outsidePages = Object.keys(outsidePagePaths) as OutsidePage[]

/** The variable of the environment that names a page: NORVANTA_IOS_APP_URL. */
export const outsidePageVariable = (page: OutsidePage): string =>
  `NORVANTA_${page.replace(/[A-Z]/g, (letter) => `_${letter}`).toUpperCase()}`
