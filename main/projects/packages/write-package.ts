import { writeFile } from 'node:fs/promises'
import { ZipFile } from 'yazl'
import { writeFileAtomic } from '#main/node'

interface PackageContents {
  /** Texts by their names in the package. */
  readonly texts: Readonly<Record<string, string>>
  readonly files: readonly { readonly path: string; readonly packagePath: string }[]
  readonly folders: readonly string[]
}

/** Writes a package piece by piece, whatever its size. It stands under its name only when it is whole. */
export const writePackage = (target: string, { texts, files, folders }: PackageContents): Promise<void> =>
  writeFileAtomic(target, async (file) => {
    const zip = new ZipFile()
    // A file can go, or change, while the others are read.
    zip.on('error', (error: Error) => zip.outputStream.emit('error', error))
    for (const [name, text] of Object.entries(texts)) zip.addBuffer(Buffer.from(text), name)
    for (const folder of folders) zip.addEmptyDirectory(folder)
    for (const { path, packagePath } of files) zip.addFile(path, packagePath)
    zip.end()
    await writeFile(file, zip.outputStream)
  })
