import { randomBytes } from 'node:crypto'
import type { signInPages } from '#shared/cloud'
import {
  type Account,
  type Accounts,
  isEmail,
  MAX_PASSWORD_LENGTH,
  MIN_PASSWORD_LENGTH,
} from '../accounts/index.ts'
import type { Reply, Request } from '../http/index.ts'
import type { Codes } from '../session/index.ts'
import { defaultReturn, pageAddress, readLink, returnAddress, type SignInLink } from './link.ts'
import { pageReply } from './page-reply.ts'
import type { Remembered } from './remembered.ts'
import { fill, localeOf, spokenTime, textsOf } from './texts.ts'
import { type FieldErrors, type Frame, formPage, problemPage, rememberedPage } from './view.ts'

export interface SignInPagesParts {
  readonly accounts: Accounts
  readonly codes: Codes
  readonly remembered: Remembered
}

interface Entered {
  readonly email: string
  readonly firstName: string
  readonly password: string
  readonly isRemembered: boolean
  /** Known to this browser's pages of the cloud alone. */
  readonly browserSecret: string
}

const nothingEntered: Entered = {
  email: '',
  firstName: '',
  password: '',
  isRemembered: false,
  browserSecret: '',
}

/** One request for the sign-in or the sign-up page. */
export class Visit {
  readonly #page: keyof typeof signInPages
  readonly #request: Request
  readonly #parts: SignInPagesParts
  readonly #link: SignInLink | null
  readonly #frame: Frame

  constructor(page: keyof typeof signInPages, request: Request, parts: SignInPagesParts) {
    this.#page = page
    this.#request = request
    this.#parts = parts
    this.#link = readLink(request.query, request.origin)
    const locale = localeOf(request.query.get('culture'), request.headers['accept-language'])
    this.#frame = {
      locale,
      texts: textsOf[locale],
      backAddress: returnAddress(this.#link ?? defaultReturn, { error: 'access_denied' }),
      nonce: randomBytes(16).toString('base64'),
    }
  }

