import { getRoute } from '#renderer/navigation'

/** The main process turns a new window on this route into the command feed. */
export const openCommandFeed = (): void => {
  window.open(getRoute('/command-feed?refocusMain=true&noToolbar=true'), 'command-feed')
}
