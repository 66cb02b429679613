export interface OpenApp {
  /** The program's name. */
  readonly id: string
  readonly processName: string
}

/** The parts of opening and closing programs that differ between systems. Everything fails with an error. */
export interface AppSystem {
  /** Returns the name that the system has for a program, given the one that people say. */
  applyAlias(name: string): string
  listInstalledNames(): Promise<readonly string[]>
  /** Starts the program or brings it to the front, and gives the name that people know it by. */
  open(name: string, requested: string): Promise<string>
  listOpenApps(): Promise<readonly OpenApp[]>
  close(processName: string): Promise<void>
}
