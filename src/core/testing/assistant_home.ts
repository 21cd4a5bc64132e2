/** A user's folders for tests of the assistant, with a scripted model as the provider "local". */
import { readFileSync, readdirSync } from 'node:fs'
import { mkdir, mkdtemp, realpath, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { type ScriptedModel, startScriptedModel } from '../../../dev/model/scripted_model.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { UserContext } from '../platform/runtime/user_context.ts'

export const LOCAL_MODEL_KEY = 'sk-local-0123456789abcdef'

export class AssistantHome {
  readonly root: string
  readonly model: ScriptedModel
  /** The `appData` of a test core. */
  readonly appData: string
  readonly runtimeRoot: string
  readonly home: string
  /** A working folder for the agent. */
  readonly cwd: string
  /** The `env` of a test core: the assistant is switched on, and nothing reaches the developer's own folders. */
  readonly env: Readonly<Record<string, string>>

  static async create(): Promise<AssistantHome> {
    const root = await realpath(await mkdtemp(join(tmpdir(), 'assistant-')))
    const home = new AssistantHome(root, await startScriptedModel())
    await Promise.all([mkdir(home.home), mkdir(home.cwd), home.writeSettings()])
    // A core with the assistant asks its cloud for model limits. Unless the test names one, it finds none on loopback.
    await home.writeFile(join(home.appData, 'strivo', 'dev.config'), 'http://127.0.0.1:1')
    return home
  }

  private constructor(root: string, model: ScriptedModel) {
    this.root = root
    this.model = model
    this.appData = join(root, 'app')
    this.runtimeRoot = join(this.appData, 'strivo', 'vidi')
    this.home = join(root, 'home')
    this.cwd = join(root, 'work')
    this.env = {
      APPDATA: this.appData,
      HOME: this.home,
      USERPROFILE: this.home,
      STRIVO_TEMP: root,
      STRIVO_FLAGS: 'isAssistantOff=0,isOpenModelOff=0',
    }
  }

  /** Makes this process the core of that user. */
  async signIn(userId: string): Promise<void> {
    const cachePath = join(this.appData, 'strivo', 'data', userId)
    await mkdir(cachePath, { recursive: true })
    Object.assign(UserContext.getInstance(), { userId, cachePath })
  }

  /** The models "local/m1" (the default) and "local/m2", with these sections laid over; or the file's whole content. */
  writeSettings(sections: object | string = {}): Promise<void> {
    const local = { baseUrl: this.model.url, apiKey: LOCAL_MODEL_KEY, models: [{ id: 'm1' }, { id: 'm2' }] }
    const text =
      typeof sections === 'string' ? sections : JSON.stringify({ models: { providers: { local } }, ...sections })
    return this.writeFile(join(this.runtimeRoot, 'settings.json'), text)
  }

  writeSkill(name: string, document = `---\nname: ${name}\ndescription: 技能 ${name}\n---\n按 ${name} 的步骤做。\n`) {
    return this.writeFile(join(this.home, '.strivo', 'skills', name, 'SKILL.md'), document)
  }

  async writeFile(path: string, content: string): Promise<void> {
    await mkdir(dirname(path), { recursive: true })
    await writeFile(path, content)
  }

  /** The command lines of the agent servers that run with these folders and of all that they started. Linux only. */
  agentProcesses(): { pid: number; command: string }[] {
    return readdirSync('/proc').flatMap((name) => {
      try {
        const environment = readFileSync(`/proc/${name}/environ`, 'utf8')
        if (!environment.includes(`HOME=${this.home}\0`) || !environment.includes('STRIVO_OPEN_MODEL_BASE_URL='))
          return []
        return [
          { pid: Number(name), command: readFileSync(`/proc/${name}/cmdline`, 'utf8').replaceAll('\0', ' ').trim() },
        ]
      } catch {
        return [] // no process, or one that has just ended
      }
    })
  }

  async remove(): Promise<void> {
    for (const { pid } of this.agentProcesses()) process.kill(pid, 'SIGKILL')
    await this.model.close()
    await removeFolder(this.root)
  }
}
