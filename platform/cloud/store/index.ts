export { type Collection, Store } from './store.ts'
