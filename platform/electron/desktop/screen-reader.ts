import type { ClientInterface, Variant } from 'dbus-next'
import { desktopBus } from '../lib/session-bus.ts'

const STATUS = 'org.a11y.Status'
const PROPERTY = 'ScreenReaderEnabled'

interface Properties extends ClientInterface {
  Get(face: string, name: string): Promise<Variant<boolean>>
}

/** Tells now and at each change whether somebody has the desktop read to them. Nothing is told where nobody knows. */
export const followScreenReader = async (tell: (isOn: boolean) => void): Promise<void> => {
  const object = await (await desktopBus()).getProxyObject('org.a11y.Bus', '/org/a11y/bus')
  const properties = object.getInterface<Properties>('org.freedesktop.DBus.Properties')
  const look = async () => tell((await properties.Get(STATUS, PROPERTY)).value)
  properties.on('PropertiesChanged', (name: string) => name === STATUS && void look().catch(() => undefined))
  await look()
}
