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

/** What macOS lets a program do only after the person has agreed. */
export type PrivacyPane =
  | 'accessibility'
  | 'inputMonitoring'
  | 'filesAndFolders'
  | 'fullDiskAccess'
  | 'camera'
  | 'microphone'
  | 'screenRecording'

export interface ComputerRequests {
  /** The same on every start, also after Norvanta was installed anew. Empty when the system tells none. */
  'computer-get-hardware-id': () => string
  'computer-get-name': () => string
  /** Found out once; `force` has it found out anew. */
  'computer-get-system-info': (force?: boolean) => SystemInfo
  /** In MiB. */
  'computer-get-graphics-memory': () => number | null
  /** Puts a text on the clipboard; settles when it is there. */
  'computer-copy-text': (text: string) => void
  /** The text on the clipboard; empty when there is none. */
  'computer-read-text': () => string
  'computer-clear-clipboard': () => void
}

export interface ComputerMessagesToMain {
  /** Opens the page of macOS's settings where this permission is given. */
  'computer-open-privacy-settings': (pane: PrivacyPane) => void
}
