import { tellableFailure } from '#renderer/messaging'
import { initializeQueue } from '#shared/lib'
import { i18n } from '#shared/localization'

/** Why a change of the registry failed; null when it didn't. */
export type Outcome = string | null

/** Runs what changes something in a registry, one after another. It never throws, but gives why something failed. */
export const registryOperations = (): ((operation: () => Promise<void>) => Promise<Outcome>) => {
  const queue = initializeQueue()
  return (operation) =>
    queue.run(() =>
      operation().then(
        () => null,
        (error: unknown) => {
          console.error('The registry could not be changed:', error)
          return tellableFailure(i18n.t('common:extensions.failed'), error)
        },
      ),
    )
}
