export { FakeServer, passTime, type ServerBehaviour } from './fake-server.ts'
