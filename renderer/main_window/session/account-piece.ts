import type { ApiResult } from '#shared/cloud'

/** One part of the account's data, which a feature loads into its own store. */
export interface AccountPiece {
  readonly name: string
  fromCloud(): Promise<ApiResult>
  /** Takes up the last copy on this computer. */
  fromStorage?(): unknown
  /** Nobody waits for it: it is fetched while the pages are shown already. */
  readonly isBackground?: boolean
}
