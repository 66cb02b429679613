import { createLogger } from '#main/node'
import type { HubHandlers } from '#main/shell/hub-connection'
import { sendToRenderer, tellWindows } from '#main/shell/ipc'
import type { HubServices } from '../services.ts'

const logger = createLogger('[EventCommunicationService]:')

type Listeners = {
  readonly [List in keyof HubHandlers]?: readonly ((
    services: HubServices,
    ...args: Parameters<HubHandlers[List][number]>
  ) => unknown)[]
}

/** Other devices take part in a workflow only while the person wants that. */
const ifAllowed =
  <Args extends readonly unknown[]>(act: (services: HubServices, ...args: Args) => unknown) =>
  (services: HubServices, ...args: Args) => {
    if (services.settingsService.getLocalSettings().disableRemoteWorkflows)
      logger.info('Ignoring remote workflow event — remote workflows disabled.')
    else act(services, ...args)
  }

/**
 * What the events of the real-time hub do on this computer. A subsystem joins with one line in each list
 * that concerns it.
 */
export const hubEventListeners: Listeners = {
  commandHandlers: [({ remoteCommands }, command) => remoteCommands.runCommand(command)],
  commandMacroHandlers: [({ remoteCommands }, command, macro) => remoteCommands.runMacro(command, macro)],
  typeHandlers: [({ remoteCommands }, text) => remoteCommands.typeText(text)],
  userAppInterfaceCommandHandlers: [
    ({ remoteCommands, globalCustomControlsService }, command) =>
      remoteCommands.runControl(() => globalCustomControlsService.handleAppInterfaceCommandReceived(command)),
  ],

  workflowStartHandlers: [
    ({ settingsService, panelWorkflows }, { prompt }) => {
      const goal = prompt.trim()
      if (!goal) return
      if (settingsService.getLocalSettings().disableRemoteWorkflows)
        logger.info('Ignoring remote workflow start — remote workflows disabled.')
      else panelWorkflows.startRemoteWorkflow(goal)
    },
  ],
  workflowStopHandlers: [
    ifAllowed(({ workflowChannel }) =>
      workflowChannel.terminateProcess({ requestId: 'remote-stop', stoppedByUser: true }),
    ),
  ],
  workflowInputHandlers: [
    ifAllowed(({ workflowChannel }, { requestId, answers = {} }) =>
      workflowChannel.provideUserInput({ requestId, answers }),
    ),
  ],
  workflowStatusRequestHandlers: [ifAllowed(({ remoteWorkflows }) => remoteWorkflows.sendAgain())],

  deviceAddedHandlers: [
    ({ accountRecords }, device) => accountRecords.updateLocalDevice(device),
    ({ windowManagementService }, device) => tellWindows(windowManagementService, 'hub-device-added', device),
  ],
  deviceUpdateHandlers: [
    ({ accountRecords }, device) => accountRecords.updateLocalDevice(device),
    ({ windowManagementService }, device) =>
      sendToRenderer(windowManagementService.mainWindow, 'hub-device-updated', device),
  ],
  deviceDeleteHandlers: [
    // The hub closes the connection of a device that is gone, and its token opens no other.
    ({ accountRecords, remoteControl }, id) =>
      accountRecords.isThisComputer(id) ? remoteControl.disconnect() : undefined,
    ({ accountRecords }, id) => accountRecords.deleteLocalDevice(id),
    ({ windowManagementService }, id) => tellWindows(windowManagementService, 'hub-device-deleted', id),
  ],
  deviceTypeThrottleRulesUpdateHandlers: [
    ({ windowManagementService }, deviceTypeId, throttleRules) =>
      sendToRenderer(windowManagementService.mainWindow, 'hub-throttle-rules-updated', {
        deviceTypeId,
        throttleRules,
      }),
  ],

  profileCreatedHandlers: [
    ({ accountRecords }, profile) => accountRecords.updateLocalProfile(profile),
    ({ windowManagementService }, profile) =>
      tellWindows(windowManagementService, 'hub-profile-created', profile),
  ],
  profileUpdateHandlers: [
    ({ accountRecords }, profile) => accountRecords.updateLocalProfile(profile),
    ({ windowManagementService }, profile) =>
      tellWindows(windowManagementService, 'hub-profile-updated', profile),
  ],
  profileDeletedHandlers: [
    ({ accountRecords }, id) => accountRecords.deleteLocalProfile(id),
    ({ windowManagementService }, id) => tellWindows(windowManagementService, 'hub-profile-deleted', id),
  ],

  organizationMembershipUpdateHandlers: [
    ({ accountRecords }, memberships) => accountRecords.updateLocalMemberships(memberships),
    ({ windowManagementService }, memberships) =>
      sendToRenderer(windowManagementService.mainWindow, 'hub-memberships-updated', memberships),
  ],
  organizationMembershipDeleteHandlers: [
    ({ accountRecords }, memberships) => accountRecords.deleteLocalMemberships(memberships),
    ({ windowManagementService }, memberships) =>
      sendToRenderer(windowManagementService.mainWindow, 'hub-memberships-deleted', memberships),
  ],
  organizationUpdatedHandlers: [
    ({ accountRecords }, organization) => accountRecords.updateLocalOrganization(organization),
    ({ windowManagementService }, organization) =>
      sendToRenderer(windowManagementService.mainWindow, 'hub-organization-updated', organization),
  ],

  userAppInterfaceControlsHandlers: [
    ({ globalCustomControlsService }, controls) =>
      globalCustomControlsService.updateAppInterfaceControls(controls),
  ],
  deviceCustomControlsHandlers: [
    ({ globalCustomControlsService }, controls) =>
      globalCustomControlsService.updateDeviceCustomControls(controls),
  ],
  userLocalePreferencesChangedHandlers: [
    ({ locales }, preferences) => locales.updateLocales(preferences),
    ({ windowManagementService }, preferences) =>
      tellWindows(windowManagementService, 'hub-locales-updated', preferences),
  ],
  userEmailVerifiedHandlers: [
    ({ windowManagementService }) => sendToRenderer(windowManagementService.mainWindow, 'hub-email-verified'),
  ],

  connectionChangedHandlers: [
    ({ remoteCommands }, isConnected) => (isConnected ? undefined : remoteCommands.endConnection()),
    ({ windowManagementService }, isConnected) =>
      tellWindows(windowManagementService, 'hub-connection-changed', isConnected),
    ({ remoteWorkflows }, isConnected) => (isConnected ? remoteWorkflows.sendAgain() : undefined),
  ],
  errorHandlers: [(_services, error) => logger.error('The real-time hub:', error.message)],
}
