import { useEffect, useState } from 'react'
import { useBlocker, useLocation } from 'react-router'
import { useOpensDialog } from './use-opens-dialog.ts'

export interface NavigationBlocker {
  shouldBlock: boolean
  /** Ways that lose nothing; without it those that lead deeper into the same page. */
  mayPass?: ((nextPath: string, currentPath: string) => boolean) | undefined
  /** What has to be done before the page may be left after all. */
  onConfirm(): void | Promise<void>
}

const isDeeper = (nextPath: string, currentPath: string) => nextPath.includes(currentPath)

/** Holds back what leads away from the page, until its user has decided. */
export const useNavigationBlocker = ({ shouldBlock, mayPass = isDeeper, onConfirm }: NavigationBlocker) => {
  const isDialog = useOpensDialog()
  // The page's own address, also while a dialog with another one lies over it.
  const { pathname } = useLocation()
  const blocker = useBlocker(({ currentLocation, nextLocation }) => {
    const next = nextLocation.pathname
    // The page stays below a dialog, with all that was changed.
    const isKept = isDialog(next) || (isDialog(currentLocation.pathname) && next === pathname)
    return shouldBlock && !isKept && !mayPass(next, pathname)
  })
  const [isConfirming, setIsConfirming] = useState(false)
  const target = blocker.location?.pathname
  useEffect(() => {
    if (target) console.log('Navigation attempt to:', target)
  }, [target])

  return {
    openDialog: blocker.state === 'blocked',
    isConfirming,
    /** Goes on once `onConfirm` is done. When that fails the page stays, and shows why. */
    handleConfirm: async () => {
      setIsConfirming(true)
      try {
        await onConfirm()
        blocker.proceed?.()
      } catch (error) {
        console.error('The page is kept, since it could not be saved', error)
        blocker.reset?.()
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
