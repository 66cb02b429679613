import { z } from 'zod'
import { accountEndpoints, type PendingTerms, type UserAccount } from '#shared/cloud'
import { interestIds } from '#shared/devices'
import { locales, type VoiceLocale } from '#shared/localization'
import { Refusal } from '../http/index.ts'
import type { Presence } from '../presence/index.ts'
import type { Sessions, UserApi } from '../session/index.ts'
import { type Account, type Accounts, localesOf } from './accounts.ts'
import { MAX_PASSWORD_LENGTH, MIN_PASSWORD_LENGTH } from './passwords.ts'

interface AccountRoutesParts {
  readonly accounts: Accounts
  readonly sessions: Sessions
  readonly presence: Presence
  readonly voiceModels: { addressFor(locale: VoiceLocale): string | null }
  /** What everybody has to agree to; nothing as a rule. */
  readonly terms?: PendingTerms
  /** Whether somebody belongs to an organization. */
  readonly isMember: (accountId: string) => boolean
  /** Removes what other rooms keep for an account. */
  readonly forget: (accountId: string) => Promise<void>
}

const nothing = z.object({})
const preferences = z.object({
  featureFlags: z.array(z.string()),
  isWarningConflictIndicatorsOptOut: z.boolean(),
})
const interests = z.object({ interests: z.array(z.enum(interestIds)) })
const passwordChange = z.object({
  oldPassword: z.string(),
  newPassword: z.string().max(MAX_PASSWORD_LENGTH),
  confirmPassword: z.string(),
})
const localePreferences = z.object({
  defaultLocale: z.enum(locales.display),
  defaultVoiceLocale: z.enum(locales.voice),
})
const termsAcceptance = z.object({ version: z.string(), ipAddress: z.literal('') })
const voiceModel = z.object({ locale: z.enum(locales.voice), format: z.literal('tar.gz') })

/** The signed-in person's own record. */
export const addAccountRoutes = (api: UserApi, parts: AccountRoutesParts): void => {
  const { accounts, sessions, presence, terms, isMember } = parts
  const existing = (account: Account | null | undefined): Account => {
    if (!account) throw new Refusal('This account is gone.', 403)
    return account
  }
  const update = async (id: string, changes: Parameters<Accounts['update']>[1]): Promise<UserAccount> =>
    recordOf(existing(await accounts.update(id, changes)), isMember(id))

  api.answer(accountEndpoints.getCurrentUser, nothing, (_, { accountId }) =>
    recordOf(existing(accounts.get(accountId)), isMember(accountId)),
  )
  api.answer(accountEndpoints.updateUserPreferences, preferences, (changes, { accountId }) =>
    update(accountId, changes),
  )
  api.answer(accountEndpoints.completeIntroduction, interests, ({ interests }, { accountId }) =>
    update(accountId, { introduction: { isCompleted: true, interests } }),
  )
  api.answer(
    accountEndpoints.updateEmailPreferences,
    z.object({ isEmailOptIn: z.boolean() }),
    (changes, { accountId }) => update(accountId, changes),
  )

  api.answer(accountEndpoints.updatePassword, passwordChange, async (change, { accountId, sessionId }) => {
    if (change.newPassword !== change.confirmPassword)
      throw new Refusal('The new password and its confirmation differ.')
    if ([...change.newPassword].length < MIN_PASSWORD_LENGTH)
      throw new Refusal(`The new password needs at least ${MIN_PASSWORD_LENGTH} characters.`)
    const { email } = existing(accounts.get(accountId))
    const outcome = await accounts.signIn(email, change.oldPassword)
    if (outcome.kind === 'too-many') throw new Refusal('Too many attempts. Please wait and try again.')
    if (outcome.kind === 'wrong') throw new Refusal('The old password is not right.')
    await accounts.setPassword(accountId, change.newPassword)
    // Somebody who has learned the old one may be signed in elsewhere.
    await sessions.end(accountId, sessionId)
    return {}
  })

  api.answer(accountEndpoints.requestEmailVerification, nothing, () => {
    // No mail leaves this computer, so every address counts as verified from the start.
    throw new Refusal('This e-mail address is verified already.')
  })

  api.answer(accountEndpoints.saveUserLocales, localePreferences, async (chosen, user) => {
    const { defaultLocale: locale, defaultVoiceLocale: voiceLocale } = chosen
    existing(await accounts.update(user.accountId, { locale, voiceLocale }))
    presence.tell(user, 'UserLocalePreferencesChanged', chosen)
    return chosen
  })

  api.answer(accountEndpoints.getPendingTerms, nothing, (_, { accountId }) => {
    const isAccepted = accounts.get(accountId)?.acceptedTerms === terms?.requiredVersion
    return { terms: terms && !isAccepted ? terms : null }
  })
  api.answer(accountEndpoints.acceptTos, termsAcceptance, async ({ version }, { accountId }) => {
    if (version !== terms?.requiredVersion) throw new Refusal('These are not the current terms.')
    await update(accountId, { acceptedTerms: version })
    return {}
  })

  api.answer(accountEndpoints.getVoiceModelReference, voiceModel, ({ locale }) => {
    const fileUrl = parts.voiceModels.addressFor(locale)
    if (!fileUrl) throw new Refusal('There is no voice model for this language here.', 404)
    return { fileUrl }
  })

  api.answer(accountEndpoints.deleteCurrentUser, nothing, async (_, { accountId }) => {
    await parts.forget(accountId)
    await accounts.delete(accountId)
    await sessions.end(accountId)
    return {}
  })
}

const recordOf = (account: Account, isMember: boolean): UserAccount => ({
  id: account.id,
  username: account.email,
  email: account.email,
  firstName: account.firstName,
  isEmailVerified: true,
  isEmailOptIn: account.isEmailOptIn,
  hasNoOrgMemberships: !isMember,
  userPreferences: {
    featureFlags: account.featureFlags,
    isWarningConflictIndicatorsOptOut: account.isWarningConflictIndicatorsOptOut,
  },
  localePreferences: localesOf(account),
  restrictions: null,
  introduction: account.introduction,
})
