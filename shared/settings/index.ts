export * from './local-app-settings.ts'
