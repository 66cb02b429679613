import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { basename, dirname, join, relative } from 'node:path'
import { text } from 'node:stream/consumers'
import { extractAll, listPackage } from '@electron/asar'
import { FuseV1Options, getCurrentFuseWire } from '@electron/fuses'
import { NtExecutable, NtExecutableResource, Resource } from 'resedit'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { openPromise } from 'yauzl'
import { getDesktopEnvironmentIdentity } from '#shared/build'
import { Router } from '../../platform/cloud/http/index.ts'
import { addUpdateFeed } from '../../platform/cloud/updates/index.ts'
import { makeInstalledBuild } from '../../scripts/package/installed-build.mjs'
import { packMacUpdate } from '../../scripts/package/mac-update.mjs'
import { writeHollowElectron, writeHollowNode } from '../harness/hollow-electron.ts'
import { eventually, Norvanta } from '../harness/norvanta.ts'

const root = join(import.meta.dirname, '../..')
/** Kept between runs, so that only what has changed is built again. */
const folder = join(root, '.cache/packages')
const electronFolder = join(folder, 'electron')
const nodePackage = join(folder, 'node')
const beta = getDesktopEnvironmentIdentity('beta')

beforeAll(async () => {
  // The test runner's own would bring React's development version into the windows.
  vi.stubEnv('NODE_ENV', 'production')
  await writeHollowElectron(electronFolder)
  writeHollowNode(nodePackage)
})
afterAll(() => vi.unstubAllEnvs())

/** What every build has in its archive, outside of it, and beside it. */
const expectContents = (resources: string) => {
  const archived = listPackage(join(resources, 'app.asar'), { isPack: false })
  for (const path of [
    '/dist/main/index.js',
    '/dist/main/keyboardWorker.js',
    '/dist/preload/index.cjs',
    '/dist/renderer/index.html',
    '/dist/web-page/web-page.js',
    '/node_modules/@microsoft/signalr/package.json',
  ])
    expect(archived).toContain(path)
  expect(
    archived.filter((path) =>
      /\.(?:map|stamp)$|^\/node_modules\/(?:electron|playwright-core|x11)$/.test(path),
    ),
  ).toEqual([])

  const unpacked = readdirSync(join(resources, 'app.asar.unpacked'), { recursive: true }).map(String)
  expect(unpacked).toContain('dist/main/mapi-send-mail.ps1')
  expect(unpacked).toContain('node_modules/@img')
  const native = archived.filter((path) => path.endsWith('.node')).map((path) => path.slice(1))
  expect(native).not.toEqual([])
  expect(unpacked).toEqual(expect.arrayContaining(native))

  for (const path of ['assets/icon.ico', 'knowledge/en']) expect(existsSync(join(resources, path))).toBe(true)
  // Of a module, of one of a worker, of an engine, of an installed package, and of what is fetched.
  const licenses = readFileSync(join(resources, 'licenses.txt'), 'utf8')
  for (const work of ['react', '@nlpjs/nlp', 'vosk-browser', 'sharp', 'llama.cpp'])
    expect(licenses).toMatch(new RegExp(`^${work}(?: [\\d.]+)?\\nLicence: \\S+\\n\\n\\S`, 'm'))
  return archived
}

const [off, on] = Buffer.from('01')
/** Nobody else may use the program, and what people have allowed it. */
const expectSwitches = async (program: string, runAsNode: number | undefined) =>
  expect(await getCurrentFuseWire(program)).toMatchObject({
    [FuseV1Options.RunAsNode]: runAsNode,
    [FuseV1Options.EnableNodeOptionsEnvironmentVariable]: off,
    [FuseV1Options.EnableNodeCliInspectArguments]: off,
    [FuseV1Options.EnableEmbeddedAsarIntegrityValidation]: on,
    [FuseV1Options.OnlyLoadAppFromAsar]: on,
  })

test('The build for Windows has its name, and comes up as an installed application of its flavour', async () => {
  // In the place of a certificate, which nobody has here.
  const [signer, signed] = [join(folder, 'sign.cjs'), join(folder, 'signed.txt')]
  writeFileSync(
    signer,
    `module.exports = (file) => require('node:fs').appendFileSync(${JSON.stringify(signed)}, file + '\\n')`,
  )
  writeFileSync(signed, '')
  vi.stubEnv('WINDOWS_SIGN_HOOK_MODULE_PATH', signer)
  const { build } = await makeInstalledBuild(beta, { system: 'win32', arch: 'x64', folder, electronFolder })
  expect(readFileSync(signed, 'utf8')).toContain('Norvanta Beta.exe')
  await expectSwitches(join(build, 'Norvanta Beta.exe'), on)
  const program = NtExecutable.from(readFileSync(join(build, 'Norvanta Beta.exe')))
  const [facts] = Resource.VersionInfo.fromEntries(NtExecutableResource.from(program).entries)
  expect(facts?.getStringValues({ lang: 1033, codepage: 1200 })).toMatchObject({
    ProductName: 'Norvanta Beta',
    ProductVersion: '4.6.1',
  })
  const resources = join(build, 'resources')
  const archived = expectContents(resources)
  expect(archived).toContain('/node_modules/@nut-tree-fork/libnut-win32')
  expect(archived).not.toContain('/node_modules/@nut-tree-fork/libnut-darwin')

  // Out of its archive, the application runs from the place where it is installed.
  const application = join(resources, 'app')
  extractAll(join(resources, 'app.asar'), application)
  writeFileSync(join(resources, 'config.json'), JSON.stringify({ websiteUrl: 'https://beta.example' }))
  const norvanta = await Norvanta.install({ application: relative(root, application) })
  try {
    await norvanta.start('--packaged')
    const page = await norvanta.window()
    await page.getByRole('link', { name: 'Create Account' }).waitFor()
    expect(await page.evaluate('norvanta.page')).toMatchObject({
      IsPackaged: true,
      config: { websiteUrl: 'https://beta.example' },
    })
    expect(await page.evaluate('document.documentElement.style.cssText')).toContain(beta.outlineColor)
    await eventually('A keyboard worker', () => norvanta.output.includes('Keyboard worker is ready'))
    // Loaded anew, a page would forget what somebody has written in a form.
    const { tray } = JSON.parse(readFileSync(join(norvanta.userData, 'host.json'), 'utf8'))
    const menu = await text(connect(tray).end(JSON.stringify({ do: 'read-application-menu' })))
    expect(menu).toContain('"Paste"')
    expect(menu).not.toMatch(/reload|devtools/i)
    // Nobody sees what an installed program prints.
    const log = () => readFileSync(join(norvanta.userData, 'logs/norvanta.log'), 'utf8')
    await eventually('A log', () => log().includes('Keyboard worker is ready'))
    expect(log()).toMatch(/^\S+ info \[Index\]: Norvanta 4\.6\.1\n/)
  } finally {
    await norvanta.uninstall()
  }
  expect(norvanta.output).not.toMatch(/Problem|No knowledge folder/)
})

