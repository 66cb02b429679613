import type { ReactNode } from 'react'
import { create } from 'zustand'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import type { BannerColor, IconName } from '#shared/theme'

export interface Banner {
  id: string
  /** Without one the banner shows nothing. */
  title?: string
  subtitle?: ReactNode
  subtitleAction?: ReactNode
  icon?: IconName
  children?: ReactNode
  color?: BannerColor
  borderless?: boolean
  /** Held by the store: the removal that is due. */
  timeout?: ReturnType<typeof setTimeout>
}

type Kind = 'error' | 'success' | 'warning'

interface AlertsState extends Record<Kind, string | null> {
  bannerMap: ReadonlyMap<string, Banner>
  /** In the order in which their ids first came. */
  bannersArray: readonly Banner[]

  showError(message: string, durationMs?: number): void
  showSuccess(message: string, durationMs?: number): void
  showWarning(message: string, durationMs?: number): void
  /** Adds the banner, or replaces the one with its id. */
  addBanner(banner: Banner, durationMs?: number): void
  removeBanner(id: string): void
}

const TOAST_MS = 5000

/** Short outcomes as toasts, lasting conditions as banners. */
export const useAlertsStore = create<AlertsState>()((set, get) => {
  /** Each message has its whole time, also when it takes the place of another. */
  const show = (kind: Kind) => {
    let timer: ReturnType<typeof setTimeout> | undefined
    return (message: string, durationMs = TOAST_MS) => {
      clearTimeout(timer)
      set({ [kind]: message })
      timer = setTimeout(() => set({ [kind]: null }), durationMs)
    }
  }
  const setBanners = (bannerMap: ReadonlyMap<string, Banner>) =>
    set({ bannerMap, bannersArray: [...bannerMap.values()] })

  return {
    error: null,
    success: null,
    warning: null,
    bannerMap: new Map(),
    bannersArray: [],

    showError: show('error'),
    showSuccess: show('success'),
    showWarning: show('warning'),

    addBanner: (banner, durationMs) => {
      const { bannerMap, removeBanner } = get()
      clearTimeout(bannerMap.get(banner.id)?.timeout)
      const timeout = durationMs ? setTimeout(() => removeBanner(banner.id), durationMs) : undefined
      setBanners(new Map(bannerMap).set(banner.id, { ...banner, timeout }))
    },

    removeBanner: (id) => {
      const { bannerMap } = get()
      const banner = bannerMap.get(id)
      if (!banner) return
      clearTimeout(banner.timeout)
      setBanners(new Map([...bannerMap].filter(([other]) => other !== id)))
    },
  }
})

/** Shows what other modules tell over the bus; the result ends it. */
export const followAlertTopics = (): (() => void) => {
  const { showError, showSuccess, showWarning } = useAlertsStore.getState()
  return together(
    subscribe('alertError', ({ message }) => showError(message)),
    subscribe('alertSuccess', ({ message }) => showSuccess(message)),
    subscribe('alertWarning', ({ message }) => showWarning(message)),
  )
}
