import type { OpenedPage } from '#shared/browser'
import { systemClock, wait } from '#shared/lib'
import { failed, type ToolContext, type ToolFailure } from '../tools/index.ts'

/** A page that sends people to the sign-in does so only after it has loaded. */
const SIGN_IN_CHECK_MS = 1500

export const openGooglePage = async (
  { callHost }: ToolContext,
  url: string,
  what: string,
): Promise<OpenedPage> => {
  const page = await callHost('browser-open', url)
  if (page.problem) throw new Error(`${what} could not be opened (${page.problem}).`)
  return page
}

/** Tells the person that they have to sign in first; null when the page is the one that was asked for. */
export const detectGoogleSignInRequired = async (
  { callHost, signal }: ToolContext,
  { tabId, url }: OpenedPage,
  allowedHosts: readonly string[],
  what: string,
): Promise<ToolFailure | null> => {
  await wait(systemClock, SIGN_IN_CHECK_MS, signal)
  const shown = await callHost('browser-read-text', tabId).catch(() => null)
  signal.throwIfAborted()
  const address = shown?.url || url
  const host = URL.canParse(address) ? new URL(address).hostname.toLowerCase() : ''
  if (!host || allowedHosts.some((allowed) => host === allowed || host.endsWith(`.${allowed}`))) return null
  await callHost('browser-show', true, tabId).catch(() => signal.throwIfAborted())
  return failed(
    `It looks like you're not signed in to Google — the Norvanta browser was redirected to a sign-in/landing page (${host}) instead of ${what}. I've opened the browser; please sign in to your Google account there, then ask me to try this again.`,
  )
}
