import type { MessageBus } from 'dbus-next'

/** The library reaches plain sockets only through a native package, unless they are named this way. */
const plainSocket = (address: string): string =>
  address.replaceAll('unix:path=', 'unix:socket=').replaceAll('unix:abstract=', 'unix:socket=\0')

/** Loads the library only now: most starts need none of it. */
export const connectToBus = async (address = ''): Promise<MessageBus> => {
  const { sessionBus } = await import('dbus-next')
  return new Promise((resolve, reject) => {
    const bus = sessionBus({ busAddress: plainSocket(address) })
    bus.on('error', reject)
    bus.on('connect', () => resolve(bus))
  })
}

let connection: Promise<MessageBus> | null = null

/** The bus on which the programs of this desktop talk, over one connection that keeps nobody alive. */
export const desktopBus = (): Promise<MessageBus> => {
  connection ??= connectToBus(process.env.DBUS_SESSION_BUS_ADDRESS).catch((error: unknown) => {
    connection = null
    throw error
  })
  return connection
}
