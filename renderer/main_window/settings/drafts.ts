import { getValueAtPath, setNestedValue } from '#shared/lib'

/** A record with the draft's values at some paths, such as "globalShortcuts.togglePanel". Neither is touched. */
export const withPaths = <T extends object>(record: T, draft: T, paths: readonly string[]): T => {
  const merged = structuredClone(record)
  for (const path of paths)
    setNestedValue(merged, path.split('.'), structuredClone(getValueAtPath(draft, path)))
  return merged
}
