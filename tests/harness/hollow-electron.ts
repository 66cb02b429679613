import { createWriteStream, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { Data, NtExecutable, NtExecutableResource, Resource } from 'resedit'
import { ZipFile } from 'yazl'

const root = join(import.meta.dirname, '../..')
const { version } = JSON.parse(readFileSync(join(root, 'node_modules/electron/package.json'), 'utf8'))

/** Where the framework's program has its switches: a mark, their form and number, and a letter for each. */
const switches = Buffer.from('dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX\u0001\u000810110011')

/** A program of Windows that does nothing, with an icon and a version to be replaced. */
const program = (): Buffer => {
  const executable = NtExecutable.createEmpty()
  const resources = NtExecutableResource.from(executable)
  const { icons } = Data.IconFile.from(readFileSync(join(root, 'assets/icon.ico')))
  const english = { lang: 1033, codepage: 1200 }
  Resource.IconGroupEntry.replaceIconsForResource(
    resources.entries,
    1,
    english.lang,
    icons.map(({ data }) => data),
  )
  const strings = [{ ...english, values: { ProductName: 'Electron' } }]
  Resource.VersionInfo.create(english.lang, {}, strings).outputToResourceEntries(resources.entries)
  resources.outputResource(executable)
  return Buffer.concat([Buffer.from(executable.generate()), switches])
}

const propertyList = Buffer.from(
  '<?xml version="1.0" encoding="UTF-8"?><plist version="1.0"><dict><key>CFBundleIconFile</key><string>electron.icns</string></dict></plist>',
)

const framework = 'Electron.app/Contents/Frameworks/Electron Framework.framework'
/** Which version of a framework counts is told by links. */
const frameworkLinks: Readonly<Record<string, Buffer>> = {
  [`${framework}/Versions/Current`]: Buffer.from('A'),
  [`${framework}/Electron Framework`]: Buffer.from('Versions/Current/Electron Framework'),
}

const bundle = (path: string, name: string) => ({
  [`${path}${name}.app/Contents/Info.plist`]: propertyList,
  [`${path}${name}.app/Contents/MacOS/${name}`]: Buffer.alloc(0),
})

/** A package of Node for macOS, with nothing that runs. */
export const writeHollowNode = (folder: string): void => {
  mkdirSync(join(folder, 'bin'), { recursive: true })
  writeFileSync(join(folder, 'package.json'), JSON.stringify({ name: 'node', license: 'MIT' }))
  writeFileSync(join(folder, 'LICENSE'), 'Copyright Node.js contributors.')
  writeFileSync(join(folder, 'bin/node'), '', { mode: 0o755 })
}

/** Archives of the desktop framework with all that packaging touches, and nothing that runs. */
export const writeHollowElectron = async (folder: string): Promise<void> => {
  const archives: Readonly<Record<string, Readonly<Record<string, Buffer>>>> = {
    'win32-x64': { 'electron.exe': program(), 'resources/default_app.asar': Buffer.alloc(0) },
    'darwin-arm64': {
      ...bundle('', 'Electron'),
      ...bundle('Electron.app/Contents/Frameworks/', 'Electron Helper'),
      'Electron.app/Contents/Resources/default_app.asar': Buffer.alloc(0),
      [`${framework}/Versions/A/Electron Framework`]: switches,
      ...frameworkLinks,
    },
  }
  mkdirSync(folder, { recursive: true })
  for (const [target, files] of Object.entries(archives)) {
    const archive = new ZipFile()
    for (const [path, content] of Object.entries(files))
      archive.addBuffer(content, path, { mode: path in frameworkLinks ? 0o120755 : 0o100755 })
    archive.end()
    await pipeline(
      archive.outputStream,
      createWriteStream(join(folder, `electron-v${version}-${target}.zip`)),
    )
  }
}
