import { initializeQueue, messageOf } from '#shared/lib'

type Run = (operation: () => Promise<void>) => Promise<void>

/**
 * Runs what changes something, one after another, and keeps why the last one failed. It never throws: screens
 * read the error when an operation has ended.
 */
export const registryOperations = (setError: (error: string | null) => void): Run => {
  const queue = initializeQueue()
  return (operation) =>
    queue.run(async () => {
      setError(null)
      try {
        await operation()
      } catch (error) {
        console.error('The registry could not be changed:', error)
        setError(messageOf(error))
      }
    })
}
