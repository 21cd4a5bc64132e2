/** The Python side of reading a document: are its packages there, and what does the extraction script find. */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { trimText } from '../../common/text_utils.ts'
import { type RunCommand, runPythonCommand } from '../../python/python_command.ts'
import {
  MODULE_PROBE_TIMEOUT_MS,
  buildRuntimeProbeScript,
  installMissingPythonPackages,
  readMissingModules,
} from '../../python/python_packages.ts'
import { runPythonScript } from '../../python/python_runtime_runner.ts'
import { collectBuiltinSkillRootCandidates } from '../../skills/skill_utils.ts'

export type DocumentSkill = 'docx' | 'xlsx' | 'pptx' | 'pdf'

const PYTHON_MODULE_REQUIREMENTS = { docx: 'docx', xlsx: 'openpyxl', pptx: 'pptx', pdf: 'pypdf' }
const MAX_SHEET_ROWS = 120

export interface DocumentRuntimeCheck {
  readonly ok: boolean
  readonly missingModules: readonly string[]
  /** With `ok`: why the script's fallback will read the document. */
  readonly error?: string
}

export interface DocumentExtractionResult {
  readonly ok: boolean
  readonly text: string
  readonly error?: string
}

export interface PythonRunners {
  readonly runScript?: typeof runPythonScript
  readonly runCommand?: RunCommand
}

const checks = new Map<DocumentSkill, Promise<DocumentRuntimeCheck>>()

/** A check that has passed is not repeated. */
export async function ensureDocumentAttachmentSkillRuntime(skill: DocumentSkill, runners: PythonRunners = {}) {
  const running = checks.get(skill) ?? checkRuntime(skill, runners)
  checks.set(skill, running)
  const check = await running
  if (!check.ok) checks.delete(skill)
  return check
}

export async function extractDocumentAttachmentWithSkillRuntime(
  request: { skillName: DocumentSkill; filePath: string; maxChars?: number; timeoutMs?: number },
  { runScript = runPythonScript }: PythonRunners = {},
): Promise<DocumentExtractionResult> {
  const { skillName, filePath, maxChars = 8000, timeoutMs } = request
  const limit = Math.max(maxChars, 100)
  const result = await runScript(buildRuntimeExtractionScript(skillName, filePath, limit), { timeoutMs })
  if (result.unavailable) return { ok: false, text: '', error: result.error }
  const answer = parseJson(result.stdout.trim() || '{}')
  if (answer === undefined) return { ok: false, text: '', error: 'direct extraction returned invalid json' }
  const { ok, text: found, error = result.stderr } = fieldsOf(answer)
  const text = ok === true ? trimText(found, limit) : ''
  return text
    ? { ok: true, text }
    : { ok: false, text, error: trimText(error, 500) || 'direct extraction returned empty text' }
}

async function checkRuntime(skill: DocumentSkill, runners: PythonRunners): Promise<DocumentRuntimeCheck> {
  const { runScript = runPythonScript, runCommand = runPythonCommand } = runners
  const script = buildRuntimeProbeScript([PYTHON_MODULE_REQUIREMENTS[skill]])
  const probe = await runScript(script, { timeoutMs: MODULE_PROBE_TIMEOUT_MS })
  if (probe.unavailable) return { ok: false, missingModules: [], error: probe.error }
  const missing = readMissingModules(probe.stdout)
  if (!missing.length) {
    const error = trimText(`${probe.stdout}\n${probe.stderr}`, 4000) || '文档解析运行时不可用'
    return probe.ok ? { ok: true, missingModules: [] } : { ok: false, missingModules: [], error }
  }
  const hasFallback = skill !== 'pdf'
  if (!probe.runtimeStatus.source.startsWith('system-')) {
    const reason = hasFallback ? '文档解析运行时缺少增强依赖，将使用内置回退解析：' : '文档解析运行时缺少 Python 依赖：'
    return { ok: hasFallback, missingModules: missing, error: reason + missing.join(', ') }
  }
  const { missingModules, failure } = await installMissingPythonPackages(probe.runtimeStatus, missing, runCommand)
  if (!missingModules.length) return { ok: true, missingModules }
  const error = failure
    ? `文档解析运行时缺少 Python 依赖，自动安装失败：${failure}`
    : `文档解析运行时依赖安装后仍缺少：${missingModules.join(', ')}`
  return { ok: hasFallback, missingModules, error }
}

/** Runs the script of the document skills. The values go in as JSON inside a literal, never as code. */
function buildRuntimeExtractionScript(skill: DocumentSkill, filePath: string, maxChars: number): string {
  const script = collectBuiltinSkillRootCandidates()
    .map((root) => join(root, 'document_scripts', 'extract_text.py'))
    .find((path) => existsSync(path))
  const values = JSON.stringify([script ?? 'extract_text.py', skill, filePath, maxChars, 0, MAX_SHEET_ROWS])
  return `import json, runpy; script, *values = json.loads(${JSON.stringify(values)}); runpy.run_path(script)["report"](*values)`
}
