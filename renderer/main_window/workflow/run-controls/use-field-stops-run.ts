import { createContext, useContext } from 'react'
import { selectHasRunBegun, useWorkflowStore } from '#renderer/workflow/store'

/** Whether the field beside a run sends goals: then its button also ends them. The panel's field does many things. */
export const FieldSendsGoals = createContext(true)

/**
 * Whether the button of the panel's field ends the run now. A second "Stop" beside it would make people choose who
 * press it by its name.
 */
export const useFieldStopsRun = (): boolean => {
  const isOffered = useContext(FieldSendsGoals)
  const hasBegun = useWorkflowStore(selectHasRunBegun)
  return isOffered && hasBegun
}
