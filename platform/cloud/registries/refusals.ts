import { type Account, localesOf } from '../accounts/index.ts'
import { Refusal } from '../http/index.ts'
import { type Texts, textsOf } from '../sign-in-pages/index.ts'

export type RefusalReason = keyof Texts['registry']['refused']

/** Turns somebody's request down, with the reason in their language. */
export const refuse = (account: Account | undefined, reason: RefusalReason): Refusal => {
  const locale = account ? localesOf(account).defaultLocale : 'en'
  return new Refusal(textsOf[locale].registry.refused[reason], reason === 'gone' ? 404 : 400)
}
