/** Everything that the agent server is told: it takes its configuration from the environment and one more file. */
import { existsSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { ASSISTANT_TOOLS_KEY } from '../../../../open_model/caller.ts'
import { OWN_PERMISSIONS } from '../../../../../base/assistant/own_permissions.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import type { AssistantLogger } from '../../common/assistant_logger.ts'
import { BUILTIN_RUNTIME_PROVIDER_ID } from '../../common/builtin_provider.ts'
import { writeJsonFile } from '../../common/json_file.ts'
import type { RuntimeProvider } from '../../common/opencode_runtime_config_builder.ts'
import { REDIZOZEZA_CLI_PACKAGE_NAME } from '../../common/path/executable_resolver.ts'
import { collectRuntimeRootCandidates } from '../../common/path/runtime_path_resolver.ts'
import { resolveOpencodeRuntimeRoot } from '../../common/path/strivo_paths.ts'
import { type FileAccessRules, listPlaces } from '../../common/permission_rules.ts'
import { preparePythonRuntimeEnv } from '../../python/python_runtime_env.ts'
import { PROJECT_OPENCODE_COMPAT_RUNTIME_DIR } from './project_compatibility.ts'
import type { RuntimeConfig } from './runtime_config.ts'
import { resolveFunctionToolsPluginUrl } from './strivo_function_tools_runtime_plugin.ts'

const ASKED_PERMISSIONS = ['bash', 'edit', 'webfetch', 'websearch', 'grep', 'glob', ...Object.values(OWN_PERMISSIONS)]

export interface ServerSetup {
  readonly config: RuntimeConfig
  /** Listed whatever model is selected, so that a later turn can name a built-in model without a restart. */
  readonly builtinProvider: RuntimeProvider
  readonly fileAccess: FileAccessRules
  readonly openModelBaseUrl: string
  readonly cwd: string
  readonly logger: AssistantLogger
}

/** Writes the server's files into the serve root and answers its environment. No key reaches the disk. */
export async function prepareServerEnvironment(setup: ServerSetup, serveRoot: string, password: string) {
  const configFile = join(serveRoot, 'server-config.json')
  const modelsFile = join(serveRoot, 'server-models.json')
  await Promise.all([writeJsonFile(configFile, buildBaseConfig(setup)), writeJsonFile(modelsFile, {})])
  const projectDir = join(setup.cwd, PROJECT_OPENCODE_COMPAT_RUNTIME_DIR)
  const serverOnly = {
    XDG_DATA_HOME: join(serveRoot, 'data'),
    XDG_CONFIG_HOME: join(serveRoot, 'config'),
    XDG_STATE_HOME: join(serveRoot, 'state'),
    XDG_CACHE_HOME: join(serveRoot, 'cache'),
    // Online it installs a package that we do not need, for which the first call may wait a minute.
    npm_config_offline: 'true',
  }
  const inherited = Object.entries(process.env).filter(([name]) => !/^(?:OPENCODE_|PATH$)/i.test(name))
  const noProxy = [process.env.NO_PROXY ?? process.env.no_proxy, '127.0.0.1,localhost'].filter(Boolean).join(',')
  const env = {
    ...Object.fromEntries(inherited),
    ...serverOnly,
    PATH: await buildSearchPath(setup.logger),
    NO_PROXY: noProxy,
    no_proxy: noProxy,
    STRIVO_OPEN_MODEL_BASE_URL: setup.openModelBaseUrl,
    STRIVO_BROWSER_TOOLS: setup.config.browser.enabled ? '1' : '',
    // The plug-in gives the agent's commands these values back, and blanks everything that begins with OPENCODE_.
    OPENCODE_USER_ENV: JSON.stringify(
      Object.fromEntries(Object.keys(serverOnly).map((name) => [name, process.env[name] ?? ''])),
    ),
    OPENCODE_PLACES: JSON.stringify(listPlaces(setup.cwd, serveRoot)),
    OPENCODE_MEMORY_ROOT: resolveOpencodeRuntimeRoot(),
    OPENCODE_USER_ID: UserContext.getInstance().userId,
    OPENCODE_CONFIG: configFile,
    // The server would replace "{env:…}" and "{file:…}" anywhere in the text, in the name of a skill too.
    OPENCODE_CONFIG_CONTENT: JSON.stringify(setup.config).replace(/\{(?=env:|file:)/g, '\\u007b'),
    OPENCODE_BUILTIN_KEY: setup.builtinProvider.options.apiKey,
    OPENCODE_SERVER_PASSWORD: password,
    OPENCODE_TOOLS_KEY: ASSISTANT_TOOLS_KEY,
    OPENCODE_MODELS_PATH: modelsFile,
    OPENCODE_DISABLE_MODELS_FETCH: '1',
    OPENCODE_DISABLE_CLAUDE_CODE: '1',
    OPENCODE_DISABLE_EXTERNAL_SKILLS: '1',
    OPENCODE_DISABLE_PROJECT_CONFIG: '1',
    ...(existsSync(projectDir) ? { OPENCODE_CONFIG_DIR: projectDir } : {}),
  }
  await preparePythonRuntimeEnv(env)
  return env
}

function buildBaseConfig({ builtinProvider, fileAccess }: ServerSetup) {
  const options = { ...builtinProvider.options, apiKey: '{env:OPENCODE_BUILTIN_KEY}' }
  return {
    plugin: [resolveFunctionToolsPluginUrl()],
    share: 'disabled',
    autoupdate: false,
    // In a git checkout the server would copy the tree at every step.
    snapshot: false,
    // After a refusal the agent goes on without that step, and says so.
    experimental: { continue_loop_on_deny: true },
    provider: { [BUILTIN_RUNTIME_PROVIDER_ID]: { ...builtinProvider, options } },
    // Rules in the primary agent's entry alone would not bind sub-agents.
    permission: { ...Object.fromEntries(ASKED_PERMISSIONS.map((name) => [name, 'ask'])), ...fileAccess },
  }
}

/** The user's search path, then our packages' commands, then `rg`, without which skill, glob and grep fail. */
async function buildSearchPath(logger: AssistantLogger): Promise<string> {
  const folders = collectRuntimeRootCandidates()
    .flatMap((root) => [
      join(root, 'node_modules', '.bin'),
      join(root, 'node_modules', REDIZOZEZA_CLI_PACKAGE_NAME, 'bin'),
    ])
    .filter((folder) => existsSync(folder))
  try {
    folders.push(dirname((await import('@vscode/ripgrep')).rgPath))
  } catch (error) {
    logger.warn('[opencode-chat] no rg for this system; the agent depends on an installed one', error)
  }
  return [...new Set([...(process.env.PATH ?? '').split(delimiter), ...folders])].filter(Boolean).join(delimiter)
}
