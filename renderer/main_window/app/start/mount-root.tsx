import { createRoot } from 'react-dom/client'
import { followAlertTopics } from '#renderer/alerts'
import { joinSignOut, notificationsSignOut, restoreTokens, userSignOut } from '#renderer/session'
import { App } from '../app.tsx'
import { desktopRoutes } from '../desktop-router.tsx'
import { startWaiting } from '../session/waiting.ts'
import { loadFirstPage, skipStartPage } from './first-page.ts'
import { fixAddress } from './fix-address.ts'
import { reportProblem } from './problem-reports.ts'
import { keepSelectAllToTexts } from './select-all.ts'
import { startTranslations } from './translations.ts'
import { openChoicesToTwoKeys } from './two-keys.ts'

export const mountRoot = async (): Promise<void> => {
  // The page loads again at the right address.
  if (fixAddress()) return
  await restoreTokens()
  skipStartPage()
  const firstPage = loadFirstPage(desktopRoutes)
  // The sign-in tells builds of the interface apart by this mark.
  Object.assign(window, { DESKTOP_ENVIRONMENT: 'true' })
  // Every page but the landing opens with a splash.
  if (window.location.hash !== '#/login') startWaiting(0)
  keepSelectAllToTexts()
  openChoicesToTwoKeys()
  followAlertTopics()
  joinSignOut(userSignOut, notificationsSignOut)
  await Promise.all([firstPage, startTranslations()])
  const element = document.getElementById('root')
  if (!element) throw new Error('Root element not found')
  createRoot(element, {
    onUncaughtError: (error, { componentStack }) => {
      console.warn('Uncaught error', error, componentStack)
      reportProblem(error, componentStack)
    },
    onCaughtError: (error, { componentStack }) => reportProblem(error, componentStack),
    onRecoverableError: (error, { componentStack }) => reportProblem(error, componentStack),
  }).render(<App />)
}
