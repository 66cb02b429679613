import type { Page } from 'playwright-core'

/**
 * Gives how many dictations have ended for which somebody held keys. The panel shows it of each, but for a few
 * seconds only, and not when nothing was understood.
 */
export const countDictations = async (panel: Page): Promise<() => Promise<number>> => {
  await panel.evaluate(`{
    window.dictations = 0
    norvanta.on('hold-dictation-progress', ({ phase }) => { if (phase === 'done') dictations++ })
  }`)
  return () => panel.evaluate<number>('dictations')
}
