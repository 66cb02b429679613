import type { LocalePreferences, VoiceLocale } from '#shared/localization'
import {
  accountEndpoints,
  type Introduction,
  type PasswordChange,
  type TermsAcceptance,
  type UserPreferences,
} from './account.ts'
import { type NotificationRequest, notificationEndpoints } from './notifications.ts'
import type { ApiResult, RestClient } from './rest/index.ts'
import { sessionEndpoints, type TokenResponse } from './session.ts'

/** The calls of the cloud that concern the user's own account. */
export class AccountClient {
  readonly #rest: RestClient

  constructor(rest: RestClient) {
    this.#rest = rest
  }

  /** Exchanges the code that a sign-in brought back; a code works once. */
  getToken(clientId: string, code: string, redirectUri: string): Promise<ApiResult<TokenResponse>> {
    return this.#rest.call(sessionEndpoints.getToken, {
      grant_type: 'authorization_code',
      client_id: clientId,
      code,
      redirect_uri: redirectUri,
    })
  }

  /** Renews the tokens; the answer's refresh token takes the place of the one given. */
  refreshToken(
    clientId: string,
    clientSecret: string,
    refreshToken: string,
  ): Promise<ApiResult<TokenResponse>> {
    return this.#rest.call(sessionEndpoints.refreshToken, {
      grant_type: 'refresh_token',
      client_id: clientId,
      client_secret: clientSecret,
      refresh_token: refreshToken,
    })
  }

  getCurrentUser = () => this.#rest.call(accountEndpoints.getCurrentUser, {})

  deleteCurrentUser = () => this.#rest.call(accountEndpoints.deleteCurrentUser, {})

  updateUserPreferences = (preferences: UserPreferences) =>
    this.#rest.call(accountEndpoints.updateUserPreferences, preferences)

  updatePassword = (change: PasswordChange) => this.#rest.call(accountEndpoints.updatePassword, change)

  completeIntroduction = (introduction: Pick<Introduction, 'interests'>) =>
    this.#rest.call(accountEndpoints.completeIntroduction, introduction)
  updateEmailPreferences = (preferences: { isEmailOptIn: boolean }) =>
    this.#rest.call(accountEndpoints.updateEmailPreferences, preferences)

  requestEmailVerification = () => this.#rest.call(accountEndpoints.requestEmailVerification, {})

  saveUserLocales = (preferences: LocalePreferences) =>
    this.#rest.call(accountEndpoints.saveUserLocales, preferences)

  /** The terms of service that the user has yet to accept, if there are any. */
  getPendingTerms = () => this.#rest.call(accountEndpoints.getPendingTerms, {})

  acceptTos = (acceptance: TermsAcceptance) => this.#rest.call(accountEndpoints.acceptTos, acceptance)

  /** Where the offline recogniser's model for a language can be had. */
  getVoiceModelReferenceForLocale = (locale: VoiceLocale, format: 'tar.gz') =>
    this.#rest.call(accountEndpoints.getVoiceModelReference, { locale, format })

  getUserNotificationsAll = () => this.#rest.call(notificationEndpoints.getUserNotificationsAll, {})

  getUserNotificationsUnread = () => this.#rest.call(notificationEndpoints.getUserNotificationsUnread, {})

  markNotificationRead = (notificationId: string) =>
    this.#rest.call(notificationEndpoints.markNotificationRead, {}, { notificationId })

  generateNotification = (notification: NotificationRequest) =>
    this.#rest.call(notificationEndpoints.generateNotification, notification)
}
