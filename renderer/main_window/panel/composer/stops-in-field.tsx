import type { ReactNode } from 'react'
import { FieldSendsGoals } from '#renderer/workflow/run-controls'
import { useDesktopPanelStore } from '../store/index.ts'

/** Lets what stands in the panel know whether the button of its field ends runs. */
export const StopsInField = ({ children }: { children: ReactNode }) => {
  const panelMode = useDesktopPanelStore((state) => state.panelMode)
  return (
    <FieldSendsGoals value={panelMode === 'automate' || panelMode === 'auto'}>{children}</FieldSendsGoals>
  )
}
