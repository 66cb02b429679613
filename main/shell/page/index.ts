export { ENTRY_URL, isOwnPage, PAGE_SCHEME } from './address.ts'
