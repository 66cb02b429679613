import { z } from 'zod'
import { controlEndpoints } from '#shared/cloud'
import { locales } from '#shared/localization'
import { controlList, type Devices, overrideList, typeControls } from '../devices/index.ts'
import { Refusal } from '../http/index.ts'
import type { Presence } from '../presence/index.ts'
import type { UserApi } from '../session/index.ts'
import { appOverrideList, type OwnPhrases } from './controls.ts'
import { globalControls } from './global-controls.ts'

interface ControlRoutesParts {
  readonly devices: Devices
  readonly phrases: OwnPhrases
  readonly presence: Presence
}

const locale = z.enum(locales.voice)
const query = z.object({ locale })

export const addControlRoutes = (api: UserApi, { devices, phrases, presence }: ControlRoutesParts): void => {
  api.answer(controlEndpoints.getUserAppInterfaceControls, query, ({ locale }, { accountId }) => ({
    controls: globalControls(locale, phrases.of(accountId)),
  }))

  api.answer(
    controlEndpoints.updateAppInterfaceControls,
    z.object({ overrides: appOverrideList }),
    async ({ overrides }, user) => {
      await phrases.change(user.accountId, overrides)
      presence.tell(user, 'UserAppInterfaceControlsUpdated', overrides)
      return {}
    },
  )

  api.answer(
    controlEndpoints.getDeviceCustomControls,
    query,
    ({ locale }, { accountId }, { deviceId = '' }) => ({
      controls: devices.controlsOf(found(devices.get(accountId, deviceId)), locale),
    }),
  )

  api.answer(
    controlEndpoints.updateCustomUserDeviceControls,
    z.object({ locale, controls: controlList }),
    async ({ controls }, user, { deviceId = '' }) => {
      found(await devices.setControls(user, deviceId, controls))
      return {}
    },
  )

  api.answer(
    controlEndpoints.updateDeviceCustomControls,
    z.object({ overrides: overrideList }),
    async ({ overrides }, user, { deviceId = '' }) => {
      found(await devices.setOverrides(user, deviceId, overrides))
      return {}
    },
  )

  api.answer(
    controlEndpoints.getDeviceTypeCustomControls,
    query,
    ({ locale }, _user, { deviceTypeId = '' }) => ({ controls: typeControls(deviceTypeId, locale) }),
  )
}

const found = <Item>(item: Item | null): Item => {
  if (!item) throw new Refusal('This device is not in your account.', 404)
  return item
}
