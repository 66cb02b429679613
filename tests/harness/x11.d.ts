/** What journeys need of the package `x11`, beside what the layers use. */
declare module 'x11' {
  export interface XClient {
    ChangeKeyboardControl(values: { readonly autoRepeatMode: 0 | 1 }): void
  }
}
