/**
 * `process` as the application's own code sees it: that of a Windows program. Node and the packages that
 * carry native code see the real one, so that paths, programs and signals work as they do here.
 */
const key = Symbol.for('norvanta.process')

interface Additions {
  readonly platform: string
  readonly type: 'browser' | 'utility'
  readonly versions: Readonly<Record<string, string>>
  readonly defaultApp?: true
  readonly resourcesPath?: string
  readonly parentPort?: object
}

export const installProcessView = ({ versions, ...additions }: Additions): void => {
  const own: Readonly<Record<string | symbol, unknown>> = {
    ...additions,
    versions: { ...process.versions, ...versions },
    getSystemVersion: () => '10.0.26100',
  }
  const view = new Proxy(process, {
    get: (target, name) => (Object.hasOwn(own, name) ? own[name] : Reflect.get(target, name, target)),
    has: (target, name) => Object.hasOwn(own, name) || Reflect.has(target, name),
    set: (target, name, value) => Reflect.set(target, name, value, target),
  })
  Object.defineProperty(globalThis, key, { value: view, configurable: true })
}
