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

/** What somebody is asked to choose in a dialog of the system. */
export interface PathChoice {
  readonly title?: string
  readonly kind: 'file' | 'folder'
  readonly multiple?: boolean
  /** Extensions of files, without a full stop. Documents of a like kind will do too. */
  readonly extensions?: readonly string[]
  /** Documents of a like kind won't do. */
  readonly isExact?: boolean
}

/** A file or folder that somebody means. */
export interface ChosenPath {
  readonly path: string
  readonly isFolder: boolean
}

interface ComputerRequests {
  /** False when the system itself keeps every program, or Norvanta, from it. */
  'computer-allows-device': (device: 'camera' | 'microphone') => boolean
  /** Tells this computer from others, also after Norvanta was installed anew. Empty when the system has no id. */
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
  /** Empty when nothing was chosen. */
  'computer-choose-paths': (choice: PathChoice) => readonly ChosenPath[]
  /** Tells files from folders, and leaves out what isn't there. */
  'computer-look-at-paths': (paths: readonly string[]) => readonly ChosenPath[]
  /** Picks the paths that aren't in the folder. */
  'computer-paths-outside': (paths: readonly string[], folder: string) => readonly string[]
}

interface ComputerMessagesToMain {
  /** Opens the page of macOS's settings where this permission is given. */
  'computer-open-privacy-settings': (pane: PrivacyPane) => void
}

export interface ComputerChannels {
  requests: ComputerRequests
  toMain: ComputerMessagesToMain
}
