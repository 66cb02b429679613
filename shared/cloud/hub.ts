import type {
  AppInterfaceControlOverride,
  CommandThrottleRules,
  CustomControlOverride,
  Macro,
  UserDevice,
  UserDeviceProfile,
} from '#shared/devices'
import type { LocalePreferences } from '#shared/localization'
import type { Organization, OrganizationMembership } from './organizations.ts'

/**
 * The purpose of a message of the hub: `account` brings changed records, `control` acts on the computer, `workflow`
 * steers its workflows, `peer` sets up a direct connection.
 */
export type HubMessageKind = 'account' | 'control' | 'workflow' | 'peer'

/** One message of the hub by its kind and its arguments. */
export interface HubMessage<Arguments extends readonly unknown[], Kind extends HubMessageKind> {
  readonly kind: Kind
  /** Never set: it only carries the type. */
  readonly types?: Arguments
}

const message =
  <Kind extends HubMessageKind>(kind: Kind) =>
  <Arguments extends readonly unknown[]>(): HubMessage<Arguments, Kind> => ({ kind })

const account = message('account')
const control = message('control')
const workflow = message('workflow')
const peer = message('peer')

/** A built-in control with the text that belongs to it: what to open, to click or to write about. */
export interface RemoteControl {
  appInterfaceControlId: string
  /** The phrase that fired it. */
  command?: string
  additionalCommandValue?: string
}

export interface RemoteWorkflowStart {
  prompt: string
}

/** Answers to a workflow's question, by the ids of its fields. */
export interface RemoteWorkflowInput {
  requestId: string
  answers?: Record<string, string | string[]>
}

export interface DeviceControlOverrides {
  deviceId: string
  overrides: CustomControlOverride[]
}

/**
 * Right after a client has connected, and before each thing that a device is asked to do, the hub tells in milliseconds
 * how late it is there. When the network has held that up, whoever wanted it has given up.
 */
export const hubTime = 'Time'

/** The hub's messages to the devices of an account, by the names on the wire. */
export const hubEvents = {
  DeviceAdded: account<[device: UserDevice]>(),
  DeviceUpdated: account<[device: UserDevice]>(),
  DeviceDeleted: account<[deviceId: string]>(),
  DeviceTypeThrottleRulesUpdated: account<[deviceTypeId: string, rules: CommandThrottleRules]>(),
  ProfileCreated: account<[profile: UserDeviceProfile]>(),
  ProfileUpdated: account<[profile: UserDeviceProfile]>(),
  ProfileDeleted: account<[profileId: string]>(),
  /** The user's own memberships, as far as they are new, have changed or have ended. */
  OrganizationMembershipsUpdated: account<[memberships: OrganizationMembership[]]>(),
  OrganizationMembershipsDeleted: account<[memberships: OrganizationMembership[]]>(),
  OrganizationUpdated: account<[organization: Organization]>(),
  /** The user's own phrases for global controls; a control without phrases has its default ones back. */
  UserAppInterfaceControlsUpdated: account<[overrides: AppInterfaceControlOverride[]]>(),
  DeviceCustomControlsUpdated: account<[controls: DeviceControlOverrides]>(),
  UserLocalePreferencesChanged: account<[preferences: LocalePreferences]>(),
  UserEmailVerified: account<[notice: { email: string }]>(),

  Command: control<[command: string]>(),
  CommandMacro: control<[command: string, macro: Macro]>(),
  UserAppInterfaceCommand: control<[control: RemoteControl]>(),
  Type: control<[text: string]>(),

  WorkflowStart: workflow<[start: RemoteWorkflowStart]>(),
  WorkflowStop: workflow<[]>(),
  WorkflowInput: workflow<[input: RemoteWorkflowInput]>(),
  WorkflowStatusRequest: workflow<[]>(),

  /** Descriptions and candidates are JSON texts. The peer is named as it wants to be answered. */
  PeerConnectionOffer: peer<[peerId: string, offer: string]>(),
  PeerConnectionAnswer: peer<[peerId: string, answer: string]>(),
  PeerConnectionIceCandidate: peer<[peerId: string, candidate: string]>(),
} as const

