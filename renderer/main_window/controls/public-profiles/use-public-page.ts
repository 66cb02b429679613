import { useEffect, useRef, useState } from 'react'
import { usePublicProfilesStore } from '#renderer/controls/profiles'
import { pageValues } from '#renderer/messaging'
import type { VoiceLocale } from '#shared/localization'

export const PAGE_SIZE = 24

export interface PublicQuery {
  searchText: string
  locale: VoiceLocale
  /** How many profiles come before the page. */
  skip: number
}

/**
 * Keeps one page of the public profiles in their store. A question that changes meanwhile is asked afterwards. Gives what
 * asks for the page once more.
 */
export const usePublicPage = ({ searchText, locale, skip }: PublicQuery, isOnline: boolean): (() => void) => {
  const [repeats, setRepeats] = useState(0)
  const isLoading = usePublicProfilesStore((state) => state.isLoading)
  const asked = useRef('')
  useEffect(() => {
    const question = JSON.stringify([searchText, locale, skip, isOnline, repeats])
    if (isLoading || asked.current === question) return
    asked.current = question
    void usePublicProfilesStore
      .getState()
      .getPaginatedPublicProfiles(
        { locale, skip, take: PAGE_SIZE, isHidden: false, searchText: searchText.toLowerCase() },
        pageValues().processOS,
      )
  }, [searchText, locale, skip, isOnline, isLoading, repeats])
  return () => setRepeats((count) => count + 1)
}
