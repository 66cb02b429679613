import { createRoot } from 'react-dom/client'
import { App } from './app.tsx'
import { reportProblem } from './problem-reports.ts'
import { startTranslations } from './translations.ts'

export const mountRoot = async (): Promise<void> => {
  await startTranslations()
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