/** A device's reports to those who steer it; signed-in people without a device of their own get them. */
export const hubReports = {
  WorkflowStatus: workflow<[deviceId: string, status: WorkflowRemoteStatus]>(),
  WorkflowQuestion: workflow<[deviceId: string, question: WorkflowRemoteQuestion]>(),
  WorkflowQuestionCleared: workflow<[deviceId: string, requestId: string]>(),
} as const

/**
 * A client's calls to the hub. An invocation that waits for its result learns when the hub could not do it: the device
 * is away, the token is not its own.
 */
export const hubMethods = {
  SendPeerConnectionOfferToDevice: peer<[peerId: string, offer: string, deviceToken: string]>(),
  SendPeerConnectionDeviceAnswerToUser: peer<[peerId: string, answer: string]>(),
  SendPeerConnectionIceCandidateToDevice: peer<[peerId: string, candidate: string, deviceToken: string]>(),
  SendPeerConnectionIceCandidateToUser: peer<[peerId: string, candidate: string]>(),

  SendCommandToDevice: control<[deviceId: string, command: string]>(),
  SendCommandMacroToDevice: control<[deviceId: string, command: string, macro: Macro]>(),
  SendAppInterfaceCommandToDevice: control<[deviceId: string, control: RemoteControl]>(),
  SendTextToDevice: control<[deviceId: string, text: string]>(),

  StartWorkflowOnDevice: workflow<[deviceId: string, start: RemoteWorkflowStart]>(),
  StopWorkflowOnDevice: workflow<[deviceId: string]>(),
  SendWorkflowInputToDevice: workflow<[deviceId: string, input: RemoteWorkflowInput]>(),
  RequestWorkflowStatusFromDevice: workflow<[deviceId: string]>(),

  /** Reports of the device that sends them. */
  SendWorkflowStatus: workflow<[status: WorkflowRemoteStatus]>(),
  SendWorkflowQuestion: workflow<[question: WorkflowRemoteQuestion]>(),
  ClearWorkflowQuestion: workflow<[requestId: string]>(),
} as const

/** How far a workflow on another device is. */
export interface WorkflowRemoteStatus {
  isRunning: boolean
  statusMessages: string[]
  steps: {
    id: string
    title: string
    status: string
    toolName?: string | null
    thinking?: string | null
    timestamp?: number | string | null
  }[]
  modelName: string
  availableTools: string[]
}

/** A question of a workflow on another device. */
export interface WorkflowRemoteQuestion {
  requestId: string
  prompt: string
  fields: {
    id: string
    type: 'text' | 'choice' | 'file'
    title?: string | null
    placeholder?: string | null
    options?: unknown[] | null
    allowOther?: boolean | null
    required?: boolean | null
    multiSelect?: boolean | null
  }[]
}

type ArgumentsOfRow<Row> = Row extends HubMessage<infer Arguments, HubMessageKind> ? Arguments : never

export type HubEvent = keyof typeof hubEvents
export type HubReport = keyof typeof hubReports
export type HubMethod = keyof typeof hubMethods
export type HubEventArguments<Name extends HubEvent> = ArgumentsOfRow<(typeof hubEvents)[Name]>
export type HubReportArguments<Name extends HubReport> = ArgumentsOfRow<(typeof hubReports)[Name]>
export type HubMethodArguments<Name extends HubMethod> = ArgumentsOfRow<(typeof hubMethods)[Name]>

/** The events of one kind. */
export type HubEventOf<Kind extends HubMessageKind> = {
  [Name in HubEvent]: (typeof hubEvents)[Name]['kind'] extends Kind ? Name : never
}[HubEvent]
