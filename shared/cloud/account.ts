import type { InterestId } from '#shared/devices'
import type { LocalePreferences, VoiceLocale } from '#shared/localization'
import { endpoint, recordWith } from './rest/index.ts'

/** What an answer without content carries. */
export type Nothing = Record<string, never>

export interface UserPreferences {
  /** Switches that the user turned on. */
  featureFlags: string[]
  isWarningConflictIndicatorsOptOut: boolean
}

/** What the user's organization has turned off. */
export interface UserRestrictions {
  isRemoteControlDisabled: boolean
}

/** What a newcomer told when Norvanta introduced itself. */
export interface Introduction {
  isCompleted: boolean
  interests: InterestId[]
}

export interface UserAccount {
  id: string
  username: string
  email: string
  firstName: string
  isEmailVerified: boolean
  /** The user takes part in news by e-mail. */
  isEmailOptIn: boolean
  /** The user belongs to no organization. */
  hasNoOrgMemberships: boolean
  userPreferences: UserPreferences
  localePreferences: LocalePreferences
  /** Missing for a user whom nothing is forbidden. */
  restrictions?: UserRestrictions | null
  /** Missing for accounts that are older than the introduction: nobody meets it late. */
  introduction?: Introduction | null
}

/** Terms of service that the user has yet to accept. */
export interface PendingTerms {
  requiredVersion: string
  effectiveDate?: string | null
}

export interface TermsAcceptance {
  version: string
  /** Norvanta never tells it. */
  ipAddress: ''
}

export interface PasswordChange {
  oldPassword: string
  newPassword: string
  confirmPassword: string
}

const accountEndpoint = <Request>(method: 'GET' | 'PUT', path: string) =>
  recordWith(endpoint<Request, UserAccount>(method, path), 'id', 'userPreferences', 'localePreferences')

export const accountEndpoints = {
  getCurrentUser: accountEndpoint<Nothing>('GET', '/api/account'),
  deleteCurrentUser: endpoint<Nothing, Nothing>('DELETE', '/api/account'),
  updateUserPreferences: accountEndpoint<UserPreferences>('PUT', '/api/account/preferences'),
  completeIntroduction: accountEndpoint<Pick<Introduction, 'interests'>>('PUT', '/api/account/introduction'),
  updatePassword: endpoint<PasswordChange, Nothing>('PUT', '/api/account/password'),
  updateEmailPreferences: accountEndpoint<{ isEmailOptIn: boolean }>('PUT', '/api/account/email-preferences'),
  requestEmailVerification: endpoint<Nothing, Nothing>('POST', '/api/account/email-verification'),
  saveUserLocales: recordWith(
    endpoint<LocalePreferences, LocalePreferences>('PUT', '/api/account/locales'),
    'defaultLocale',
    'defaultVoiceLocale',
  ),
  getPendingTerms: endpoint<Nothing, { terms: PendingTerms | null }>('GET', '/api/account/pending-terms'),
  acceptTos: endpoint<TermsAcceptance, Nothing>('POST', '/api/account/accepted-terms'),
  getVoiceModelReference: endpoint<{ locale: VoiceLocale; format: 'tar.gz' }, { fileUrl: string }>(
    'GET',
    '/api/voice-models',
  ),
}
