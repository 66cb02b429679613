/** Signing in to servers with the person's browser, and what they get for it. */
export { BrowserAnswers } from './browser-answers.ts'
export { ServerTokens } from './server-tokens.ts'
export type { SignInParts } from './sign-in.ts'
