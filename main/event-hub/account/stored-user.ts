import { createLogger, type UserId } from '#main/node'
import type { UserAuthData } from '#shared/ipc'
import { getUserIdFromAccessToken } from '#shared/session'
import type { UserScope } from './user-scope.ts'

const logger = createLogger('[UserScope]:')

interface StoredSignIn {
  initializeLocalData(): Promise<UserAuthData | null>
}

/** The user of the sign-in that this install remembers; one that can't be read counts as signed out. */
const readStoredUser = async (signIn: StoredSignIn): Promise<UserId> => {
  try {
    const record = await signIn.initializeLocalData()
    return record?.userId || getUserIdFromAccessToken(record?.access_token)
  } catch (error) {
    logger.error('The stored sign-in could not be read', error)
    return null
  }
}

/** Sets the scope from the stored sign-in, unless somebody signed in or out in the meantime. */
export const restoreUserScope = async (scope: UserScope, signIn: StoredSignIn): Promise<void> => {
  const userId = await readStoredUser(signIn)
  if (scope.scopedUserId === undefined) scope.setUserScope(userId)
}
