export { buildFlags } from './build-flags.ts'
export { readServiceConfig } from './service-config.ts'
