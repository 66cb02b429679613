import { z } from 'zod'
import type { ExtensionRegistration } from '#shared/cloud'

/** Which entries of a list are wanted, and in which order; the newest first unless something else is said. */
export const listQuerySchema = z.object({
  modifiedSince: z.string().optional(),
  sortBy: z.string().optional(),
  searchPhrase: z.string().nullish(),
  category: z.string().nullish(),
  skip: z.coerce.number().int().min(0).optional(),
  take: z.coerce.number().int().min(1).max(100).optional(),
})

export type ListQuery = z.infer<typeof listQuerySchema>

type Entry = ExtensionRegistration

const dateOf = ({ publishedDate, modifiedDate }: Entry): string => publishedDate ?? modifiedDate ?? ''

const orders: Readonly<Record<string, (one: Entry, other: Entry) => number>> = {
  name: (one, other) => one.displayName.localeCompare(other.displayName),
  rating: (one, other) => (other.averageRating ?? 0) - (one.averageRating ?? 0),
  installs: (one, other) => (other.installCount ?? 0) - (one.installCount ?? 0),
}
const newestFirst = (one: Entry, other: Entry) => dateOf(other).localeCompare(dateOf(one))

const wordsOf = ({ name, displayName, shortDescription, description, categories }: Entry): string =>
  [name, displayName, shortDescription, description, ...(categories ?? [])].join(' ').toLowerCase()

/** The part of a list that somebody asked for. */
export const selected = (
  entries: readonly Entry[],
  { modifiedSince, sortBy = '', searchPhrase, category, skip = 0, take }: ListQuery,
): Entry[] => {
  const since = modifiedSince ? Date.parse(modifiedSince) : Number.NaN
  const words = (searchPhrase ?? '').toLowerCase().split(/\s+/).filter(Boolean)
  const wanted = category?.trim().toLowerCase()
  return entries
    .filter((entry) => Number.isNaN(since) || Date.parse(entry.modifiedDate ?? '') > since)
    .filter((entry) => !wanted || entry.categories?.some((one) => one.toLowerCase() === wanted))
    .filter((entry) => {
      const text = words.length > 0 ? wordsOf(entry) : ''
      return words.every((word) => text.includes(word))
    })
    .sort(Object.hasOwn(orders, sortBy) ? orders[sortBy] : newestFirst)
    .slice(skip, take && skip + take)
}
