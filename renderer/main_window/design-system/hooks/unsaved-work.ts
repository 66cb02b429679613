import { useEffect } from 'react'

const unsaved = new Set<object>()

/** Whether a page in sight has something that nobody has saved, for what ends everything at once. */
export const hasUnsavedWork = (): boolean => unsaved.size > 0

export const useUnsavedWork = (hasChanges: boolean): void =>
  useEffect(() => {
    if (!hasChanges) return
    const work = {}
    unsaved.add(work)
    return () => void unsaved.delete(work)
  }, [hasChanges])
