import axios, { type AxiosAdapter } from 'axios'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { LIB_VERSION } from '#shared/build'
import { McpServerClient, ModelClient, RestClient, SkillClient } from './index.ts'

/** Every request as one line, with its body when it has one. */
let asked: string[]
const adapter = axios.defaults.adapter
const answer: AxiosAdapter = async (config) => {
  const body = typeof config.data === 'string' ? ` ${config.data}` : ''
  asked.push(`${config.method?.toUpperCase()} ${config.url}${body}`)
  return { data: {}, status: 200, statusText: 'OK', headers: {}, config }
}
afterAll(() => Object.assign(axios.defaults, { adapter }))

const client = () => {
  axios.defaults.adapter = answer
  return new RestClient({ baseUrl: '', isOnline: () => true })
}
beforeEach(() => {
  asked = []
})

test('the catalogue of models hears of the computer what is known, and the version that asks', async () => {
  const models = new ModelClient(client())
  await models.getAvailableGenAIModels({ hasGpu: false, ramMb: 16384, gpuType: '', vramMb: null })
  await models.getGenAIModelFamilies({ fileFormat: 'gguf', inferencePlatform: 'llama cpp', vramMb: 8 })
  expect(asked).toEqual([
    `GET /api/ModelReference/genai/available?ramMb=16384&hasGpu=false&clientVersion=${LIB_VERSION}`,
    `GET /api/ModelReference/genai/families?vramMb=8&inferencePlatform=llama+cpp&fileFormat=gguf&clientVersion=${LIB_VERSION}`,
  ])
})

test('both registries are asked in the same way, each below its own path', async () => {
  const servers = new McpServerClient(client())
  const skills = new SkillClient(client())
  const calls: [ask: Promise<unknown>, asked: string][] = [
    [servers.getOfficialMcpServers(), 'GET /api/mcpServer/official'],
    [
      servers.getFeaturedMcpServers('2026-01-02', 'name'),
      'GET /api/mcpServer/featured?modifiedSince=2026-01-02&sortBy=name',
    ],
    [servers.getPublicMcpServers(), 'GET /api/mcpServer/public?skip=0&take=25'],
    [
      skills.getPublicSkills({ searchPhrase: '', category: 'Home & work' }, 25, 5),
      'GET /api/skill/public?category=Home+%26+work&skip=25&take=5',
    ],
    [skills.getOrganizationSkills('a/b', undefined, 'name'), 'GET /api/skill/organization/a%2Fb?sortBy=name'],
    [servers.getMyMcpServers(), 'GET /api/mcpServer/mine'],
    [skills.getSkillById('7'), 'GET /api/skill/7'],
    [skills.createSkill({ name: 'Mail' }), 'POST /api/skill {"name":"Mail"}'],
    [servers.updateMcpServer('7', { name: 'Mail' }), 'PUT /api/mcpServer/7 {"name":"Mail"}'],
    [skills.publishSkill('7', { organizationId: 'o' }), 'POST /api/skill/7/publish {"organizationId":"o"}'],
    [servers.submitMcpServerForReview('7'), 'POST /api/mcpServer/7/submit {}'],
    [skills.withdrawSkill('7'), 'POST /api/skill/7/withdraw {}'],
    [servers.enableMcpServer('7', { isEnabled: true }), 'POST /api/mcpServer/7/enable {"isEnabled":true}'],
    [skills.getEnabledSkills(), 'GET /api/skill/enabled'],
    [servers.getEnabledMcpServers('mine'), 'GET /api/mcpServer/enabled?userDeviceId=mine'],
    [skills.ratePublicSkill('7', { rating: 4 }), 'POST /api/skill/7/ratings {"rating":4}'],
    [servers.getMcpOAuthCredentials('7'), 'GET /api/mcpServer/7/oauth-credentials'],
    [skills.getSkillPackageDownload('7'), 'GET /api/skill/7/package'],
    [skills.uploadSkillPackage('7', new File(['zip'], 'mail.zip')), 'POST /api/skill/7/package'],
  ]
  await Promise.all(calls.map(([ask]) => ask))
  expect(asked.toSorted()).toEqual(calls.map(([, request]) => request).toSorted())
})
