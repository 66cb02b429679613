import type { ScopeContext } from './computer.ts'

/** Without a folder there is no boundary, even when one was asked for. */
export const scopeOfSettings = ({
  workspaceFolderPath,
  restrictToFolder,
  newFileFolderPath,
}: { readonly [Field in keyof ScopeContext]?: ScopeContext[Field] | undefined }): ScopeContext => {
  const folder = workspaceFolderPath?.trim() || null
  return {
    workspaceFolderPath: folder,
    restrictToFolder: folder !== null && restrictToFolder === true,
    newFileFolderPath: newFileFolderPath?.trim() || null,
  }
}
