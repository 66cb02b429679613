/** Tells for a few seconds what was understood. It stands over every program, and nobody can click on it. */
export { openCommandFeed } from './open-command-feed.ts'
export { commandFeedRoutes } from './routes.ts'
