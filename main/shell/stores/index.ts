/** What the main process remembers of this install: a store of JSON documents and its long-lived readers. */
export { JsonStore } from './json-store.ts'
export { KeptTokensFile } from './kept-tokens.ts'
export { createLocalStores, type LocalStores } from './local-stores.ts'
export { registerSessionRequests } from './session-requests.ts'
export { type SystemEncryption, TokenSeal } from './token-seal.ts'
