import { isWebAddress } from '#shared/lib'

/** What becomes of a page's wish to open a new window. */
export type OpenRequest =
  { show: 'browser'; url: string } | { show: 'panel'; route: string } | { show: 'command-feed' }

/** Controls that live in the panel, and what it starts when somebody asks for them from outside. */
const panelControls = [
  ['expression-controls', 'startCamera=true'],
  ['voice-commands', 'startVoice=true'],
] as const

/** The main window's page never opens a plain window: it opens the panel, the feed or the browser. */
export const mainWindowOpenRequest = (url: string, hasPanel: boolean): OpenRequest | null => {
  if (isWebAddress(url)) return { show: 'browser', url }
  const hash = url.indexOf('#')
  if (hash === -1) return null
  const route = url.slice(hash + 1)
  const asks = (name: string): boolean => route.toLowerCase().includes(name)
  const control = hasPanel ? panelControls.find(([name]) => asks(name)) : undefined
  if (control) {
    const [name, start] = control
    const [path = ''] = route.replace(name, 'panel').split('?')
    return { show: 'panel', route: `${path}?noToolbar=true&${start}` }
  }
  if (asks('panel')) return { show: 'panel', route }
  return asks('command-feed') ? { show: 'command-feed' } : null
}
