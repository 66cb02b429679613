export { AccountRecords } from './account-records.ts'
export { EventCommunicationService } from './event-communication-service.ts'
export { RemoteControl } from './remote-control.ts'
export { UserScope } from './user-scope.ts'
