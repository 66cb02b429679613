import { useEffect, useState } from 'react'
import { invokeFromRenderer } from '#renderer/messaging'

const none: ReadonlySet<string> = new Set()

/** Those of the paths at which nothing is any more. What nobody knows in time doesn't count. */
export const useMissingPaths = (paths: readonly string[]): ReadonlySet<string> => {
  const [missing, setMissing] = useState(none)
  const key = paths.join('\n')
  useEffect(() => {
    if (key === '') return setMissing(none)
    let isWanted = true
    invokeFromRenderer('projects-check-paths', key.split('\n')).then(
      (found) => {
        if (isWanted) setMissing(new Set(Object.keys(found).filter((path) => found[path] === false)))
      },
      () => undefined,
    )
    return () => {
      isWanted = false
    }
  }, [key])
  return missing
}
