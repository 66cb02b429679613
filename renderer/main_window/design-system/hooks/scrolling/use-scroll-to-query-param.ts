import { useEffect, useEffectEvent } from 'react'
import { useSearchParams } from 'react-router'
import { scrollToWhenReady } from './scroll-to-when-ready.ts'

const NAME = 'scrollToId'

/** Reveals what the address names, such as the setting that a link was about. */
export const useScrollToQueryParam = (): void => {
  const [query, setQuery] = useSearchParams()
  const id = query.get(NAME)
  const forget = useEffectEvent(() =>
    setQuery(
      (before) => {
        before.delete(NAME)
        return before
      },
      { replace: true },
    ),
  )
  useEffect(() => {
    if (id) scrollToWhenReady(id, { maxAttempts: 180, onReveal: () => forget() })
  }, [id])
}
