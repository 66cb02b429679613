export * from './key-mappings.ts'
