export { AccountRecords, UserScope } from './account/index.ts'
export { EventCommunicationService } from './event-communication-service.ts'
export { PanelWorkflows } from './panel-workflows.ts'
export { RemoteControl } from './remote-control.ts'
