/** The Python packages that read documents: finding the missing ones, and installing them. */
import type { PythonRuntimeStatus } from '../../../../base/assistant/assistant_turn_routes.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { PYPI_MIRROR_URL } from '../../../../base/settings.ts'
import { parseJson } from '../../../../base/read_values.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { ensureArray, trimText } from '../common/text_utils.ts'
import type { RunCommand } from './python_command.ts'

/** By module name. */
export const PYTHON_PACKAGE_REQUIREMENTS: Readonly<Record<string, string>> = {
  pypdf: 'pypdf',
  docx: 'python-docx',
  openpyxl: 'openpyxl',
  pptx: 'python-pptx',
}
export const MODULE_PROBE_TIMEOUT_MS = 12_000
const INSTALL_TIMEOUT_MS = 120_000
const ENSUREPIP_TIMEOUT_MS = 60_000
const NO_PIP = /No module named ['"]?pip|没有名为.*pip/s

type Interpreter = Pick<PythonRuntimeStatus, 'pythonExe' | 'pythonArgs'>

/** Like the extraction script, it also looks into Debian's packages, which a Python of the user's own does not see. */
export const buildRuntimeProbeScript = (modules: readonly string[]): string =>
  [
    'import importlib.util, json, sys',
    // With "-c" the working folder comes first, and its folders would pass for modules.
    'sys.path = [p for p in sys.path if p] + ["/usr/lib/python3/dist-packages"]',
    `missing = [m for m in ${JSON.stringify(modules)} if importlib.util.find_spec(m) is None]`,
    'print(json.dumps({"missing": missing}))',
    'sys.exit(13 if missing else 0)',
  ].join('; ')

export const readMissingModules = (stdout: string): string[] =>
  ensureArray(fieldsOf(parseJson(trimText(stdout, 2000))).missing)

export async function findMissingModules(python: Interpreter, modules: readonly string[], run: RunCommand) {
  const args = [...python.pythonArgs, '-c', buildRuntimeProbeScript(modules)]
  return readMissingModules((await run(python.pythonExe, args, MODULE_PROBE_TIMEOUT_MS)).stdout)
}

/** Answers what is missing afterwards and, when pip has failed, why. */
export async function installMissingPythonPackages(
  python: Interpreter,
  modules: readonly string[],
  run: RunCommand,
): Promise<{ missingModules: readonly string[]; failure?: string }> {
  const packages = [...new Set(modules.map((name) => PYTHON_PACKAGE_REQUIREMENTS[name] ?? name))]
  const index = process.env.PIP_INDEX_URL || PYPI_MIRROR_URL
  assistantLogger.info('[python-runtime] installing missing system python document dependencies', { packages })
  const runModule = async (args: readonly string[], timeoutMs: number) => {
    const { ok, stdout, stderr } = await run(python.pythonExe, [...python.pythonArgs, '-m', ...args], timeoutMs)
    return { ok, output: trimText(`${stdout}\n${stderr}`, 2000) }
  }
  const install = () => runModule(['pip', 'install', '--user', '-i', index, ...packages], INSTALL_TIMEOUT_MS)
  let result = await install()
  if (
    !result.ok &&
    NO_PIP.test(result.output) &&
    (await runModule(['ensurepip', '--upgrade'], ENSUREPIP_TIMEOUT_MS)).ok
  )
    result = await install()
  if (result.ok) return { missingModules: await findMissingModules(python, modules, run) }
  return { missingModules: modules, failure: trimText(result.output, 800) || packages.join(', ') }
}
