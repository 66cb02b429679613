import { profileSaves, useProfilesStore } from '#renderer/controls/profiles'
import { onRendererEvent } from '#renderer/messaging'
import { cloud, onTopOfNewest } from '#renderer/session'
import type { PanelFavorites } from '#shared/devices'
import { publish } from '#shared/events'
import {
  buildFavoritesUpdateModel,
  changedFavorites,
  type Favorites,
  favoritesDifferFromProfile,
} from './apply-favorites.ts'

/** Whoever sets several stars causes one save. */
const SAVE_AFTER = 1000
const TRY_AGAIN_AFTER = 30_000

/** Saves the stars of one of the user's own profiles; true when the account has them. */
export const persistFavorites = (profileId: string, favorites: Favorites): Promise<boolean> =>
  // The whole profile is sent, so it must be the one that an editor has just saved.
  profileSaves.run(async () => {
    const profile = useProfilesStore.getState().allProfiles.find(({ id }) => id === profileId)
    if (!profile || profile.isPublic) return false
    if (!favoritesDifferFromProfile(profile, favorites)) return true
    const { resultType, data } = await onTopOfNewest(cloud().profiles.getDeviceProfiles(), (profiles) => {
      const newest = profiles.find(({ id }) => id === profileId) ?? profile
      const model = buildFavoritesUpdateModel(newest, changedFavorites(profile, favorites))
      return cloud().profiles.updateProfile(profileId, model)
    })
    if (resultType !== 'Ok' || !data) return false
    publish('userProfileUpdated', { profile: data })
    return true
  })

/** Saves the panel's stars soon after the last one. The panel can't: its copy of the profile may be old. */
export const followFavorites = (): (() => void) => {
  const waiting = new Map<string, Favorites>()
  let timer: ReturnType<typeof setTimeout> | undefined
  const saveIn = (time: number) => {
    clearTimeout(timer)
    timer = setTimeout(save, time)
  }
  const save = async () => {
    for (const [profileId, favorites] of [...waiting]) {
      const isSaved = await persistFavorites(profileId, favorites)
      if (isSaved && waiting.get(profileId) === favorites) waiting.delete(profileId)
    }
    if (waiting.size > 0) saveIn(TRY_AGAIN_AFTER)
  }
  const note = ({ requestId, profileId, favorites, dirty }: PanelFavorites) => {
    if (requestId !== null || !dirty || !profileId) return
    waiting.set(profileId, favorites)
    saveIn(SAVE_AFTER)
  }
  const stopListening = onRendererEvent('controls-favorites', note)
  return () => {
    clearTimeout(timer)
    stopListening()
  }
}
