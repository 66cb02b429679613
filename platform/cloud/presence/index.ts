export { type Client, Presence } from './presence.ts'
