import { join } from 'node:path'
import { jsonReply, type Router } from '../http/index.ts'
import type { Downloads } from './downloads.ts'

/** A name that can't lead out of its folder. */
const plainName = /^\w[\w.-]*$/

/** The builds of a program that runs models. Putting an archive into the folder of its tag publishes it. */
export const addRuntimeFiles = (router: Router, downloads: Downloads, path: string, folder: string): void =>
  router.add({ method: 'GET', path: `${path}/:tag/:file` }, ({ params, request }) => {
    const { tag = '', file = '' } = params
    return plainName.test(tag) && plainName.test(file)
      ? downloads.reply(request, join(folder, tag, file))
      : jsonReply(404, ['There is no such file.'])
  })
