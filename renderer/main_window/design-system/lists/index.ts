/** Two kits for short lists: rows with actions, and tables of what leads to what. */
export { ActionList } from './action-list.tsx'
export type { ActionListItem } from './action-list-item.tsx'
export * from './action-list-kit.ts'
export { keepFocusBeside } from './keep-focus.ts'
export * from './listing-table.ts'
export { GrowingList, PagedList } from './long-lists.tsx'
export { Pager } from './pager.tsx'
export { RowGroups } from './row-groups.ts'
