import { editDistance } from '#shared/lib'
import { closestKey, looseKey } from './name-forms.ts'

const SHORTEST_QUERY = 5

/** The name that was misheard or mistyped by a letter or so; null when it could be one of several. */
export const closestAppName = (query: string, names: readonly string[]): string | null => {
  const wanted = closestKey(query)
  if (wanted.length < SHORTEST_QUERY) return null
  const bound = Math.max(1, Math.floor(wanted.length / 5))
  let best: { name: string; distance: number; isTied: boolean } | null = null
  for (const name of names) {
    const key = closestKey(name)
    if (!key || Math.abs(key.length - wanted.length) > bound) continue
    const distance = editDistance(wanted, key, { allowsSwaps: true })
    if (distance > bound) continue
    if (!best || distance < best.distance) best = { name, distance, isTied: false }
    else if (distance === best.distance && looseKey(name) !== looseKey(best.name)) best.isTied = true
  }
  return best && !best.isTied ? best.name : null
}
