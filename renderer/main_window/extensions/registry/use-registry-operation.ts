import { useState } from 'react'
import type { Outcome } from './operations.ts'

interface RegistryOperation {
  readonly busy: boolean
  /** Why the last one failed. */
  readonly error: Outcome
  run(operation: () => Promise<Outcome>): Promise<Outcome>
}

/** Follows a change of the registry, for whoever shows how it goes. */
export const useRegistryOperation = (): RegistryOperation => {
  const [state, setState] = useState<{ busy: boolean; error: Outcome }>({ busy: false, error: null })
  return {
    ...state,
    async run(operation) {
      setState({ busy: true, error: null })
      const error = await operation()
      setState({ busy: false, error })
      return error
    },
  }
}
