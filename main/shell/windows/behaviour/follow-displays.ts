import type { BrowserWindow, Screen } from 'electron'

/** Places a window anew whenever the screens change, for as long as it is there. */
export const followDisplays = (screen: Screen, window: BrowserWindow, place: () => void): void => {
  screen.on('display-metrics-changed', place)
  screen.on('display-added', place)
  screen.on('display-removed', place)
  window.on('closed', () => {
    screen.off('display-metrics-changed', place)
    screen.off('display-added', place)
    screen.off('display-removed', place)
  })
}
