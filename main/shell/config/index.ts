export { readServiceConfig } from './service-config.ts'
