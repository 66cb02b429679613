import { useEffect, useState } from 'react'
import { useBlocker } from 'react-router'

interface NavigationBlocker {
  shouldBlock: boolean
  /** What has to be done before the page may be left after all. */
  onConfirm(): void | Promise<void>
}

/** Holds back what leads away from the page, until its user has decided. */
export const useNavigationBlocker = ({ shouldBlock, onConfirm }: NavigationBlocker) => {
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      // Deeper into the same page nothing is lost.
      shouldBlock && !nextLocation.pathname.includes(currentLocation.pathname),
  )
  const [isConfirming, setIsConfirming] = useState(false)
  const target = blocker.location?.pathname
  useEffect(() => {
    if (target) console.log('Navigation attempt to:', target)
  }, [target])

  return {
    openDialog: blocker.state === 'blocked',
    isConfirming,
    /** Goes on once `onConfirm` is done. When that fails, the question stays. */
    handleConfirm: async () => {
      setIsConfirming(true)
      try {
        await onConfirm()
        blocker.proceed?.()
      } catch (error) {
        console.error('The page is kept, since it could not be saved', error)
      } finally {
        setIsConfirming(false)
      }
    },
    /** Stays. */
    handleCancel: () => blocker.reset?.(),
    /** Goes on as things are. */
    handleContinue: () => blocker.proceed?.(),
  }
}
