import { useEffect } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'

/** Where those wait who have yet to prove their address. */
export const GATED_PATHS = ['/email-not-verified'] as const

type Permission = 'default' | 'isEmailNotVerified'

/** Keeps members of an organization on the page about their address until it is verified. */
export const useEmailVerificationGate = (): { permission: Permission } => {
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const isSignedIn = useAuthStore((state) => state.isAuthenticated)
  const isKnown = useCurrentUserStore((state) => state.currentUser !== null)
  const isHeld = useCurrentUserStore((state) => !state.hasNoOrgMemberships && !state.isEmailVerified)
  const permission = isSignedIn && isKnown && isHeld ? 'isEmailNotVerified' : 'default'
  const isThere = GATED_PATHS.some((path) => pathname.includes(path))

  useEffect(() => {
    if (!isSignedIn || !isKnown || isThere === isHeld) return
    void navigate(isHeld ? GATED_PATHS[0] : '/', { replace: true })
  }, [isSignedIn, isKnown, isHeld, isThere, navigate])

  return { permission }
}
