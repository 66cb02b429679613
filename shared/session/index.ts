export * from './sign-in.ts'
export * from './storage-keys.ts'
