import { createUUID } from '#shared/lib'

/**
 * What has to outlive the page while somebody is away on the cloud's sign-in page. Session storage does:
 * the window keeps it through other sites, and arriving at the landing empties only local storage.
 */
const QUESTION = 'signInQuestion'
const VALID_FOR_MS = 60 * 60_000

/**
 * Goes to the cloud with the link, and comes back with the code. The page loads anew after each sign-in
 * and sign-out, so no question uses the mark of another.
 */
export const signInState = createUUID()

/** Called whenever a link to the sign-in or sign-up page is followed. */
export const noteSignInOpened = (): void =>
  sessionStorage.setItem(QUESTION, JSON.stringify({ state: signInState, openedAt: Date.now() }))

/**
 * Any program or web page can send a sign-in link with a code. One that doesn't answer this window's own
 * question would sign this computer in to the sender's account.
 */
export const isSignInExpected = (state: string | null): boolean => {
  const question = JSON.parse(sessionStorage.getItem(QUESTION) ?? 'null')
  // The computer's clock may have been set back meanwhile.
  return question?.state === state && Math.abs(Date.now() - question?.openedAt) < VALID_FOR_MS
}

export const forgetSignInOpened = (): void => sessionStorage.removeItem(QUESTION)
