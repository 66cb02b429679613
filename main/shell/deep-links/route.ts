/** Every scheme that a link to the application ever had; any build reads them all. */
const prefix = /^(?:tavicor|norvanta(?:-(?:beta|staging|dev|develop))?):\/{2,3}/i

/** Never reached: it only shows whether a link stays inside the application. */
const placeholder = 'https://app.invalid'

/** The route inside the interface that a link asks for, or null when it would lead anywhere else. */
export const normalizeDeepLinkRoute = (link: string): string | null => {
  const rest = link.replace(prefix, '').trim()
  if (rest === '' || rest.startsWith('//') || /^[a-z][a-z\d+.-]*:/i.test(rest)) return null
  const path = rest.startsWith('/') ? rest : `/${rest}`
  if (!URL.canParse(path, placeholder)) return null
  const { origin, pathname, search, hash } = new URL(path, placeholder)
  // Dot segments can leave a second "/" in front, which would read as another host.
  return origin === placeholder && !pathname.startsWith('//') ? `${pathname}${search}${hash}` : null
}

/** A link as it may stand in a log: its query can carry the code of a sign-in. */
export const withoutQuery = (link: string): string => link.replace(/[?#].*$/s, '')
