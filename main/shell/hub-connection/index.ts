/** The connection to the cloud's real-time hub, and the lists of those who listen to it. */
export type { HubHandlers } from './handler-lists.ts'
export { SignalRConnectionService } from './signalr-connection-service.ts'
