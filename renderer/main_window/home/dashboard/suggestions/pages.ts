import type { WorkspaceCard } from '../launch/workspace-card.ts'

const PAGE_SIZE = 4

/** A short pool is filled up from the catalogue, so that a page is full. */
export const suggestionsFrom = (
  pool: readonly WorkspaceCard[],
  catalog: readonly WorkspaceCard[],
): readonly WorkspaceCard[] => {
  if (pool.length >= PAGE_SIZE) return pool
  const others = catalog.filter(({ id }) => !pool.some((card) => card.id === id))
  return [...pool, ...others].slice(0, PAGE_SIZE)
}

const countPages = ({ length }: readonly WorkspaceCard[]): number =>
  Math.max(1, Math.ceil(length / PAGE_SIZE))

/** The last page is full, too: it repeats some of the one before. */
export const pageAt = (cards: readonly WorkspaceCard[], turn: number): readonly WorkspaceCard[] => {
  const start = Math.min((turn % countPages(cards)) * PAGE_SIZE, Math.max(0, cards.length - PAGE_SIZE))
  return cards.slice(start, start + PAGE_SIZE)
}
