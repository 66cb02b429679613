import { join } from 'node:path'
import { jsonReply, type Reply, type Router } from '../http/index.ts'
import { isNewer, Releases } from './releases.ts'

const nothingNew: Reply = { status: 204 }
const binary = { 'Content-Type': 'application/octet-stream' }

/**
 * The update feed. Each system asks in its own way: Windows for a list of packages, macOS for the newest
 * version. The packages lie in a folder for each system, such as "win32_x64".
 */
export const addUpdateFeed = (router: Router, folder: string): void => {
  const releasesOf = (system = ''): Releases => new Releases(join(folder, system.replace(/\W/g, '')))

  router.add({ method: 'GET', path: '/update/:system/:version' }, async ({ params, request }) => {
    const { system, version = '' } = params
    const releases = releasesOf(system)
    const [newest] = await releases.all()
    if (!newest || !isNewer(newest.version, version)) return nothingNew
    return jsonReply(200, {
      url: `${request.origin}${request.path}/${newest.file}`,
      name: newest.version,
      pub_date: await releases.dateOf(newest),
    })
  })

  router.add({ method: 'GET', path: '/update/:system/:version/RELEASES' }, async ({ params }) => {
    const list = await releasesOf(params.system).list()
    return list ? { status: 200, headers: { 'Content-Type': 'text/plain' }, body: list } : nothingNew
  })

  router.add({ method: 'GET', path: '/update/:system/:version/:file' }, async ({ params }) => {
    const content = await releasesOf(params.system).read(params.file ?? '')
    return content
      ? { status: 200, headers: binary, body: content }
      : jsonReply(404, ['There is no such package.'])
  })
}
