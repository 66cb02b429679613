import { useEffect } from 'react'
import { useSearchParams } from 'react-router'
import { useDesktopPanelStore } from '../store/index.ts'

/** Starts voice or the camera when the panel's route asks for it, once. */
export const usePanelLaunchQueryParams = (): void => {
  const [query, setQuery] = useSearchParams()
  useEffect(() => {
    const { startVoice, startCamera } = useDesktopPanelStore.getState()
    const starts = Object.entries({ startVoice, startCamera }).filter(([name]) => query.get(name) === 'true')
    if (starts.length === 0) return
    const others = new URLSearchParams(query)
    for (const [name, start] of starts) {
      start()
      others.delete(name)
    }
    setQuery(others, { replace: true })
  }, [query, setQuery])
}
