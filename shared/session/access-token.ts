/** Claims that may name the user, the first that does so wins. */
const userIdClaims = [
  'nameid',
  'UserId',
  'userId',
  'user_id',
  'sub',
  'http://schemas.xmlsoap.org/ws/2005/05/identity/claims/nameidentifier',
]

const readPayload = (part: string): unknown => {
  const bytes = atob(part.replaceAll('-', '+').replaceAll('_', '/'))
  return JSON.parse(new TextDecoder().decode(Uint8Array.from(bytes, (byte) => byte.charCodeAt(0))))
}

/**
 * The user whom an access token names. Its signature and expiry aren't checked: the id only chooses
 * whose data on this computer is used.
 */
export const getUserIdFromAccessToken = (token: string | null | undefined): string | null => {
  const payload = token?.split('.')[1]
  if (payload === undefined) return null
  try {
    const claims = readPayload(payload) as Record<string, unknown>
    const id = userIdClaims.map((claim) => claims[claim]).find((value) => value && typeof value === 'string')
    return typeof id === 'string' ? id : null
  } catch (error) {
    // The message of a parse error quotes the token.
    const { name } = error as Error
    console.warn('[authToken]: Failed to decode userId from access token:', name)
    return null
  }
}
