import type { HubEvent, HubEventArguments } from '#shared/cloud'

/** The list of handlers behind each event of the hub. */
const listNames = {
  DeviceAdded: 'deviceAddedHandlers',
  DeviceUpdated: 'deviceUpdateHandlers',
  DeviceDeleted: 'deviceDeleteHandlers',
  DeviceTypeThrottleRulesUpdated: 'deviceTypeThrottleRulesUpdateHandlers',
  ProfileCreated: 'profileCreatedHandlers',
  ProfileUpdated: 'profileUpdateHandlers',
  ProfileDeleted: 'profileDeletedHandlers',
  OrganizationMembershipsUpdated: 'organizationMembershipUpdateHandlers',
  OrganizationMembershipsDeleted: 'organizationMembershipDeleteHandlers',
  OrganizationUpdated: 'organizationUpdatedHandlers',
  UserAppInterfaceControlsUpdated: 'userAppInterfaceControlsHandlers',
  DeviceCustomControlsUpdated: 'deviceCustomControlsHandlers',
  UserLocalePreferencesChanged: 'userLocalePreferencesChangedHandlers',
  UserEmailVerified: 'userEmailVerifiedHandlers',
  Command: 'commandHandlers',
  CommandMacro: 'commandMacroHandlers',
  UserAppInterfaceCommand: 'userAppInterfaceCommandHandlers',
  Type: 'typeHandlers',
  WorkflowStart: 'workflowStartHandlers',
  WorkflowStop: 'workflowStopHandlers',
  WorkflowInput: 'workflowInputHandlers',
  WorkflowStatusRequest: 'workflowStatusRequestHandlers',
  PeerConnectionOffer: 'peerConnectionOfferHandlers',
  PeerConnectionAnswer: 'peerConnectionAnswerHandlers',
  PeerConnectionIceCandidate: 'peerConnectionIceCandidateHandlers',
} as const satisfies Record<HubEvent, string>

type EventLists = {
  readonly [Name in HubEvent as (typeof listNames)[Name]]: ((...args: HubEventArguments<Name>) => void)[]
}

/** Handlers are called in the order of their list. */
export interface HubHandlers extends EventLists {
  /** Told with every change whether the hub can be reached. */
  readonly connectionChangedHandlers: ((isConnected: boolean) => void)[]
  readonly errorHandlers: ((error: Error) => void)[]
}

export const hubEventNames = Object.keys(listNames) as HubEvent[]

export const createHandlerLists = (): HubHandlers => {
  const lists = Object.values(listNames).map((name) => [name, []])
  return { ...Object.fromEntries(lists), connectionChangedHandlers: [], errorHandlers: [] }
}

export const handlersOf = <Name extends HubEvent>(handlers: HubHandlers, name: Name) =>
  handlers[listNames[name]] as unknown as ((...args: HubEventArguments<Name>) => void)[]
