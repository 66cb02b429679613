import { failureText } from '#renderer/messaging'
import { initializeQueue } from '#shared/lib'

type Run = (operation: () => Promise<void>) => Promise<void>

/**
 * Runs what changes something, one after another, and keeps why the last one failed. It never throws: screens
 * read the error when an operation has ended.
 */
export const registryOperations = (setError: (error: string | null) => void): Run => {
  const queue = initializeQueue()
  return (operation) => {
    const done = queue.run(async () => {
      setError(null)
      try {
        await operation()
      } catch (error) {
        console.error('The registry could not be changed:', error)
        setError(failureText(error))
      }
    })
    // Whoever waited for this one reads its error before the next one clears it.
    void queue.run(() => new Promise((resolve) => setTimeout(resolve)))
    return done
  }
}
