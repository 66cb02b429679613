/** The server itself: who may ask, on which port, and how it answers. */
export { AutomateHttpServer } from './automate-http-server.ts'
export { AutomateHttpSettingsStore, type AutomatePreferences } from './automate-http-settings-store.ts'
export { healthOf } from './health.ts'
export { AutomateHttpError, errorEnvelope, json, readJsonBody, readRawBody } from './http.ts'
export { readLaunchOption } from './launch-options.ts'
export { type Exchange, jsonRoute, type RouteHandler, route } from './routes.ts'
export { SseStream } from './sse-stream.ts'