/** The links of an archive with where they lead, and the files that can be started. */
const readUpdate = async (file: string) => {
  const archive = await openPromise(file)
  const links: Record<string, string> = {}
  const programs: string[] = []
  for await (const entry of archive.eachEntry()) {
    const mode = entry.externalFileAttributes >>> 16
    if ((mode & 0o170000) === 0o120000)
      links[entry.fileName] = await text(await archive.openReadStreamPromise(entry))
    else if (mode & 0o100 && !entry.fileName.endsWith('/')) programs.push(entry.fileName)
  }
  return { links, programs }
}

test('The build for macOS names itself, its links and why it asks for permissions', async () => {
  const target = { system: 'darwin', arch: 'arm64', folder, electronFolder, nodePackage } as const
  const { build } = await makeInstalledBuild(beta, target)
  const contents = join(build, 'Norvanta Beta.app/Contents')
  // Its scripts have a Node of their own.
  await expectSwitches(join(build, 'Norvanta Beta.app'), off)
  const facts = readFileSync(join(contents, 'Info.plist'), 'utf8').replaceAll(/>\s+</g, '><')
  for (const [key, value] of Object.entries({
    CFBundleDisplayName: '<string>Norvanta Beta</string>',
    CFBundleIdentifier: '<string>com.tavicor.desktop.beta</string>',
    CFBundleURLSchemes: '<array><string>norvanta-beta</string></array>',
    NSMicrophoneUsageDescription: '<string>Norvanta ',
    NSCameraUsageDescription: '<string>Norvanta ',
    NSAppleEventsUsageDescription: '<string>Norvanta ',
  }))
    expect(facts).toContain(`<key>${key}</key>${value}`)
  const resources = join(contents, 'Resources')
  expect(readFileSync(join(resources, 'electron.icns'))).toEqual(readFileSync(join(root, 'assets/icon.icns')))
  const archived = expectContents(resources)
  expect(archived).toContain('/node_modules/@nut-tree-fork/libnut-darwin')
  expect(archived).not.toContain('/node_modules/@nut-tree-fork/libnut-win32')
  expect(readFileSync(join(resources, 'licenses.txt'), 'utf8')).toContain('Copyright Node.js contributors.')

  const reasons = ['en', 'es', 'es_419', 'fr', 'it', 'de', 'ja', 'zh_CN'].map((language) => {
    const texts = readFileSync(join(resources, `${language}.lproj/InfoPlist.strings`), 'utf16le')
    return /^"NSCameraUsageDescription" = "(.*)";$/m.exec(texts)?.[1]
  })
  expect(reasons).toContain('Norvanta 会跟踪您的头部和面部，让您可以用它们控制电脑。')
  expect(new Set(reasons).size).toBe(7)

  // The feed offers it to older versions, and it unpacks to what was signed.
  const update = await packMacUpdate(build, beta, target)
  const { links, programs } = await readUpdate(update)
  const application = 'Norvanta Beta.app/Contents'
  expect(links).toEqual({
    [`${application}/Frameworks/Electron Framework.framework/Versions/Current`]: 'A',
    [`${application}/Frameworks/Electron Framework.framework/Electron Framework`]:
      'Versions/Current/Electron Framework',
  })
  expect(programs).toContain(`${application}/MacOS/Norvanta Beta`)
  expect(programs).toContain(`${application}/Resources/node`)
  const feed = new Router()
  addUpdateFeed(feed, dirname(dirname(update)))
  const request = { method: 'GET', query: new URLSearchParams(), headers: {}, body: Buffer.alloc(0) }
  const path = '/update/darwin_arm64/4.6.0'
  const offer = await feed.handle({ ...request, path, origin: 'http://cloud.test' })
  expect(JSON.parse(String(offer.body))).toMatchObject({
    url: `http://cloud.test${path}/${basename(update)}`,
    name: '4.6.1',
  })
})
