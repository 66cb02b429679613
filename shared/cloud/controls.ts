import type { AppInterfaceControlOverride, CustomControl, CustomControlOverride } from '#shared/devices'
import type { VoiceLocale } from '#shared/localization'
import type { Nothing } from './account.ts'
import { endpoint, recordWith } from './rest/index.ts'

/** The language in which controls are named and listened for. */
export interface ControlQuery {
  locale: VoiceLocale
}

export interface ControlList {
  controls: CustomControl[]
}

export const controlEndpoints = {
  getUserAppInterfaceControls: recordWith(
    endpoint<ControlQuery, ControlList>('GET', '/api/controls'),
    'controls',
  ),
  /** Gives the listed global controls the user's own phrases; the others stay as they are. */
  updateAppInterfaceControls: endpoint<{ overrides: AppInterfaceControlOverride[] }, Nothing>(
    'PUT',
    '/api/controls',
  ),
  getDeviceCustomControls: recordWith(
    endpoint<ControlQuery, ControlList>('GET', '/api/devices/:deviceId/controls'),
    'controls',
  ),
  /** The built-in controls of a desktop, which it makes itself in the user's language. */
  updateCustomUserDeviceControls: endpoint<ControlQuery & ControlList, Nothing>(
    'PUT',
    '/api/devices/:deviceId/controls',
  ),
  updateDeviceCustomControls: endpoint<{ overrides: CustomControlOverride[] }, Nothing>(
    'PUT',
    '/api/devices/:deviceId/control-overrides',
  ),
  getDeviceTypeCustomControls: recordWith(
    endpoint<ControlQuery, ControlList>('GET', '/api/device-types/:deviceTypeId/controls'),
    'controls',
  ),
}
