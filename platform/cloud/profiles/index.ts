export { Profiles } from './profiles.ts'
export { addProfileRoutes } from './routes.ts'
export { Shares } from './shares.ts'
