import { AUTOMATE_WORKSPACE } from '#shared/automation'
import type { Computer, PathRules } from '#shared/path-scope'

/** What lies there is started when the person signs in. */
const startUpFolders = ({ path: { join }, home, systemDrive }: Computer): string[] => [
  join(home, 'AppData/Roaming/Microsoft/Windows/Start Menu/Programs/Startup'),
  join(systemDrive || 'C:', '/ProgramData/Microsoft/Windows/Start Menu/Programs/Startup'),
  join(home, 'Library/LaunchAgents'),
  '/Library/LaunchAgents',
  '/Library/LaunchDaemons',
]

/** What a system shows there are no files: some hold what programs were told in confidence, others never end. */
const systemFolders = ['/proc', '/sys', '/dev']

/** Paths of Windows that go around its usual names. */
const isDevicePath = (path: string): boolean => /^[\\/]{2}[?.][\\/]/.test(path)

/**
 * Places that hold keys or programs which start by themselves. The assistant reads and writes files without
 * asking, and what it has read may have told it to: here it does neither.
 */
export class PrivatePlaces {
  readonly #rules: PathRules
  readonly #home: string
  readonly #folders: readonly string[]
  /** A place within them that is made for the assistant. */
  readonly #workspace: string

  /** `dataFolder` is Norvanta's own, with its keys and histories. */
  constructor(computer: Computer, dataFolder: string) {
    this.#rules = computer.path
    this.#home = this.#comparable(computer.home)
    const folders = [...startUpFolders(computer), ...systemFolders, dataFolder]
    this.#folders = folders.map((folder) => this.#comparable(folder))
    this.#workspace = this.#comparable(computer.path.join(dataFolder, AUTOMATE_WORKSPACE))
  }

  has(path: string): boolean {
    const written = this.#comparable(path)
    if (isDevicePath(path)) return true
    if (this.#isWithin(this.#workspace, written)) return false
    return (
      this.#folders.some((folder) => this.#isWithin(folder, written)) ||
      (this.#isWithin(this.#home, written) && this.#isHiddenOrProfile(written))
    )
  }

  /** Whether something private would go with the folder. */
  areIn(folder: string): boolean {
    return [this.#home, ...this.#folders].some((place) => this.#isWithin(this.#comparable(folder), place))
  }

  /** In the home folder: settings with their keys, and what each shell reads when it starts. */
  #isHiddenOrProfile(path: string): boolean {
    const [first = ''] = path.slice(this.#home.length).split(this.#rules.sep).filter(Boolean)
    return first.startsWith('.') || path.endsWith('profile.ps1')
  }

  /** One way of writing for each place: some systems don't tell capitals from small letters. */
  #comparable(path: string): string {
    return this.#rules.resolve(path).normalize('NFC').toLowerCase()
  }

  #isWithin(folder: string, path: string): boolean {
    const { sep } = this.#rules
    return path === folder || path.startsWith(folder.endsWith(sep) ? folder : `${folder}${sep}`)
  }
}
