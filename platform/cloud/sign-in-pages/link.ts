import { getDesktopDeepLinkScheme, getDesktopDeepLinkSchemes } from '#shared/build'
import { signInPages } from '#shared/cloud'
import { localClient } from '#shared/config'

/** What the application's link asks of the sign-in pages. */
export interface SignInLink {
  readonly clientId: string
  readonly redirectUri: string
  readonly state: string | null
  readonly culture: string | null
}

/** The way back for a link that names none we know. */
export const defaultReturn = { redirectUri: `${getDesktopDeepLinkScheme()}://authcallback`, state: null }

/** The addresses to which a code may go: each build's own scheme and the portal. */
const redirectUris = (origin: string): string[] => [
  ...['production', 'beta', 'staging', 'develop']
    .flatMap(getDesktopDeepLinkSchemes)
    .map((scheme) => `${scheme}://authcallback`),
  `${origin}/authcallback`,
  `${origin}/`,
]

/** Reads the query of a link; nothing when a code must not be given out for it. */
export const readLink = (query: URLSearchParams, origin: string): SignInLink | null => {
  const clientId = query.get('client_id')
  const redirectUri = query.get('redirect_uri')
  if (clientId !== localClient.clientId || !redirectUri) return null
  if (!redirectUris(origin).includes(redirectUri)) return null
  return { clientId, redirectUri, state: query.get('state'), culture: query.get('culture') }
}

/** The same link for another page, or with a wish added. */
export const pageAddress = (
  page: keyof typeof signInPages,
  { clientId, redirectUri, state, culture }: SignInLink,
  more: Readonly<Record<string, string>> = {},
): string => {
  const query = new URLSearchParams({ client_id: clientId, redirect_uri: redirectUri, ...more })
  if (state !== null) query.set('state', state)
  if (culture !== null) query.set('culture', culture)
  return `${signInPages[page]}?${query}`
}

/** Where the person goes from here, with a code or with the reason why there is none. */
export const returnAddress = (
  { redirectUri, state }: Pick<SignInLink, 'redirectUri' | 'state'>,
  answer: { readonly code: string } | { readonly error: string },
): string => {
  const address = new URL(redirectUri)
  for (const [name, value] of Object.entries(answer)) address.searchParams.set(name, value)
  if (state !== null) address.searchParams.set('state', state)
  return address.href
}
