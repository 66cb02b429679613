import { z } from 'zod'
import { interestIds } from '#shared/devices'
import { createUUID } from '#shared/lib'
import {
  DefaultVoiceLocale,
  defaultLocalePreferences,
  getSupportedLocale,
  type LocalePreferences,
  locales,
} from '#shared/localization'
import type { Collection, Store } from '../store/index.ts'
import { AttemptLimit } from './attempt-limit.ts'
import { hashPassword, isPassword } from './passwords.ts'

const accountSchema = z.object({
  id: z.string().min(1),
  email: z.string(),
  firstName: z.string(),
  password: z.object({ salt: z.string(), hash: z.string() }),
  /** The display language; at first the one in which the account was made. */
  locale: z.string(),
  /** Missing until the user chose one. */
  voiceLocale: z.enum(locales.voice).optional(),
  createdAt: z.string(),
  isEmailOptIn: z.boolean().default(false),
  featureFlags: z.array(z.string()).default([]),
  isWarningConflictIndicatorsOptOut: z.boolean().default(false),
  /** The first profile was made; when the user deletes it, it stays away. */
  hasFirstProfile: z.boolean().default(false),
  /** The version of the terms of service that the user agreed to last. */
  acceptedTerms: z.string().optional(),
  /** Missing for accounts that were made before there was an introduction. */
  introduction: z.object({ isCompleted: z.boolean(), interests: z.array(z.enum(interestIds)) }).optional(),
})

export type Account = z.infer<typeof accountSchema>

export interface NewAccount {
  readonly email: string
  readonly firstName: string
  readonly password: string
  readonly locale: string
}

export type SignInOutcome =
  | { readonly kind: 'signed-in'; readonly account: Account }
  | { readonly kind: 'wrong' }
  | { readonly kind: 'too-many'; readonly waitMs: number }

/** An address as it is stored and compared: dictation and phones like to begin it with a capital. */
export const normalizedEmail = (email: string): string => email.trim().toLowerCase()

export const isEmail = (text: string): boolean =>
  text.length <= 254 && /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text.trim())

export const localesOf = ({ locale, voiceLocale }: Account): LocalePreferences => ({
  defaultLocale: getSupportedLocale(locale, 'display') ?? defaultLocalePreferences.defaultLocale,
  defaultVoiceLocale: voiceLocale ?? getSupportedLocale(locale, 'voice') ?? DefaultVoiceLocale,
})

export class Accounts {
  readonly #records: Collection<Account>
  readonly #clock: () => number
  readonly #limit: AttemptLimit

  private constructor(records: Collection<Account>, clock: () => number) {
    this.#records = records
    this.#clock = clock
    this.#limit = new AttemptLimit(clock)
  }

  static async open(store: Store, clock: () => number): Promise<Accounts> {
    return new Accounts(await store.collection('accounts', accountSchema), clock)
  }

  get(id: string): Account | undefined {
    return this.#records.get(id)
  }

  withEmail(email: string): Account | undefined {
    const name = normalizedEmail(email)
    return this.#records.find((account) => account.email === name)
  }

  async signIn(email: string, password: string): Promise<SignInOutcome> {
    const name = normalizedEmail(email)
    const waitMs = this.#limit.begin(name)
    if (waitMs > 0) return { kind: 'too-many', waitMs }
    const account = this.withEmail(email)
    if (!(await isPassword(password, account?.password)) || !account) return { kind: 'wrong' }
    this.#limit.succeeded(name)
    return { kind: 'signed-in', account }
  }

  /** Makes an account; none when the address already has one. */
  async create({ email, firstName, password, locale }: NewAccount): Promise<Account | null> {
    const account: Account = {
      id: createUUID(),
      email: normalizedEmail(email),
      firstName: firstName.trim(),
      password: await hashPassword(password),
      locale,
      createdAt: new Date(this.#clock()).toISOString(),
      isEmailOptIn: false,
      featureFlags: [],
      isWarningConflictIndicatorsOptOut: false,
      hasFirstProfile: false,
      introduction: { isCompleted: false, interests: [] },
    }
    return this.#records.change((accounts) => {
      if ([...accounts.values()].some((other) => other.email === account.email)) return null
      accounts.set(account.id, account)
      return account
    })
  }

  /** Changes some fields of an account; nothing when it is gone. */
  async update(id: string, changes: Partial<Omit<Account, 'id' | 'password'>>): Promise<Account | null> {
    return this.#records.change((accounts) => {
      const account = accounts.get(id)
      if (!account) return null
      const changed = { ...account, ...changes }
      accounts.set(id, changed)
      return changed
    })
  }

  async setPassword(id: string, password: string): Promise<void> {
    const hash = await hashPassword(password)
    await this.#records.change((accounts) => {
      const account = accounts.get(id)
      if (account) accounts.set(id, { ...account, password: hash })
    })
  }

  async delete(id: string): Promise<void> {
    await this.#records.change((accounts) => accounts.delete(id))
  }
}
