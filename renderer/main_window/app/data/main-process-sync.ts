import { useEffect } from 'react'
import {
  deviceInitiatorRef,
  effectiveProfileOf,
  selectShownDevice,
  useDeviceStore,
  useProfilesStore,
} from '#renderer/controls'
import { sendFromRenderer } from '#renderer/messaging'
import { useAuthStore, useCurrentUserStore, useOrganizationStore } from '#renderer/session'
import type { UserDeviceProfile } from '#shared/devices'
import { subscribe } from '#shared/events'

const useSignInSync = () => {
  const refreshToken = useAuthStore((state) => state.refreshToken)
  // A renewal need not bring another refresh token.
  const accessToken = useAuthStore((state) => state.accessToken)
  const isLoading = useAuthStore((state) => state.isLoading)
  useEffect(() => {
    if (!refreshToken || !accessToken || isLoading) return
    const expiration = useAuthStore.getState().expirationDate.toDateString()
    sendFromRenderer('session-updated', {
      access_token: accessToken,
      refresh_token: refreshToken,
      access_token_expiration: expiration,
      refresh_token_expiration: expiration,
      userId: '',
    })
  }, [refreshToken, accessToken, isLoading])
}

const useDevicesSync = () => {
  const devices = useDeviceStore((state) => state.devices)
  // Before the first load the main process knows more than this window.
  const isInitialized = useDeviceStore((state) => state.isInitialized)
  useEffect(() => {
    if (!isInitialized) return
    let isLatest = true
    const send = async () => {
      const outputDeviceProfile = await effectiveProfileOf(selectShownDevice(useDeviceStore.getState()))
      if (isLatest)
        sendFromRenderer('devices-updated', {
          devices,
          outputDeviceProfile,
          initiator: deviceInitiatorRef.current,
        })
    }
    void send()
    return () => {
      isLatest = false
    }
  }, [devices, isInitialized])
}

/** To hand over more of them at once would be felt. */
const PROFILES_AT_ONCE = 100

/** The result ends it, for when there is a newer list. */
const sendProfiles = (profiles: readonly UserDeviceProfile[]): (() => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const sendFrom = (offset: number) => {
    const end = offset + PROFILES_AT_ONCE
    const isLast = end >= profiles.length
    sendFromRenderer('profiles-updated', profiles.slice(offset, end), { offset, isLast })
    if (!isLast) timer = setTimeout(() => sendFrom(end))
  }
  if (profiles.length > 0) sendFrom(0)
  return () => clearTimeout(timer)
}

/** Tells the main process what this window knows of the account; it draws nothing. */
export const MainProcessSync = () => {
  const allProfiles = useProfilesStore((state) => state.allProfiles)
  // Before the first load the main process knows more than this window.
  const memberships = useOrganizationStore((state) => (state.isInitialized ? state.memberships : null))
  const locales = useCurrentUserStore((state) => state.userLocalePreferences)

  useSignInSync()
  useDevicesSync()
  useEffect(() => sendProfiles(allProfiles), [allProfiles])
  useEffect(() => {
    if (memberships) sendFromRenderer('memberships-updated', memberships)
  }, [memberships])
  useEffect(() => {
    if (locales) sendFromRenderer('account-locales-updated', locales)
  }, [locales])
  useEffect(() => subscribe('userUpdated', ({ user }) => sendFromRenderer('account-user-updated', user)), [])
  return null
}
