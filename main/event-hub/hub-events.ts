import type { HubHandlers } from '#main/shell/hub-connection'
import { sendToRenderer } from '#main/shell/ipc'
import { createLogger } from '#main/shell/lib'
import { broadcastToAllWindows } from './broadcast.ts'
import type { HubServices } from './services.ts'

const logger = createLogger('[EventCommunicationService]:')

type Listeners = {
  readonly [List in keyof HubHandlers]?: readonly ((
    services: HubServices,
    ...args: Parameters<HubHandlers[List][number]>
  ) => unknown)[]
}

/** Until the workflows are there, what is meant for them ends here. */
const noted = (event: string) => () => logger.info(`Nobody takes "${event}" of another device yet`)

/**
 * What the events of the real-time hub do on this computer. A subsystem joins with one line in each list
 * that concerns it.
 */
export const hubEventListeners: Listeners = {
  commandHandlers: [({ remoteCommands }, command) => remoteCommands.runCommand(command)],
  commandMacroHandlers: [({ remoteCommands }, command, macro) => remoteCommands.runMacro(command, macro)],
  typeHandlers: [({ remoteCommands }, text) => remoteCommands.typeText(text)],
  userAppInterfaceCommandHandlers: [
    ({ customControls }, { appInterfaceControlId, command = '', additionalCommandValue }) =>
      customControls.sendCustomCommandEvent(appInterfaceControlId, command, true, additionalCommandValue),
  ],

  workflowStartHandlers: [
    ({ settings }, { prompt }) => {
      if (!prompt.trim()) return
      if (settings.getLocalSettings().disableRemoteWorkflows)
        logger.info('Ignoring remote workflow start — remote workflows disabled.')
      else noted('workflow start')()
    },
  ],
  workflowStopHandlers: [noted('workflow stop')],
  workflowInputHandlers: [noted('workflow input')],
  workflowStatusRequestHandlers: [noted('workflow status request')],

  deviceAddedHandlers: [
    ({ accountRecords }, device) => accountRecords.updateLocalDevice(device),
    (services, device) => broadcastToAllWindows(services, 'hub-device-added', device),
  ],
  deviceUpdateHandlers: [
    ({ accountRecords }, device) => accountRecords.updateLocalDevice(device),
    ({ windows }, device) => sendToRenderer(windows.mainWindow, 'hub-device-updated', device),
  ],
  deviceDeleteHandlers: [
    // The hub closes the connection of a device that is gone, and its token opens no other.
    ({ accountRecords, remoteControl }, id) =>
      accountRecords.isThisComputer(id) ? remoteControl.disconnect() : undefined,
    ({ accountRecords }, id) => accountRecords.deleteLocalDevice(id),
    (services, id) => broadcastToAllWindows(services, 'hub-device-deleted', id),
  ],
  deviceTypeThrottleRulesUpdateHandlers: [
    ({ windows }, deviceTypeId, throttleRules) =>
      sendToRenderer(windows.mainWindow, 'hub-throttle-rules-updated', { deviceTypeId, throttleRules }),
  ],

  profileCreatedHandlers: [
    ({ accountRecords }, profile) => accountRecords.updateLocalProfile(profile),
    (services, profile) => broadcastToAllWindows(services, 'hub-profile-created', profile),
  ],
  profileUpdateHandlers: [
    ({ accountRecords }, profile) => accountRecords.updateLocalProfile(profile),
    (services, profile) => broadcastToAllWindows(services, 'hub-profile-updated', profile),
  ],
  profileDeletedHandlers: [
    ({ accountRecords }, id) => accountRecords.deleteLocalProfile(id),
    (services, id) => broadcastToAllWindows(services, 'hub-profile-deleted', id),
  ],

  userAppInterfaceControlsHandlers: [
    (services, overrides) => broadcastToAllWindows(services, 'hub-global-controls-updated', overrides),
  ],
  deviceCustomControlsHandlers: [
    (services, controls) => broadcastToAllWindows(services, 'hub-device-controls-updated', controls),
  ],
  userLocalePreferencesChangedHandlers: [
    ({ locales }, preferences) => locales.updateLocales(preferences),
    (services, preferences) => broadcastToAllWindows(services, 'hub-locales-updated', preferences),
  ],
  userEmailVerifiedHandlers: [({ windows }) => sendToRenderer(windows.mainWindow, 'hub-email-verified')],

  connectionChangedHandlers: [
    ({ remoteCommands }, isConnected) => (isConnected ? undefined : remoteCommands.endConnection()),
    (services, isConnected) => broadcastToAllWindows(services, 'hub-connection-changed', isConnected),
  ],
  errorHandlers: [(_services, error) => logger.error('The real-time hub:', error.message)],
}
