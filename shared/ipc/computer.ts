/** What kind of computer this is, as far as its system tells. */
export interface SystemInfo {
  systemManufacturer?: string
  systemModel?: string
  systemFamily?: string
  formFactor?: FormFactor
  osName?: string
  manufactureYear?: number
}

export type FormFactor =
  'laptop' | 'desktop' | 'all-in-one' | 'handheld' | 'tablet' | 'convertible' | 'detachable' | 'server'

export interface ComputerRequests {
  /** The same on every start, also after Norvanta was installed anew. Empty when the system tells none. */
  'computer-get-hardware-id': () => string
  'computer-get-name': () => string
  'computer-get-system-info': () => SystemInfo
  /** In MiB. */
  'computer-get-graphics-memory': () => number | null
}
