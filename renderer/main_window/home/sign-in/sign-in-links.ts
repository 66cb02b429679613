import { pageValues } from '#renderer/messaging'
import { clientId, redirectUri, signInState } from '#renderer/session'
import { signInPages } from '#shared/cloud'

/** The cloud reads these queries as they stand: nothing in them is encoded. */
export const signInLinks = (displayLocale: string) => {
  const { apiUrl } = pageValues().config
  const query = `client_id=${clientId()}&redirect_uri=${redirectUri()}`
  return {
    signInUrl: `${apiUrl}${signInPages.signIn}?${query}&state=${signInState}`,
    signUpUrl: `${apiUrl}${signInPages.signUp}?${query}&culture=${displayLocale}&state=${signInState}`,
  }
}
