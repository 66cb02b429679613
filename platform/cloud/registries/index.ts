export { SkillPackages } from './packages.ts'
export { Registry } from './registry.ts'
export { connectorKind, skillKind } from './rights.ts'
export { addRegistryRoutes } from './routes.ts'
