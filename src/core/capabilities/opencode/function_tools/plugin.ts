/**
 * Our plug-in of the agent server. This folder runs inside that server, not in the core: it reaches the user's data
 * only through the API for outside tools. The server takes every export of this file for a plug-in.
 */
import { isAbsolute, normalize } from 'node:path'
import type { OpencodeClient } from '@redizozeza-ai/sdk'
import { fieldsOf } from '../../../../base/is_record.ts'
import { eraseStartEnvironment } from '../../../../base/node/start_environment.ts'
import { Places } from '../common/path/places.ts'
import { SECRET_SERVER_VARIABLES } from '../common/server_variables.ts'
import { toAskableCommand } from './askable_command.ts'
import { BOOK_TOOLS } from './book_tools.ts'
import { BROWSER_TOOLS } from './browser_tools.ts'
import { PATH_ARGUMENTS, assertNotClosed, assertOnThisComputer, withoutClosedHits } from './closed_places.ts'
import { defineMemoryTool } from './memory_tool.ts'
import { assertReadable, explainCutCall, modelCallHooks, withSubAgentsAnswer } from './model_calls.ts'
import { NOTE_TOOLS, forgetNoteReads } from './note_tools.ts'
import { OFFICE_TOOLS } from './office_tools.ts'
import { refuseLocalRedirects } from './page_fetch.ts'
import { SCHEDULE_TOOLS } from './schedule_tools.ts'
import { adaptServerTool } from './server_tools.ts'
import { type Call, assertSeen, markSeen } from './seen_files.ts'
import { separateThoughts } from './thoughts_in_answers.ts'

const WEBFETCH_TIMEOUT_SECONDS = 30

/** The server puts the file behind it into a sub-agent's prompt, and asks nobody. */
const FILE_REFERENCE = /(?<![\w`])@/g

const isPath = (value: unknown): value is string => typeof value === 'string' && isAbsolute(value)

const places = new Places(JSON.parse(process.env.OPENCODE_PLACES ?? ''), process.cwd())

// The server goes on reading these variables, and would read them from the memory that is overwritten here.
for (const name of SECRET_SERVER_VARIABLES) process.env[name] = Buffer.from(process.env[name] ?? '').toString()
eraseStartEnvironment(process.pid, (name) => SECRET_SERVER_VARIABLES.includes(name))

globalThis.fetch = separateThoughts(refuseLocalRedirects(globalThis.fetch))

export default {
  id: 'strivo-function-tools',
  server: async ({ client }: { client: OpencodeClient }) => ({
    ...modelCallHooks(client),
    tool: {
      ...SCHEDULE_TOOLS,
      ...NOTE_TOOLS,
      ...BOOK_TOOLS,
      ...OFFICE_TOOLS,
      memory: defineMemoryTool(process.env.OPENCODE_MEMORY_ROOT ?? '', process.env.OPENCODE_USER_ID ?? ''),
      ...(process.env.STRIVO_BROWSER_TOOLS ? BROWSER_TOOLS : {}),
    },
    'chat.message': async ({ sessionID }: { sessionID: string }) => forgetNoteReads(sessionID),
    'tool.execute.before': async (call: Call, { args }: { args: Record<string, unknown> }) => {
      const { tool, sessionID } = call
      // What is judged is then what is opened: a tool follows links before a "..".
      for (const name of PATH_ARGUMENTS) if (isPath(args[name])) args[name] = normalize(args[name])
      assertOnThisComputer(args)
      assertNotClosed(places, tool, args)
      if (tool === 'read') assertReadable(sessionID, args.filePath)
      assertSeen(call, args.filePath)
      // While a call without these waits for its permission, the server fails to list any open ask.
      if (tool === 'webfetch') args.timeout ??= WEBFETCH_TIMEOUT_SECONDS
      if (tool === 'grep') args.include ??= ''
      if (tool === 'grep' || tool === 'glob') args.path ??= process.cwd()
      if (tool === 'task' && typeof args.prompt === 'string') args.prompt = args.prompt.replace(FILE_REFERENCE, '＠')
      if (tool === 'bash' && typeof args.command === 'string') args.command = toAskableCommand(args.command)
    },
    'tool.definition': async ({ toolID }: { toolID: string }, definition: { description: string }) =>
      adaptServerTool(toolID, definition),
    'tool.execute.after': async (call: Call & { args?: unknown }, result?: { output?: unknown }) => {
      const { tool, args } = call
      if (typeof result?.output !== 'string') return
      markSeen(call, fieldsOf(args).filePath)
      const cut = tool === 'invalid' ? explainCutCall(args) : undefined
      if (tool === 'task') result.output = await withSubAgentsAnswer(client, result.output)
      else result.output = cut ?? withoutClosedHits(places, tool, fieldsOf(args), result.output)
    },
    /** The server's own variables hold its password and the API keys. */
    'shell.env': async (_input: unknown, { env }: { env: Record<string, unknown> }) => {
      for (const name of Object.keys(process.env)) if (name.startsWith('OPENCODE_')) env[name] = ''
      Object.assign(env, fieldsOf(JSON.parse(process.env.OPENCODE_USER_ENV ?? '{}')))
    },
  }),
}
