/**
 * What has to outlive the page while somebody is away on the cloud's sign-in page. Session storage does:
 * the window keeps it through other sites, and arriving at the landing empties only local storage.
 */
const OPENED_AT = 'signInOpenedAt'
const VALID_FOR_MS = 60 * 60_000

/** Called whenever a link to the sign-in or sign-up page is followed. */
export const noteSignInOpened = (): void => sessionStorage.setItem(OPENED_AT, String(Date.now()))

/**
 * Any program or web page can send a sign-in link with a code. One that nobody here asked for would sign
 * this computer in to the sender's account.
 */
export const isSignInExpected = (): boolean => {
  // The computer's clock may have been set back meanwhile.
  const age = Math.abs(Date.now() - Number(sessionStorage.getItem(OPENED_AT) ?? Number.NaN))
  return age < VALID_FOR_MS
}

export const forgetSignInOpened = (): void => sessionStorage.removeItem(OPENED_AT)
