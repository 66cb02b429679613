/** Saves a picture of the screen that Norvanta runs on: `npm run look -- picture.png`. */
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { userDataFolder } from './lib/programs.mjs'
import { runScript, SetUpError } from './lib/set-up.mjs'

/** The screen of the running application, which may be one that nobody sees. */
const findDisplay = () => {
  const file = join(userDataFolder(), 'host.json')
  if (!existsSync(file))
    throw new SetUpError("Norvanta isn't running. Start it with `npm start`, then look again.")
  return JSON.parse(readFileSync(file, 'utf8')).display
}

/** @param {string} file @returns {[string, string[], NodeJS.ProcessEnv?]} */
const commandFor = (file) => {
  if (process.platform === 'darwin') return ['screencapture', ['-x', file]]
  if (process.platform === 'win32') {
    const script = `Add-Type -AssemblyName System.Windows.Forms,System.Drawing
$area = [System.Windows.Forms.SystemInformation]::VirtualScreen
$picture = New-Object System.Drawing.Bitmap $area.Width, $area.Height
[System.Drawing.Graphics]::FromImage($picture).CopyFromScreen($area.Location, [System.Drawing.Point]::Empty, $area.Size)
$picture.Save($env:NORVANTA_PICTURE)`
    return ['powershell', ['-NoProfile', '-Command', script], { NORVANTA_PICTURE: file }]
  }
  return ['scrot', ['--overwrite', file], { DISPLAY: findDisplay() }]
}

await runScript(async () => {
  const file = resolve(process.argv[2] ?? 'norvanta.png')
  const [program, args, env] = commandFor(file)
  const { status, stderr, error } = spawnSync(program, args, {
    env: { ...process.env, ...env },
    encoding: 'utf8',
  })
  if (status !== 0) throw new SetUpError(`No picture was taken: ${error?.message ?? stderr}`)
  console.log(`Saved ${file}`)
})
