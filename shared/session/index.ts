export { getUserIdFromAccessToken } from './access-token.ts'
export * from './sign-in.ts'
export * from './storage-keys.ts'
