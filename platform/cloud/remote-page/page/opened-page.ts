import { practiceGameTexts } from '../../practice-game/index.ts'
import { locale, texts } from './texts.ts'

const PAGE = 'page'
/** Where a sign-in comes back to. */
export const CALLBACK = '/authcallback'

/** The page that was opened; after a sign-in the address doesn't say so. */
export const openedPage =
  location.pathname === CALLBACK ? (sessionStorage.getItem(PAGE) ?? '/remote') : location.pathname
export const isGame = openedPage === '/game'
export const pageTexts: { readonly title: string; readonly intro: string } = isGame
  ? practiceGameTexts[locale]
  : texts

/** A sign-in leaves the page, and comes back to it. */
export const rememberPage = (): void => sessionStorage.setItem(PAGE, openedPage)
