import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import type { PanelFavorites } from '#shared/devices'

type FavoritesAnswer = Omit<PanelFavorites, 'requestId'>

let requests = 0

/** Asks the panel for the stars that it holds. Without an answer in time there are none. */
export const requestPanelFavorites = (wait = 2000): Promise<FavoritesAnswer> =>
  new Promise((resolve) => {
    const id = `panel-favorites-${++requests}`
    const finish = (answer: FavoritesAnswer) => {
      clearTimeout(timer)
      stopListening()
      resolve(answer)
    }
    const timer = setTimeout(() => finish({ profileId: null, favorites: {}, dirty: false }), wait)
    const stopListening = onRendererEvent('controls-favorites', ({ requestId, ...answer }) => {
      if (requestId === id) finish(answer)
    })
    sendFromRenderer('controls-ask-favorites', id)
  })
