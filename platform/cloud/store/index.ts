export { laterDate } from './later-date.ts'
export { type Collection, Store } from './store.ts'
