import { useState } from 'react'

interface RegistryOperation {
  readonly busy: boolean
  /** Why the last one failed. */
  readonly error: string | null
  /** Whether it succeeded. */
  run(operation: () => Promise<void>): Promise<boolean>
}

/** Follows an operation of a registry's store, whose error tells whether it failed. */
export const useRegistryOperation = (store: {
  getState(): { readonly error: string | null }
}): RegistryOperation => {
  const [state, setState] = useState<{ busy: boolean; error: string | null }>({ busy: false, error: null })
  return {
    ...state,
    async run(operation) {
      setState({ busy: true, error: null })
      await operation()
      const { error } = store.getState()
      setState({ busy: false, error })
      return error === null
    },
  }
}
