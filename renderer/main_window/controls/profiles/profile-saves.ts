import { initializeQueue } from '#shared/lib'

/**
 * Saves of profiles, one after another. Each sends a whole profile, and would undo what another one saves at
 * the same time; so it is put together only when its turn has come.
 */
export const profileSaves = initializeQueue()
