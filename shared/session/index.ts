export * from './storage-keys.ts'