  open(): Reply {
    const link = this.#link
    if (!link) return this.#show(400, problemPage(this.#frame, 'link'))
    const account = this.#parts.remembered.accountIn(this.#request.headers.cookie)
    if (this.#page === 'signUp' || !account || this.#request.query.get('account') === 'other')
      return this.#showForm(link, 200, nothingEntered, {})
    const view = {
      name: account.firstName || account.email,
      email: account.email,
      action: pageAddress('signIn', link),
      otherAddress: pageAddress('signIn', link, { account: 'other' }),
    }
    return this.#show(200, rememberedPage(this.#frame, view))
  }

  async submit(): Promise<Reply> {
    const link = this.#link
    if (!link) return this.#show(400, problemPage(this.#frame, 'link'))
    const retryAddress = pageAddress(this.#page, link)
    if (!isOwnForm(this.#request)) return this.#show(403, problemPage(this.#frame, 'foreign', retryAddress))
    try {
      const form = new URLSearchParams(this.#request.body.toString('utf8'))
      const browserSecret = form.get('browser') ?? ''
      if (form.get('account') === 'remembered') return this.#continueRemembered(link, browserSecret)
      const entered: Entered = {
        email: form.get('email')?.trim() ?? '',
        firstName: form.get('firstName')?.trim().slice(0, 100) ?? '',
        password: form.get('password') ?? '',
        isRemembered: form.has('remember'),
        browserSecret,
      }
      return await (this.#page === 'signUp' ? this.#signUp(link, entered) : this.#signIn(link, entered))
    } catch (error) {
      console.error('A sign-in failed:', error)
      return this.#show(500, problemPage(this.#frame, 'failed', retryAddress))
    }
  }

  #continueRemembered(link: SignInLink, secret: string): Reply {
    const account = this.#parts.remembered.accountFor(this.#request.headers.cookie, secret)
    return account ? this.#finish(link, account, secret) : this.#showForm(link, 200, nothingEntered, {})
  }

  async #signIn(link: SignInLink, entered: Entered): Promise<Reply> {
    const { error } = this.#frame.texts
    const errors: FieldErrors = {
      email: this.#emailError(entered.email),
      password: entered.password ? undefined : error.passwordMissing,
    }
    if (errors.email || errors.password) return this.#showForm(link, 400, entered, errors)
    return this.#checkPassword(link, entered, { password: error.wrong })
  }

  async #signUp(link: SignInLink, entered: Entered): Promise<Reply> {
    const { error } = this.#frame.texts
    const errors: FieldErrors = {
      email: this.#emailError(entered.email),
      password: this.#newPasswordError(entered.password),
    }
    if (errors.email || errors.password) return this.#showForm(link, 400, entered, errors)
    const account = await this.#parts.accounts.create({ ...entered, locale: this.#frame.locale })
    if (account) return this.#finish(link, account, secretToKeep(entered))
    // A form that was sent twice, or somebody who forgot that they have an account: let them in.
    return this.#checkPassword(link, entered, { email: error.emailTaken })
  }

  async #checkPassword(link: SignInLink, entered: Entered, whenWrong: FieldErrors): Promise<Reply> {
    const outcome = await this.#parts.accounts.signIn(entered.email, entered.password)
    if (outcome.kind === 'signed-in') return this.#finish(link, outcome.account, secretToKeep(entered))
    if (outcome.kind === 'wrong') return this.#showForm(link, 400, entered, whenWrong)
    const time = spokenTime(outcome.waitMs, this.#frame.locale)
    return this.#showForm(link, 429, entered, {
      password: fill(this.#frame.texts.error.tooMany, 'time', time),
    })
  }

  /** Sends the person back to the application with a code; with the browser's secret they are remembered. */
  #finish(link: SignInLink, account: Account, browserSecret: string | null): Reply {
    const { codes, remembered } = this.#parts
    const code = codes.issue({ ...link, accountId: account.id })
    return {
      status: 302,
      headers: {
        Location: returnAddress(link, { code }),
        'Set-Cookie': remembered.cookieFor(account, browserSecret),
        'Cache-Control': 'no-store',
        'Referrer-Policy': 'no-referrer',
      },
    }
  }

  #emailError(email: string): string | undefined {
    const { error } = this.#frame.texts
    if (email === '') return error.emailMissing
    return isEmail(email) ? undefined : error.emailInvalid
  }

  #newPasswordError(password: string): string | undefined {
    const { error } = this.#frame.texts
    const length = [...password].length
    if (length === 0) return error.passwordMissing
    if (length < MIN_PASSWORD_LENGTH) return fill(error.passwordShort, 'count', MIN_PASSWORD_LENGTH)
    return length > MAX_PASSWORD_LENGTH ? fill(error.passwordLong, 'count', MAX_PASSWORD_LENGTH) : undefined
  }

  #showForm(link: SignInLink, status: number, entered: Entered, errors: FieldErrors): Reply {
    const { email, firstName, isRemembered } = entered
    const view = {
      kind: this.#page,
      action: pageAddress(this.#page, link, { account: 'other' }),
      otherAddress: pageAddress(this.#page === 'signIn' ? 'signUp' : 'signIn', link),
      email,
      firstName,
      isRemembered,
      errors,
    }
    return this.#show(status, formPage(this.#frame, view))
  }

  #show(status: number, body: string): Reply {
    const { protocol, origin } = new URL(this.#link?.redirectUri ?? defaultReturn.redirectUri)
    return pageReply(this.#frame, body, {
      status,
      formTarget: protocol.startsWith('http') ? origin : protocol,
    })
  }
}

const secretToKeep = ({ isRemembered, browserSecret }: Entered): string | null =>
  isRemembered ? browserSecret : null

/** Whether the form was sent from the cloud's own page; browsers let no other page claim that. */
export const isOwnForm = ({ headers, origin }: Request): boolean =>
  headers.origin === undefined ? headers['sec-fetch-site'] === 'same-origin' : headers.origin === origin
