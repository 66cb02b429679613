import type { DataRouter } from 'react-router'

/**
 * Opens the application's own pages as the router does, wherever a plain link leads to one. The browser would only
 * change the address: the page would look like the first one of the window, with no way back, and whoever left
 * unsaved work behind would not be asked.
 */
export const followRouteLinks = (router: Pick<DataRouter, 'navigate'>): (() => void) => {
  const follow = (event: MouseEvent) => {
    const { defaultPrevented, button, target, ctrlKey, metaKey, shiftKey, altKey } = event
    if (defaultPrevented || button !== 0 || ctrlKey || metaKey || shiftKey || altKey) return
    const link = target instanceof Element ? target.closest('a') : null
    const address = link?.getAttribute('href')
    if (!address?.startsWith('#/') || link?.target === '_blank') return
    event.preventDefault()
    void router.navigate(address.slice(1))
  }
  document.addEventListener('click', follow)
  return () => document.removeEventListener('click', follow)
}
