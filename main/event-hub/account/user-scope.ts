import { reportProblem, type UserId } from '#main/node'

/**
 * Holds the user whose data this process works with. Before the first one is known it is undefined and not null,
 * so that services can tell the start of the application from a change of users.
 */
export class UserScope {
  /** Called in this order with the new user and the one before, which is `undefined` the first time. */
  readonly userScopeListeners: ((userId: UserId, previous: UserId | undefined) => void)[] = []
  #scopedUserId: UserId | undefined

  get scopedUserId(): UserId | undefined {
    return this.#scopedUserId
  }

  setUserScope(userId: UserId): void {
    const previous = this.#scopedUserId
    if (userId === previous) return
    this.#scopedUserId = userId
    for (const listener of this.userScopeListeners) {
      try {
        listener(userId, previous)
      } catch (error) {
        reportProblem({ message: 'A service could not switch to another user', error })
      }
    }
  }
}
