export interface OpenApp {
  /** The program's name. */
  readonly id: string
  readonly processName: string
}

/** How a program is opened for somebody who must know in which window they are then. */
export interface OpeningManner {
  /** In a window of its own, where the program has several. macOS knows only how to bring it forward. */
  readonly isApart?: boolean
  /** Called when a window that was open already comes forward, and no other is to come. */
  readonly onShown?: () => void
}

/** The parts of opening and closing programs that differ between systems. Everything fails with an error. */
export interface AppSystem {
  /** Returns the name that the system has for a program, given the one that people say. */
  applyAlias(name: string): string
  listInstalledNames(): Promise<readonly string[]>
  /** Starts the program or brings it to the front, and gives the name that people know it by. */
  open(name: string, requested: string, manner?: OpeningManner): Promise<string>
  listOpenApps(): Promise<readonly OpenApp[]>
  close(processName: string): Promise<void>
}
