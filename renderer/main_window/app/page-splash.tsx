import { NorvantaIcon } from '#renderer/design-system/brand'

/** The page's own splash, drawn on by the interface until there is something to show. */
export const PageSplash = () => (
  <div className="temp-splash">
    <NorvantaIcon />
  </div>
)
