import { z } from 'zod'
import { resolveSkillFile } from '../files/index.ts'
import { count, defineTool, failed, type ToolContext, texts } from '../tools/index.ts'
import { environmentFor, runForCall, TERMINALS } from './run-for-call.ts'
import { type ProcessOptions, runProcess } from './run-process.ts'
import { ScriptRuntimes } from './script-runtime.ts'
import { Shell } from './shell.ts'

interface Wanted {
  readonly skill: string
  readonly script: string
}

/** A script of a skill that the run follows; or why there is none. */
const findScript = async ({ skills }: Pick<ToolContext, 'skills'>, { skill, script }: Wanted) => {
  const found = skills.find(({ name }) => name === skill.trim())
  if (!found) return failed(`Error: No skill "${skill}" is used for this. Its scripts can't run.`)
  const relPath = script
    .trim()
    .replaceAll('\\', '/')
    .replace(/^\/(?:skills\/[^/]+\/)?/, '')
  const path = found.scripts.includes(relPath)
    ? await resolveSkillFile([found], `/skills/${found.name}/${relPath}`)
    : null
  const listed = found.scripts.join(', ') || 'none'
  return path
    ? { path, relPath, cwd: found.dirPath }
    : failed(`Error: The skill "${skill}" has no script at "${script}". Its scripts: ${listed}.`)
}

export const runSkillScriptTool = (runtimes: Pick<ScriptRuntimes, 'resolve'>) =>
  defineTool({
    name: 'run_skill_script',
    isOffered: ({ skills }) => skills.some(({ scripts }) => scripts.length > 0),
    touches: ({ args = [] }) => ({ names: TERMINALS, command: args.join(' ') }),
    input: z.object({
      skill: z.string(),
      script: z.string().describe('Its path in the skill, such as scripts/count.py'),
      args: texts().optional(),
      timeoutSeconds: count(),
    }),
    brings: 'private',
    acts: async (wanted, context) => {
      const found = await findScript(context, wanted)
      return 'text' in found ? found : [{ does: 'script', target: `${wanted.skill}/${found.relPath}` }]
    },
    run: async ({ skill, script, args = [], timeoutSeconds = 0 }, context) => {
      const found = await findScript(context, { skill, script })
      if ('text' in found) return found
      const runtime = await runtimes.resolve(found.path, args, context.settings.nodeProgram)
      if (typeof runtime === 'string') return failed(`Error: ${runtime}`)
      const { NODE_OPTIONS: _, ...env } = environmentFor(process.env)
      const run = (options: ProcessOptions) =>
        runProcess(runtime.file, runtime.args, {
          ...options,
          cwd: found.cwd,
          env: { ...env, ...runtime.env },
        })
      const outcome = await runForCall(
        context,
        `Skill script output: ${skill}/${script}`,
        timeoutSeconds,
        run,
      )
      return [`Skill script: ${skill}/${script}`, `Ran with: ${runtime.label}`, outcome].join('\n')
    },
  })

const { platform } = process
export const runSkillScript = runSkillScriptTool(new ScriptRuntimes(platform, new Shell(platform)))
