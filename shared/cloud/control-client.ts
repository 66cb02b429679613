import type { AppInterfaceControlOverride, CustomControl, CustomControlOverride } from '#shared/devices'
import type { VoiceLocale } from '#shared/localization'
import { controlEndpoints } from './controls.ts'
import type { RestClient } from './rest/index.ts'

/** The calls of the cloud that concern custom controls: global ones, and those of devices. */
export class ControlClient {
  readonly #rest: RestClient

  constructor(rest: RestClient) {
    this.#rest = rest
  }

  getUserAppInterfaceControls = (locale: VoiceLocale) =>
    this.#rest.call(controlEndpoints.getUserAppInterfaceControls, { locale })

  updateAppInterfaceControls = (overrides: AppInterfaceControlOverride[]) =>
    this.#rest.call(controlEndpoints.updateAppInterfaceControls, { overrides })

  getDeviceCustomControls = (deviceId: string, locale: VoiceLocale) =>
    this.#rest.call(controlEndpoints.getDeviceCustomControls, { locale }, { deviceId })

  updateCustomUserDeviceControls = (deviceId: string, controls: CustomControl[], locale: VoiceLocale) =>
    this.#rest.call(controlEndpoints.updateCustomUserDeviceControls, { controls, locale }, { deviceId })

  updateDeviceCustomControls = (deviceId: string, overrides: CustomControlOverride[]) =>
    this.#rest.call(controlEndpoints.updateDeviceCustomControls, { overrides }, { deviceId })

  getDeviceTypeCustomControls = (deviceTypeId: string, locale: VoiceLocale) =>
    this.#rest.call(controlEndpoints.getDeviceTypeCustomControls, { locale }, { deviceTypeId })
}
