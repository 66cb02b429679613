import { useCurrentDeviceStore } from '#renderer/controls'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { together } from '#shared/lib'

const tell = (requestId: string | null) => {
  const { favoritesDirty: dirty, getFavoritesPayload } = useCurrentDeviceStore.getState()
  const { profileId, favorites } = getFavoritesPayload() ?? { profileId: null, favorites: {} }
  sendFromRenderer('controls-favorites', { requestId, profileId, favorites, dirty })
}

/** Has the main window save the stars that are set here. The result ends it. */
export const tellFavorites = (): (() => void) => {
  return together(
    onRendererEvent('controls-ask-favorites', tell),
    useCurrentDeviceStore.subscribe((now, before) => {
      const isNews = now.currentProfile !== before.currentProfile || !before.favoritesDirty
      // Those of a ready-made profile stay on this computer.
      if (now.favoritesDirty && isNews && !now.currentProfile?.isPublic) tell(null)
    }),
  )
}
