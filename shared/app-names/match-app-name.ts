import { closestKey, looseKey, tokenSet } from './name-forms.ts'
import { stripAppExtension } from './strip-app-extension.ts'

type Names = readonly string[]

/** The name that is meant word for word, or whose words are all among those asked for, or the other way round. */
export const matchAppName = (query: string, names: Names): string | null => {
  const wanted = stripAppExtension(query).toLowerCase()
  if (!wanted) return null
  const exact = names.find((name) => stripAppExtension(name).toLowerCase() === wanted)
  if (exact !== undefined) return exact

  const asked = tokenSet(wanted)
  let best: { name: string; shared: number; difference: number } | null = null
  for (const name of names) {
    const tokens = tokenSet(name)
    const shared = [...tokens].filter((token) => asked.has(token)).length
    if (shared === 0 || (shared !== tokens.size && shared !== asked.size)) continue
    const difference = Math.abs(tokens.size - asked.size)
    if (!best || shared > best.shared || (shared === best.shared && difference < best.difference))
      best = { name, shared, difference }
  }
  return best?.name ?? null
}

/** Shorter pieces occur in too many names. */
const SHORTEST_PIECE = 4

/** The name that is the same but for blanks and signs, or else the nearest in length that holds the other. */
export const looseMatchAppName = (query: string, names: Names): string | null => {
  const wanted = looseKey(query)
  if (!wanted) return null
  let best: { name: string; difference: number } | null = null
  for (const name of names) {
    const key = looseKey(name)
    if (key === wanted) return name
    const [short, long] = key.length < wanted.length ? [key, wanted] : [wanted, key]
    const difference = long.length - short.length
    if (short.length >= SHORTEST_PIECE && long.includes(short) && (!best || difference < best.difference))
      best = { name, difference }
  }
  return best?.name ?? null
}

export const findAppName = (query: string, names: Names): string | null =>
  matchAppName(query, names) ?? looseMatchAppName(query, names)

/** Whether both names mean one program: "Word" is also "Microsoft Word". */
export const isSameAppName = (one: string, other: string): boolean => {
  const key = closestKey(one)
  return key !== '' && key === closestKey(other)
}
