import { useEffect, useId } from 'react'
import { createPortal } from 'react-dom'
import { styled } from 'styled-components'
import { create } from 'zustand'
import { AlertToast } from '#renderer/design-system/notices'
import { useAlertsStore } from './alerts-store.ts'

/** Menus and pickers float one below. */
const LAYER = 100_001

/** Over the empty middle of the title bar: pages have their buttons below it. Where it has no middle, under it. */
const top = 'clamp(0.25rem, (52rem - 100vw) * 1000, 3.25rem)'

const Corner = styled.div<{ $atBottom: boolean }>`
  position: fixed;
  ${({ $atBottom }) => ($atBottom ? 'right: 1rem; bottom: 1rem;' : `top: ${top}; left: 50%; translate: -50%;`)}
  z-index: ${LAYER};
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  width: min(22rem, calc(100vw - 2rem));
  pointer-events: none;

  /* It hangs from the title bar, and is as wide as a narrow window. */
  body:has(#user-menu[aria-expanded='true']) > & {
    top: auto;
    bottom: 1rem;
  }
`

/** Layouts within each other may each bring a host. The first shows the toasts, or they'd be read out twice. */
const useHosts = create<readonly string[]>()(() => [])

interface AlertSnackbarProps {
  /** For windows in which people write at the top. */
  atBottom?: boolean
}

/** The toasts of the window. They stay in sight and in hearing while a dialog is open. */
export const AlertSnackbar = ({ atBottom = false }: AlertSnackbarProps) => {
  const { error, success, warning } = useAlertsStore()
  const id = useId()
  const isFirst = useHosts((hosts) => hosts[0] === id)
  useEffect(() => {
    useHosts.setState((hosts) => [...hosts, id], true)
    return () => useHosts.setState((hosts) => hosts.filter((host) => host !== id), true)
  }, [id])

  if (!isFirst) return null
  return createPortal(
    <Corner $atBottom={atBottom} data-react-aria-top-layer>
      <AlertToast severity="error" message={error} />
      <AlertToast severity="success" message={success} />
      <AlertToast severity="warning" message={warning} />
    </Corner>,
    document.body,
  )
}
